#include "game/ui/widgets/anchors.h"

#include "engine/draw/screen.h"
#include "tests/support/test_page.h"

using namespace engine;
using namespace zr;

namespace {

TEST(UGUIAnchor, HoldThingsInTheirPlacesOnEveryScreen) {
    struct {
        const char* what;
        int width, height;
        Vec2 corner;      // upper right, in the world
        float beside;     // how far a button at the right side moves in
        float match;      // of the canvas
        float panelEdge;  // share of the width left free beside a panel
    } screens[] = {{"16:9", 1920, 1080, {9.6f, 5.4f}, 0, 1, 0},
                   {"20:9", 2400, 1080, {11, 5.4f}, -120, 1, 100 / 2400.f},
                   {"4:3", 1663, 1247, {8.315f, 6.235f}, 0, 0.5f, 0}};
    for (const auto& s : screens) {
        Page page;
        screen().set(s.width, s.height);
        const auto corner = create("corner")->add<GameViewAnchor>();
        corner->anchorPostion = GameViewAnchorPos::Top_Right;

        page.canvas->setActive(false);
        page.canvas->add<IpadScreen>();
        const auto scaler = page.canvas->add<CanvasScaler>();
        const Ref<Object> button = Page::box("button", page.canvas, {0, 0}, {100, 100});
        button->add<UGUIAnchor>()->side = UGUIAnchor::Side::Right;
        button->add<UGUIAnchorFitNotchScreen>();
        const Ref<Object> top = Page::box("top", page.canvas, {30, 30}, {100, 100});
        top->add<UGUIAnchor>()->side = UGUIAnchor::Side::Top;
        top->add<UGUIAnchorFitNotchScreen>();
        const Ref<Object> panel = Page::box("panel", page.canvas, {0, 0}, {0, 0});
        panel->add<SafeArea>();
        page.canvas->setActive(true);
        page.step();

        EXPECT_NEAR(corner->object()->position().x, s.corner.x, 1e-3f) << s.what;
        EXPECT_NEAR(corner->object()->position().y, s.corner.y, 1e-3f) << s.what;
        EXPECT_EQ(button->rect()->anchorMin(), Vec2(1, 0.5f)) << s.what;
        EXPECT_EQ(button->rect()->anchoredPosition(), Vec2(s.beside, 0)) << s.what;
        EXPECT_EQ(top->rect()->anchoredPosition(), Vec2()) << s.what;
        EXPECT_EQ(scaler->match, s.match) << s.what;
        EXPECT_FLOAT_EQ(panel->rect()->anchorMin().x, s.panelEdge) << s.what;
        EXPECT_FLOAT_EQ(panel->rect()->anchorMax().x, 1 - s.panelEdge) << s.what;
    }
}

}
