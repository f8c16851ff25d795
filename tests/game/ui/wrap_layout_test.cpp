#include "game/ui/widgets/wrap_layout.h"

#include "engine/ui/layout.h"
#include "tests/support/test_engine.h"

using namespace engine;
using TAMSOR::CommonUI::WrapLayout;

namespace {

TEST(WrapLayout, StandInAsFewLinesAsTheirRoomAllows) {
    TestEngine game;
    struct {
        const char* what;
        WrapLayout::Constraint constraint;
        float room;
        std::vector<float> widths;
        int alignment;
        Vec2 size;
        std::vector<Vec2> places;  // upper left corners, y downwards
    } cases[] = {
        {"one row", WrapLayout::Constraint::FixedWidth, 210, {100, 100}, 0, {210, 20}, {{0, 0}, {110, 0}}},
        {"two rows", WrapLayout::Constraint::FixedWidth, 205, {100, 100}, 0, {205, 45}, {{0, 0}, {0, 25}}},
        {"centred", WrapLayout::Constraint::FixedWidth, 200, {100, 60}, 4, {200, 20}, {{15, 0}, {125, 0}}},
        {"one too wide",
         WrapLayout::Constraint::FixedWidth,
         90,
         {100, 40, 40},
         0,
         {90, 45},
         {{0, 0}, {0, 25}, {50, 25}}},
        {"columns", WrapLayout::Constraint::FixedHeight, 45, {30, 50, 20}, 0, {80, 45}, {{0, 0}, {0, 25}, {60, 0}}},
        {"nothing", WrapLayout::Constraint::FixedWidth, 300, {}, 0, {300, 0}, {}}};
    for (const auto& c : cases) {
        const Ref<Object> root = create(c.what);
        root->makeRect().setSize({c.room, c.room});
        const auto layout = root->add<WrapLayout>();
        layout->constraint = c.constraint;
        layout->childAlignment = c.alignment;
        layout->spacing = {10, 5};
        const auto child = [&](float width) {
            const Ref<Object> made = create("child", root);
            made->makeRect().setSizeDelta({width, 20});
            return made;
        };
        layout->ignoreList.push_back(child(500));
        child(500)->setActive(false);
        std::vector<Ref<Object>> items;
        for (const float width : c.widths) items.push_back(child(width));
        layout->RebuildLayout();
        EXPECT_EQ(root->rect()->size(), c.size) << c.what;
        for (size_t i = 0; i < items.size(); ++i) {
            const UiRect& rect = *items[i]->rect();
            EXPECT_EQ(rect.anchoredPosition(),
                      Vec2(c.places[i].x + rect.size().x / 2, -c.places[i].y - rect.size().y / 2))
                << c.what << " " << i;
        }
    }
}

TEST(WrapLayout, WhatIsFilledAnewStandsInItsPlaceFromTheFirstFrame) {
    TestEngine game;
    const Ref<Object> root = create("root");
    root->makeRect().setSize({400, 100});
    root->add<WrapLayout>()->childAlignment = 4;
    const auto fill = [&] {
        const Ref<Object> line = create("line", root);
        line->makeRect().setSizeDelta({300, 20});  // until it has shrunk around its item
        line->add<HorizontalLayout>();
        line->add<SizeFitter>()->width = true;
        create("item", line)->makeRect().setSizeDelta({100, 20});
        return line;
    };
    const Ref<Object> old = fill();
    game.steps(3);
    const Vec2 place = old->rect()->anchoredPosition();
    destroy(old);
    const Ref<Object> line = fill();
    game.step();
    EXPECT_EQ(line->rect()->anchoredPosition(), place);
}

}
