/*
 * Tests how a window passes on mouse, touch, focus and quit events, and that clipped drawing stays
 * inside the picture. The helpers push made-up events into SDL's queue, where they wait until
 * WindowTest::frame pumps them into the app and then steps it. A test therefore pushes first,
 * calls frame, and only then looks at the result.
 */
#include "engine/app/window.h"

#include <SDL.h>

#include "engine/draw/camera.h"
#include "engine/draw/screen.h"
#include "engine/ui/input.h"
#include "tests/support/test_engine.h"

#if __has_feature(address_sanitizer)
#include <sanitizer/lsan_interface.h>
#endif

using namespace engine;

namespace {

// Joins all it hears into one string, so that a single comparison checks number and order.
struct FocusHearer : Component {
    std::string heard;
    void onFocus(bool gained) override { heard += gained ? "f" : "-f"; }
    void onPause(bool paused) override { heard += paused ? "p" : "-p"; }
};

void mouse(Uint32 type, int x, int y, Uint8 button = SDL_BUTTON_LEFT) {
    SDL_Event event{};
    event.type = type;
    // SDL keeps motion and button events in different members of one union, so the coordinates
    // must go into the member that fits the type.
    if (type == SDL_MOUSEMOTION) {
        event.motion.x = x;
        event.motion.y = y;
    } else {
        event.button.button = button;
        event.button.x = x;
        event.button.y = y;
    }
    SDL_PushEvent(&event);
}
// Unlike the mouse, a finger is placed by fractions of the window, counted from the upper left:
// (0, 1) is the lower left corner.
void finger(Uint32 type, SDL_FingerID id, float x, float y) {
    SDL_Event event{};
    event.type = type;
    event.tfinger.fingerId = id;
    event.tfinger.x = x;
    event.tfinger.y = y;
    SDL_PushEvent(&event);
}
void window(Uint8 kind) {
    SDL_Event event{};
    event.type = SDL_WINDOWEVENT;
    event.window.event = kind;
    SDL_PushEvent(&event);
}

#if __has_feature(address_sanitizer)
/// The graphics driver (Mesa's EGL) keeps some blocks in globals, which read as leaks once SDL has unloaded the driver.
/// By then it has no name that a suppression file could match.
using DriverBlocks = __lsan::ScopedDisabler;
#else
struct DriverBlocks {};
#endif

Window offscreenWindow() {
    // Lives until the window has been made, so that what the driver allocates meanwhile is not
    // reported as a leak.
    [[maybe_unused]] const DriverBlocks driverBlocks{};
    return Window({.width = 1280, .height = 720, .offscreen = true});
}

/// Without a display, but with the events that a real window would get.
struct WindowTest : testing::Test {
    // Declared before the engine, so it is made first and destroyed last.
    Window shown = offscreenWindow();
    TestEngine engine;
    void frame() {
        shown.pump(engine.app());
        engine.step();
    }
    void SetUp() override { frame(); }
};

TEST_F(WindowTest, TheMouseIsAFingerLikeAnyOther) {
    mouse(SDL_MOUSEBUTTONDOWN, 640, 180);
    mouse(SDL_MOUSEBUTTONDOWN, 10, 10, SDL_BUTTON_RIGHT);
    finger(SDL_FINGERDOWN, 77, 0, 1);
    frame();
    ASSERT_EQ(input().touches().size(), 2u);
    EXPECT_EQ(input().touches()[0].finger, 0);
    // The window's 1280 by 720 pixels show 1920 by 1080, so x is 640 * 1.5 = 960. 180 from the top
    // is 540 from the bottom, and 540 * 1.5 = 810. The right button pressed as well adds no touch.
    EXPECT_EQ(input().touches()[0].position, Vec2(960, 810)) << "in design pixels, from the lower left corner";
    // SDL's number 77 becomes 1, the lowest that is free while the mouse holds 0.
    EXPECT_EQ(input().touches()[1].finger, 1);
    EXPECT_EQ(input().touches()[1].position, Vec2(0, 0));
    mouse(SDL_MOUSEBUTTONUP, 640, 180);
    frame();
    EXPECT_EQ(input().touches()[0].phase, TouchPhase::Ended);
    // An ended touch stays listed for one frame; after this one its number is free.
    frame();
    mouse(SDL_MOUSEBUTTONDOWN, 0, 0);
    frame();
    ASSERT_TRUE(input().touch(0)) << "a free number is used again";
    window(SDL_WINDOWEVENT_FOCUS_LOST);
    frame();
    frame();
    EXPECT_TRUE(input().touches().empty()) << "nobody will tell of their release";
}

TEST_F(WindowTest, HidingPausesTheGame) {
    const Ref<FocusHearer> hearer = create("hearer")->add<FocusHearer>();
    window(SDL_WINDOWEVENT_MINIMIZED);
    frame();
    const int64_t paused = engine::clock().frame;
    frame();
    EXPECT_EQ(engine::clock().frame, paused);
    window(SDL_WINDOWEVENT_FOCUS_GAINED);  // some desktops tell this first
    window(SDL_WINDOWEVENT_RESTORED);
    frame();
    // Focus goes before the pause begins and returns after it ends, although SDL reported the
    // focus first.
    EXPECT_EQ(hearer->heard, "-fp-pf");
    SDL_Event quit{};
    quit.type = SDL_QUIT;
    SDL_PushEvent(&quit);
    frame();
    EXPECT_TRUE(engine.app().hasQuit());
}

TEST_F(WindowTest, WhatHasAClipStaysOutOfTheBlackBarsToo) {
    [[maybe_unused]] const DriverBlocks driverBlocks{};
    const auto painter = shown.painter();
    screen().set(1080, 1080);  // the middle 720 of the window's 1280 pixels
    const Vertex corners[] = {{.position = {900, 0}}, {.position = {1500, 0}}, {.position = {900, 1080}}};
    painter->begin(Color(0, 0, 0));
    // The clip reaches as far right as the triangle, to 1500, so only the edge of the picture at
    // 1080 can cut it off.
    painter->draw(/*texture=*/nullptr, corners, std::vector{0, 1, 2}, Rect(900, 0, 600, 1080));
    screen().set(1500, 1080);  // now the right bar is read, too
    const Pixels pixels = painter->readBack();
    // 1,080 units take 720 pixels, so column 719 is the last one inside the picture and 720 the
    // first in the bar.
    EXPECT_EQ(*pixels.at(719, 700), 255);
    EXPECT_EQ(*pixels.at(720, 700), 0);
}

}
