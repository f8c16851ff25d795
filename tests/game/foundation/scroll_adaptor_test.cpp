/*
 * Checks that a list of a hundred rows keeps objects only for those near the visible part. The
 * adaptor asks Menu for the data, makes views from the item and lets each one refresh itself from
 * its row, and the test scrolls to both ends and looks for rows by name.
 */
#include "game/foundation/scroll_adaptor.h"

#include "engine/scene/template.h"
#include "engine/ui/scroll_view.h"
#include "tests/support/test_page.h"

using namespace engine;
using namespace zr;

namespace {

struct Dish : ScrollItemDataBase {
    explicit Dish(int number) : number(number) {}
    int number;
};
class DishView : public ScrollListItem {
public:
    void Refresh() override { object()->setName(concat("dish ", row<Dish>()->number)); }
};
class Menu : public ScrollAdaptorBase {
    void InitAllListItem() override {
        for (int i = 0; i < 100; ++i) mDataArray.push_back(std::make_shared<Dish>(i));
    }
};

TEST(ScrollAdaptorBase, ShowOnlyTheRowsInSight) {
    Page page;
    const Ref<Object> list = Page::box("list", page.canvas, {0, 0}, {300, 500});
    const Ref<ScrollView> view = list->add<ScrollView>();
    view->viewport = list;
    view->content = Page::box("content", list, {0, 0}, {300, 500});
    // Scroll positions are measured from a top edge that stays put.
    view->content->rect()->setPivot({0.5f, 1});
    const Ref<Object> item = Page::box("item", view->content, {0, 0}, {300, 90});
    item->add<DishView>();
    item->setActive(false);
    const auto menu = list->add<Menu>();
    menu->scrollDir = ScrollDir::Vertical;
    menu->itemPrefab = item;
    page.steps(3);
    EXPECT_TRUE(view->vertical && !view->horizontal);
    view->setNormalizedPosition({0, 1});
    page.step();
    // Rows 0 to 4 need 5 * 90 = 450 of the 500 units.
    EXPECT_TRUE(find("dish 0") && find("dish 4"));
    EXPECT_LT(view->content->childCount(), 12);
    view->setNormalizedPosition({0, 0});
    page.steps(3);
    // At the other end the last row has a view and the first has none any more.
    EXPECT_TRUE(find("dish 99") && !find("dish 0"));
}

}
