/*
 * Checks where layouts put children, how fitters size their objects and how large a canvas gets on
 * a given screen. The tests build boxes on a page, let a step or layoutNow() arrange them and
 * compare the result, mostly as the text that places() makes of it.
 */
#include "engine/ui/layout.h"

#include <filesystem>

#include "engine/draw/screen.h"

#include "tests/support/test_page.h"

using namespace engine;

namespace {

/// Left and bottom edges of the active children, measured from the parent's lower left corner, and their sizes if
/// asked.
std::string places(const Object& parent, bool sizes = false) {
    std::string text;
    // Local positions run from pivot to pivot and a rect is measured from its own pivot. A room of
    // 1000 by 200 with the pivot (0.2, 0.7) has its corner at (-200, -140); a child at (-150, 10)
    // whose rect starts at (-50, -50) gives "0,100".
    const Vec2 corner = parent.rect()->rect().position();
    for (const Ref<Object>& child : parent.children()) {
        if (!child->activeSelf()) continue;
        const Vec2 at = child->localPosition().xy() + child->rect()->rect().position() - corner;
        text += toText(std::round(at.x)) + "," + toText(std::round(at.y));
        if (sizes) text += ":" + toText(child->rect()->size().x) + "x" + toText(child->rect()->size().y);
        text += " ";
    }
    return text;
}

TEST(Layout, PlacesChildrenAsItsSettingsSay) {
    struct {
        const char* what;
        std::function<void(const Ref<Object>& room)> set;
        std::string expected;
    } cases[] = {
        {"in a row from the top left", [](auto& r) { r->template add<HorizontalLayout>(); }, "0,100 100,100 200,100 "},
        {"in a column", [](auto& r) { r->template add<VerticalLayout>(); }, "0,100 0,0 0,-100 "},
        {"with padding, spacing and an alignment",
         [](auto& r) {
             auto l = r->template add<HorizontalLayout>();
             // The padding is left, bottom, right, top. The row is 3 * 100 + 2 * 5 = 310 wide, so
             // it starts at 1000 - 30 - 310 = 660 and stands 20 above the bottom.
             l->padding = {10, 20, 30, 40}, l->spacing = 5, l->align = Align::BottomRight;
         },
         "660,20 765,20 870,20 "},
        {"overlapping in the middle",
         [](auto& r) {
             auto l = r->template add<HorizontalLayout>();
             l->spacing = -50;
             l->align = Align::Center;
         },
         "400,50 450,50 500,50 "},
        {"spread over the free room, even when they would overlap without it",
         [](auto& r) {
             auto l = r->template add<HorizontalLayout>();
             // The row needs 300 - 2 * 140 = 20, so each child gets a third of the free 980 and
             // stands in the middle of a slot 426.67 wide, 163.33 from its start. Slots begin
             // 286.67 apart, which gives 163, 450 and 737.
             l->spacing = -140;
             l->expand = true;
             l->align = Align::Center;
         },
         "163,50 450,50 737,50 "},
        {"filling it",
         [](auto& r) {
             auto l = r->template add<HorizontalLayout>();
             // Each child becomes (1000 - 2 * 20) / 3 = 320 wide and as high as the room, hence
             // steps of 340 and a bottom of 0.
             l->expand = l->controlWidth = l->controlHeight = true;
             l->spacing = 20;
         },
         "0,0 340,0 680,0 "},
        {"without those that say so",
         [](auto& r) {
             r->template add<HorizontalLayout>()->align = Align::Right;
             r->child(1)->template add<LayoutItem>()->ignore = true;
             // The ignored child keeps its anchors in the middle of the room, and the other two
             // close up as if it were not there.
             r->child(1)->rect()->setAnchoredPosition({0, 0});
         },
         "800,50 450,50 900,50 "},
        {"in a grid as wide as fits",
         [](auto& r) {
             auto l = r->template add<GridLayout>();
             // Two columns need 810 and three would need 1220, so the third child starts a new row
             // at 200 - 50 - 10 - 50 = 90.
             l->cell = {400, 50}, l->spacing = {10, 10};
         },
         "0,150 410,150 0,90 "},
        {"in a grid of two rows",
         [](auto& r) {
             auto l = r->template add<GridLayout>();
             // With the rows given, the grid fills downwards first: a and b share the first column
             // and c starts the second.
             l->cell = {100, 50}, l->rows = 2, l->align = Align::Bottom;
         },
         "400,50 400,0 500,50 "},
    };
    for (const auto& c : cases) {
        Page page;
        const auto room = Page::box("room", page.canvas, {30, 40}, {1000, 200});
        room->rect()->setPivot({0.2f, 0.7f});
        for (const char* name : {"a", "b", "c"}) Page::box(name, room, {0, 0}, {100, 100});
        c.set(room);
        page.step();
        EXPECT_EQ(places(*room), c.expected) << c.what;
    }
}

TEST(Layout, FollowsWhatChangesAndLeavesTheRest) {
    Page page;
    const auto row = Page::box("row", page.canvas, {0, 0}, {1000, 100});
    const auto layout = row->add<HorizontalLayout>();
    const auto a = Page::box("a", row, {0, 0}, {100, 100}), b = Page::box("b", row, {0, 0}, {100, 100});
    page.step();
    // The layout has tied b to the row's top left corner, so this puts its middle on the top edge:
    // left 500 - 50 = 450, bottom 100 - 50 = 50.
    b->rect()->setAnchoredPosition({500, 0});
    page.step();
    EXPECT_EQ(places(*row), "0,0 450,50 ") << "a child that code moved stays there";
    // A new size makes the row arrange itself again, which also takes b back from where code had
    // put it.
    a->rect()->setWidth(200);
    page.step();
    EXPECT_EQ(places(*row), "0,0 200,0 ");
    b->setFirst();
    page.step();
    EXPECT_EQ(places(*row), "0,0 100,0 ");
    b->setActive(false);
    page.step();
    EXPECT_EQ(places(*row), "0,0 ");
    Page::box("c", row, {0, 0}, {100, 100});
    layout->spacing = 7;
    layoutNow(row);
    EXPECT_EQ(places(*row), "0,0 207,0 ") << "at once on demand";
    destroy(a);
    page.step();
    EXPECT_EQ(places(*row), "0,0 ") << "what is gone at the end of the frame takes no room in it";
}

TEST(Layout, SizesGrowFromTheInsideOut) {
    Page page;
    const auto list = Page::box("list", page.canvas, {0, 0}, {300, 10});
    const auto column = list->add<VerticalLayout>();
    column->spacing = 10;
    column->padding = {5, 5, 5, 5};
    list->add<SizeFitter>();
    for (int i = 0; i < 2; ++i) {
        const auto row = Page::box("row", list, {0, 0}, {10, 10});
        row->add<HorizontalLayout>();
        // Without this a fitter sets the height alone, which is why the list keeps its width of
        // 300.
        row->add<SizeFitter>()->width = true;
        for (int k = 0; k <= i; ++k) Page::box("cell", row, {0, 0}, {40, 30.f + 20 * float(k)});
    }
    page.step();
    // The rows must have their sizes before the list can add them up: 5 + 30 + 10 + 50 + 5 = 100.
    EXPECT_EQ(places(*list, true), "5,65:40x30 5,5:80x50 ");
    EXPECT_EQ(list->rect()->size(), Vec2(300, 100));
    list->setActive(false);
    // The first row grows from 30 to 50, and the list by the same 20.
    Page::box("cell", list->child(0), {0, 0}, {40, 50});
    layoutNow(list);
    EXPECT_EQ(list->rect()->size(), Vec2(300, 120)) << "also before it is shown";
}

TEST(Layout, TextsBreakInTheirWidthAndGiveTheHeight) {
    ASSERT_TRUE(std::filesystem::exists(CONTENT_FOLDER "/Fonts")) << "the content is not built";
    TestEngine::Options options;
    options.content = {CONTENT_FOLDER};
    Page page(std::move(options));
    const auto column = Page::box("column", page.canvas, {0, 0}, {300, 10});
    const auto layout = column->add<VerticalLayout>();
    layout->controlWidth = layout->controlHeight = true;
    layout->padding = {10, 20, 10, 20};
    column->add<SizeFitter>();
    for (const char* name : {"a", "b"}) {
        const auto text = Page::box(name, column, {0, 0}, {10, 10})->add<Text>();
        text->setFont(load<Font>("Fonts/POETSENONE-REGULAR SDF.asset"));
        text->setText("a text that is certainly too long for one line of this column");
    }
    page.step();
    const Vec2 a = column->child(0)->rect()->size(), b = column->child(1)->rect()->size();
    EXPECT_EQ(a.x, 280);
    EXPECT_GT(a.y, 100);
    EXPECT_NEAR(column->rect()->size().y, a.y + b.y + 40, 0.1f);
    // Cutting off the first text leaves the second, whose place does not depend on the font's
    // height: it rests on the bottom padding.
    EXPECT_EQ(places(*column).substr(places(*column).find(' ')), " 10,20 ");
    column->rect()->setWidth(2000);
    page.step();
    EXPECT_LT(column->rect()->size().y, 150);
}

TEST(Canvas, TakeTheirSizeFromTheScreen) {
    // The sizes follow from a design of 1920 by 1080. With match 1 the height sets the scale: 1247
    // / 1080 = 1.155, and 1662 / 1.155 = 1439. With 0.5 it is the geometric mean, sqrt(0.866 *
    // 1.155), or nearly 1; a plain average of 1.01 would give a width of 1645.
    struct {
        int width, height;
        float match;
        Vec2 size;
    } cases[] = {{1920, 1080, 1, {1920, 1080}},
                 {2400, 1080, 1, {2400, 1080}},
                 {1662, 1247, 1, {1439, 1080}},
                 {1662, 1247, 0.5f, {1662, 1247}},
                 {960, 540, 1, {1920, 1080}}};
    for (const auto& c : cases) {
        Page page;
        screen().set(c.width, c.height);
        page.canvas->add<CanvasScaler>()->match = c.match;
        page.step();
        const Vec2 size = page.canvas->rect()->size();
        EXPECT_NEAR(size.x, c.size.x, 1) << c.width;
        EXPECT_NEAR(size.y, c.size.y, 1) << c.width;
        const auto corner = Page::box("corner", page.canvas, {0, 0}, {0, 0});
        // Tied to the canvas's upper right corner, the box must land on that of the screen at any
        // scale.
        corner->rect()->setAnchors({1, 1}, {1, 1});
        const Vec2 at = worldToScreen(*corner);
        EXPECT_NEAR(at.x, float(c.width), 0.5f);
        EXPECT_NEAR(at.y, float(c.height), 0.5f);
    }
}

}
