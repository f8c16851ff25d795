/*
 * Checks how touches reach things in the world, canvas elements and buttons. The fixture creates
 * the input managers and the drag manager, and its helpers place things, attach listeners and
 * convert world units to pixels. Listeners write short codes into a shared string, which a test
 * takes and compares, so the order of the events counts as much as their number. Page plays the
 * finger in pixels.
 */
#include "engine/ui/collider.h"
#include "engine/ui/input.h"
#include "game/foundation/input/input_manager.h"
#include "game/foundation/input/touch_binding.h"
#include "game/foundation/util/data_manager.h"
#include "game/foundation/util/vesta_helper.h"
#include "game/shell/p_base.h"
#include "tests/support/test_page.h"

using namespace engine;
using namespace zr;

namespace {

struct InputManagerTest : testing::Test {
    Page page;
    std::string said;
    void SetUp() override {
        InputManager::getInstance();
        InputMultiTouchManager::getInstance();
        create("drags")->add<Sable::DragManager>();
        // One frame lets the managers start before the first touch.
        page.step();
    }
    std::string take() { return std::exchange(said, ""); }

    /// A thing in the world, one unit wide; one unit is 100 pixels.
    Ref<Object> thing(const std::string& name, Vec2 at) {
        const Ref<Object> object = create(name);
        object->setPosition(at);
        object->add<BoxCollider2D>();
        return object;
    }
    // Notes each event as the letter of the thing, the letter of the event and a space, so a begin
    // on 'p' reads "pb ".
    void listen(const Ref<Object>& object, char who) {
        const auto listener = CustomEventTriggerListener::Get(object);
        auto note = [this, who](char what) {
            return [this, who, what](const Ref<Object>&, PointerEvent&) { said += {who, what, ' '}; };
        };
        listener->OnBegin.add(note('b'));
        listener->OnMove.add(note('m'));
        listener->OnEnd.add(note('e'));
        listener->OnClick.add(note('c'));
    }
    // The origin of the world is the middle of the screen, so pixel(0.5f) is (1010, 540).
    static Vec2 pixel(float x, float y = 0) { return {960 + 100 * x, 540 + 100 * y}; }
};

// The limit is inclusive: 0.5 units still make a click and 0.51 do not. A touch that begins beside
// the thing is not heard, even if it ends on it.
TEST_F(InputManagerTest, InTheWorldAreClicksWithinHalfAUnit) {
    listen(thing("pan", {0, 0}), 'p');
    struct {
        const char* what;
        Vec2 from, to;
        const char* heard;
    } cases[] = {{"a tap", pixel(0), pixel(0), "pb pe pc "},
                 {"half a unit", pixel(0), pixel(0.5f), "pb pm pe pc "},
                 {"a little more", pixel(0), pixel(0.51f), "pb pm pe "},
                 {"beside it", pixel(2), pixel(0), ""}};
    for (const auto& c : cases) {
        page.press(c.from);
        if (c.to != c.from) page.move(c.to);
        page.release();
        EXPECT_EQ(take(), c.heard) << c.what;
    }
}

TEST_F(InputManagerTest, OnAThingWithoutListenerReachNobodyElse) {
    listen(thing("a", {0, 0}), 'a');
    thing("b", {3, 0});
    // Makes "a" the thing touched last, which is the one that could wrongly receive the events of
    // "b".
    page.tap(pixel(0));
    take();
    page.press(pixel(3));
    page.move(pixel(3.2f));
    page.release();
    EXPECT_EQ(take(), "");
    Page::image("button", page.canvas, {600, 0}, {100, 100});
    // 600 units on the canvas are 6 in the world, so this begins on "a" and ends over the button.
    page.drag(pixel(0), pixel(6));
    take();
    page.drag(pixel(6), pixel(0));
    EXPECT_EQ(take(), "") << "what begins on a canvas is not the rest of the last touch";
    page.press(pixel(0));
    destroyNow(find("a"));
    page.release();
    // The destroyed thing hears its begin but no end and no click.
    EXPECT_EQ(take(), "ab ");
}

TEST_F(InputManagerTest, FindTheListenerBelowSilentThingsButNothingBelowACanvas) {
    listen(thing("pan", {0, 0}), 'p');
    thing("steam", {0, 0});
    page.tap(pixel(0));
    EXPECT_EQ(take(), "pb pe pc ");
    // The image has no listener of its own and still blocks the world behind it.
    Page::image("mask", page.canvas, {0, 0}, {400, 400});
    page.tap(pixel(0));
    EXPECT_EQ(take(), "");
}

TEST_F(InputManagerTest, EndWhileTheGameMustNotBeInterrupted) {
    listen(thing("pan", {0, 0}), 'p');
    const auto button = Page::image("button", page.canvas, {500, 0}, {100, 100})->object();
    GameUtil::AddClickEvent(
        button, [&](auto&, auto&) { said += "click "; }, true, "");
    // This stays off to the end of the test. Turning InputManager on again has to be enough for
    // both the world and the canvas.
    PBase::SetSceneTouchEnable(false);  // pages switch the canvases alone; what follows must still find them
    InputManager::SetTouchEnable(false);
    page.tap(pixel(0));
    page.tap(pixel(5));
    EXPECT_EQ(take(), "");
    InputManager::SetTouchEnable(true);
    page.tap(pixel(0));
    page.tap(pixel(5));
    EXPECT_EQ(take(), "pb pe pc click ");
    {
        // Touch stays off as long as this lives. The block ends without calling it, which is the
        // lost answer.
        const Once<> flight = touchOff(page.camera()->get<Camera>().get());
        page.tap(pixel(0));
        EXPECT_EQ(take(), "");
    }
    // Gives the lost answer a frame to take effect before the next tap.
    page.step();
    page.tap(pixel(0));
    EXPECT_EQ(take(), "pb pe pc ") << "an answer that is lost switches touch on again";
}

TEST_F(InputManagerTest, OfEachFingerBeginOnTheirOwn) {
    for (const char* name : {"left", "right"})
        CustomMultiTouchEventTriggerListener::Get(thing(name, {name[0] == 'l' ? -2.f : 2.f, 0}))
            ->OnBegin.add([this](const Ref<Object>& object, PointerEvent& event) {
                said += concat(object->name(), " ", event.position.x, " ");
            });
    // Both fingers go down before the same step, so the two begins fall into one frame. The
    // positions reported are in world units, not pixels.
    input().press(0, pixel(-2));
    input().press(1, pixel(2));
    page.step();
    EXPECT_EQ(take(), "left -2 right 2 ");
}

TEST_F(InputManagerTest, OnAButtonShrinkItAndClick) {
    const Ref<Object> button = Page::image("button", page.canvas, {0, 0}, {200, 200})->object();
    // A scale other than 1 shows that the press shrinks the button in proportion, 2 * 0.8 = 1.6,
    // and not to a fixed size.
    button->setLocalScale(2);
    int clicks = 0;
    GameUtil::AddClickButtonEvent(button, [&](auto&, auto&) { ++clicks; });
    page.press(button);
    page.advance(0.2);
    EXPECT_NEAR(button->localScale().x, 1.6f, 1e-4f);
    page.move(Vec2(5, 5));
    page.advance(0.2);
    EXPECT_NEAR(button->localScale().x, 2, 1e-4f) << "the finger left it";
    page.release();
    // A finger that has left the button does not click when it is lifted.
    EXPECT_EQ(clicks, 0);
    page.tap(button);
    page.advance(0.2);
    EXPECT_NEAR(button->localScale().x, 2, 1e-4f);
    EXPECT_EQ(clicks, 1);

    // 50 pixels stay within the button but count as a drag, which cancels the click, while a thing
    // in the world still clicks at that distance.
    page.drag(pixel(0), pixel(0.5f));
    EXPECT_EQ(clicks, 1);
    EXPECT_TRUE(page.hasLogged("is dragging cancel click event!"));
}

TEST_F(InputManagerTest, RunEveryHandlerUntilTheyAreCleared) {
    const Ref<Object> button = Page::image("button", page.canvas, {0, 0}, {200, 200})->object();
    GameUtil::AddClickEvent(
        button, [&](auto&, auto&) { said += 'a'; }, false);
    GameUtil::EventTriggerListenerEnable(button, true);
    GameUtil::AddClickEvent(button, [&](const Ref<Object>& self, auto&) {
        said += 'b';
        // Clears the handlers while one of them is running. The handler added right after must
        // wait for the next tap, so the first tap gives "ab" without a 'c'.
        GameUtil::ClearClick(self);
        GameUtil::AddVestaButtonClickEvent(self, [&](const Ref<Button>& b) {
            said += 'c';
            destroy(Ref<Object>(b->object()));
        });
    });
    page.tap(button);
    EXPECT_EQ(take(), "ab");
    page.tap(button);
    EXPECT_EQ(take(), "c");
    EXPECT_FALSE(button);
}

TEST_F(InputManagerTest, FollowOneFingerWhereverItGoes) {
    auto bind = [&](const std::string& name, float x) {
        const Ref<Object> object = Page::image(name, page.canvas, {x, 0}, {100, 100})->object();
        auto note = [this, name](const char* what) -> GameUtil::TouchCallback {
            // The name is copied because the callbacks outlive this call of bind.
            return [this, name, what](Vec3, const Ref<Object>&) { said += name + what + " "; };
        };
        GameUtil::AddTouchEventX(object, note("Down"), note("Begin"), note("Move"), note("End"), note("Up"),
                                 note("Click"));
        return object;
    };
    bind("a", 0);
    bind("b", 300);
    page.tap(pixel(0));
    page.step();
    // Move is reported while the finger is held, even if it stays in place.
    EXPECT_EQ(take(), "aBegin aDown aMove aMove aUp aEnd aClick ");
    page.press(pixel(0));
    page.press(pixel(3), 1);
    page.move(pixel(9));
    // Finger 1 is on "b" and gets no answer, while "a" goes on following finger 0 far outside its
    // own area.
    EXPECT_EQ(take(), "aBegin aDown aMove aMove aMove ") << "a second finger is not heard";
    page.release(0);
    page.step();
    // Up and End come wherever the finger is lifted, but Click is missing because it is no longer
    // on "a".
    EXPECT_EQ(take(), "aMove aUp aEnd ");
}

TEST_F(InputManagerTest, OnTheLibrarysButtonsAnswerWhenTheyHaveSprungBack) {
    const Ref<Object> a = Page::image("a", page.canvas, {0, 0}, {100, 100})->object();
    const Ref<Object> b = Page::image("b", page.canvas, {300, 0}, {100, 100})->object();
    for (auto& button : {a, b})
        TAMSOR::Extensions::OnUpClick(button, [&](const Ref<Object>& self, PointerEvent&) { said += self->name(); });
    page.tap(a);
    // The answer waits for the button's animation and is not there right after the tap.
    EXPECT_EQ(take(), "");
    page.advance(0.3);
    EXPECT_EQ(take(), "a");
    page.tap(a);
    // Half of the time waited above, so "b" is pressed while the answer of "a" is still pending.
    // "b" is not released and therefore has nothing to say either.
    page.advance(0.15);
    page.press(b);
    page.advance(0.3);
    EXPECT_EQ(take(), "") << "another one was pressed meanwhile";
}

}
