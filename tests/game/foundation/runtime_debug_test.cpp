/*
 * Checks the hidden command that is switched by tapping parts of the screen in a fixed order, and
 * the log entry for a wrong tap.
 */
#include "game/foundation/util/runtime_debug.h"

#include "engine/draw/screen.h"
#include "tests/support/test_page.h"

using namespace engine;
using namespace zr;

namespace {

TEST(RuntimeDebug, FlipsWhenItsPlacesAreTappedInOrder) {
    Page page;
    std::string said;
    const float w = float(screen().width), h = float(screen().height);
    using enum CommandPosEnum;
    RuntimeDebug::CreateRuntimeCommand("Switcher", {LeftTop, RightTop, RightBottom, LeftTop},
                                       [&](bool on) { said += on ? "on " : "off "; });
    page.step();
    const Vec2 leftTop{9, h - 9}, rightTop{w - 9, h - 9}, rightBottom{w - 9, 9};
    // The third tap fails at index 2 but opens the next try, so the last two taps continue that
    // one.
    for (const Vec2 at : {leftTop, rightTop, leftTop, rightTop, rightBottom}) page.tap(at);
    EXPECT_EQ(said, "");
    EXPECT_TRUE(page.hasLogged("failed: RightBottom    <----2")) << "the wrong tap was the first of the next try";
    page.tap(leftTop);
    EXPECT_EQ(said, "on ");
}

}
