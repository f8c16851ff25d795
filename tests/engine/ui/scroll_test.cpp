/*
 * Drives a ScrollView, its scrollbar and a RecyclingList with simulated touches and time, and
 * checks where the content comes to lie. Column builds a page with a viewport and a longer
 * content; the tests press, move and release on it, let time pass and read the offset through
 * at(). The list test puts a RecyclingList on that content, moves the content directly and follows
 * through the render and recycled callbacks which items are in use.
 */
#include "engine/ui/input.h"
#include "engine/ui/layout.h"
#include "engine/ui/recycling_list.h"
#include "tests/support/test_page.h"

using namespace engine;

namespace {

/// A viewport of 400 × 400 over a content of 400 × 1000 that begins at its top.
struct Column : Page {
    Ref<Object> viewport = image("viewport", canvas, {0, 0}, {400, 400})->object();
    Ref<Object> content = box("content", viewport, {0, 0}, {400, 1000});
    Ref<ScrollView> view = viewport->add<ScrollView>();
    Column() {
        viewport->add<ClipRect>();
        // Anchors and pivot at the top edge make an offset of 0 the beginning of the content; y
        // grows as it moves up, to 1000 - 400 = 600 at the end.
        content->rect()->setAnchors({0.5f, 1}, {0.5f, 1});
        content->rect()->setPivot({0.5f, 1});
        content->rect()->setAnchoredPosition({});
        view->content = content;
        view->horizontal = false;
        step();
    }
    float at() const { return content->rect()->anchoredPosition().y; }
    void flick() {
        press(Vec2(960, 450));
        for (int i = 1; i <= 5; ++i) move(Vec2(960, 450 + 20 * float(i)));
        release();
    }
};

TEST(ScrollView, FollowsTheFingerRunsOnAndComesBack) {
    Column c;
    c.press(Vec2(960, 400));
    // The first 10 of the 100 units go into telling a drag from a tap, hence 90; the next move
    // leaves 450 - 400 - 10 = 40.
    c.move(Vec2(960, 500));
    EXPECT_FLOAT_EQ(c.at(), 90) << "the content goes with the finger from the moment that this is a drag";
    c.move(Vec2(1100, 450));
    EXPECT_EQ(c.content->rect()->anchoredPosition(), Vec2(0, 40)) << "and moves in no closed direction";
    c.advance(0.5);
    c.release();
    c.advance(0.5);
    EXPECT_NEAR(c.at(), 40, 0.1f) << "a finger that rests before it lifts gives no run";

    c.flick();
    const float lifted = c.at();
    c.advance(0.2);
    EXPECT_GT(c.at(), lifted + 20);
    c.tap(Vec2(960, 540));
    const float held = c.at();
    c.advance(0.2);
    EXPECT_NEAR(c.at(), held, 0.5f) << "a touch holds it";

    c.press(Vec2(960, 600));
    // Undamped, this pull would take the content nearly 300 units past its beginning, which the
    // lower bound rules out.
    c.move(Vec2(960, 600 - held - 300));
    EXPECT_LT(c.at(), -50);
    EXPECT_GT(c.at(), -200) << "beyond the end it follows less and less";
    c.release();
    c.advance(1);
    EXPECT_NEAR(c.at(), 0, 0.01f);
    // Normalized y runs against the offset: 0 is the end of the content, at 600.
    c.view->setNormalizedPosition({0, 0});
    EXPECT_FLOAT_EQ(c.at(), 600);
    c.flick();
    float furthest = 0;
    for (int i = 0; i < 60; ++i) {
        c.step();
        furthest = std::max(furthest, c.at());
    }
    EXPECT_GT(furthest, 610);
    EXPECT_NEAR(c.at(), 600, 0.01f);
}

TEST(ScrollView, CodeThatMovesTheContentStopsTheRun) {
    Column c;
    c.flick();
    EXPECT_GT(c.view->velocity().y, 100);
    // This sets the position from outside while the flick still has speed; if the run went on, the
    // content would drift away from 300.
    anchorYTo(c.content, 300, 0.2);
    c.advance(1);
    EXPECT_FLOAT_EQ(c.at(), 300);
    c.content->rect()->setHeight(100);
    c.advance(1);
    EXPECT_NEAR(c.at(), 0, 0.01f) << "a short content lies where its pivot says";
}

TEST(ScrollView, ABarShowsThePartThatIsSeen) {
    Column c;
    const auto bar = Page::box("bar", c.canvas, {300, 0}, {10, 400})->add<Scrollbar>();
    bar->handle = Page::box("handle", bar->object(), {0, 0}, {10, 0});
    c.view->verticalBar = bar;
    std::vector<float> told;
    c.view->moved.add([&](Vec2 at) { told.push_back(at.y); });
    c.view->setNormalizedPosition({0, 0.5f});
    c.step();
    EXPECT_EQ(told, std::vector<float>{0.5f});
    // The viewport shows 400 of 1000 units, so the handle takes 0.4 of the bar's 400, which is
    // 160, and half-way it lies in the middle.
    EXPECT_FLOAT_EQ(bar->size(), 0.4f);
    EXPECT_FLOAT_EQ(bar->handle->rect()->size().y, 160);
    EXPECT_FLOAT_EQ(bar->handle->localPosition().y, 0);
    c.steps(5);
    EXPECT_EQ(told.size(), 1u);
}

TEST(RecyclingList, UseTheirItemsAgain) {
    // With 100 items of 100, gaps of 10 and padding of 10 at both ends, one line measures 10000 +
    // 99 * 10 + 20 = 11010. Three columns need 34 rows, 3400 + 330 + 20 = 3750; two rows need 50
    // columns, 5510. The last case gives neither number, and the width of 400 fits three columns.
    struct {
        RecyclingList::Form form;
        int columns, rows;
        Vec2 contentSize;
        std::string first, later;  // shown at the start and after 1000 units
    } cases[] = {{RecyclingList::Form::Vertical, 0, 0, {400, 11010}, "0-4", "8-13"},
                 {RecyclingList::Form::Horizontal, 0, 0, {11010, 1000}, "0-4", "8-13"},
                 {RecyclingList::Form::Grid, 3, 0, {400, 3750}, "0-14", "24-41"},
                 {RecyclingList::Form::Grid, 0, 2, {5510, 1000}, "0-9", "16-27"},
                 {RecyclingList::Form::Grid, 0, 0, {400, 3750}, "0-14", "24-41"}};
    for (const auto& c : cases) {
        Column page;
        const bool across = c.contentSize.x > 400;
        page.content->rect()->setAnchors({0, 1}, {0, 1});
        page.content->rect()->setPivot({0, 1});
        page.view->horizontal = across;
        page.view->vertical = !across;
        const auto item = Page::box("item", page.content, {0, 0}, {100, 100});
        page.content->setActive(false);
        const auto list = page.content->add<RecyclingList>();
        list->form = c.form;
        list->columns = c.columns;
        list->rows = c.rows;
        list->view = page.view;
        list->item = item;
        list->padding = {10, 10, 10, 10};
        list->gap = {10, 10};
        page.content->setActive(true);
        std::vector<int> shown;
        list->render.add([&](Ref<ListItem> i, bool) {
            EXPECT_EQ(i->data.get<int>(), i->index * 2);
            shown.push_back(i->index);
        });
        // Keeps shown to the indices in use now; without it, those scrolled away would widen the
        // range.
        list->recycled.add([&](Ref<ListItem> i) { std::erase(shown, i->index); });
        std::vector<Any> data;
        for (int i = 0; i < 100; ++i) data.emplace_back(i * 2);
        list->setData(data);
        auto range = [&] {
            std::ranges::sort(shown);
            EXPECT_EQ(shown.back() - shown.front() + 1, int(shown.size())) << "each once, without gaps";
            return toText(shown.front()) + "-" + toText(shown.back());
        };
        EXPECT_EQ(page.content->rect()->size(), c.contentSize);
        EXPECT_EQ(range(), c.first);
        page.content->rect()->setAnchoredPosition(across ? Vec2(-1000, 0) : Vec2(0, 1000));
        page.step();
        EXPECT_EQ(range(), c.later);
        EXPECT_LE(page.content->childCount(), 1 + int(shown.size()) + 6) << "no new ones while old ones are free";
        list->scrollTo(99);
        EXPECT_TRUE(list->shown(99) && !list->shown(0));
        list->setData(std::vector<Any>(data.begin(), data.begin() + 2));
        page.step();
        EXPECT_EQ(range(), "0-1");
        EXPECT_EQ(list->shown(1)->object()->isActive(), true);
    }
}

}
