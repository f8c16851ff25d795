/*
 * Checks routines, repeating calls, tweens and sequences by the order in which they report.
 * Callbacks and routines append words to one shared trace, and take() hands it over and empties
 * it, so a comparison covers what happened since the last take. The fixture makes an engine and
 * one object with an Actor, and the tests move time on by steps or seconds. Much of the checking
 * is about endings: what is still told, and what is released, when a tween, its owner or its
 * target goes away.
 */
#include "tests/support/test_engine.h"

using namespace engine;

namespace {

std::vector<std::string> trace;
std::vector<std::string> take() { return std::exchange(trace, {}); }
using Trace = std::vector<std::string>;

struct Note {  // tells when a routine's locals end
    std::string text;
    ~Note() { trace.push_back("~" + text); }
};

class Actor : public Component {
public:
    // Passes through three kinds of wait in turn and writes a numbered mark after each, so the
    // trace shows how far it has come. The Note adds "~name" when the routine's locals are
    // destroyed, whether it ran to its end or was stopped on the way.
    Routine waits(std::string name) {
        const Note note{name};
        trace.push_back(name + "0");
        co_await nextFrame();
        trace.push_back(name + "1");
        co_await seconds(0.5);
        trace.push_back(name + "2");
        co_await endOfFrame();
        trace.push_back(name + "3");
    }
    // Awaits a routine directly, then a started routine by its handle, then a tween. An exception
    // from the awaited routine comes out at the co_await and can be caught there. The last one is
    // caught by nobody and reaches the engine, which is why the test announces it with
    // expectException.
    Routine parent() {
        try {
            co_await failing();
        } catch (const std::runtime_error& error) { trace.push_back(error.what()); }
        co_await startRoutine(waits("in"));
        co_await moveLocalXTo(object(), 5, 0.1);
        trace.push_back("moved");
        throw std::logic_error("nobody catches this");
    }
    Routine failing() {
        co_await nextFrame();
        throw std::runtime_error("caught");
    }
    // Switching the object off ends its routines, including the one now running. That one still
    // runs on to its next wait, where its locals are destroyed, so "never" must not appear.
    Routine endsItself() {
        const Note note{"self"};
        object()->setActive(false);
        trace.push_back("runs on");
        co_await nextFrame();
        trace.push_back("never");
    }
};

struct Motion : testing::Test {
    // Members are constructed in the order they are declared, so the engine must stay above the
    // object and component that are created in it.
    TestEngine engine;
    Ref<Object> object = create("actor");
    Ref<Actor> actor = object->add<Actor>();
    void SetUp() override { take(); }
};

TEST_F(Motion, RoutinesWaitForEverything) {
    actor->startRoutine(actor->waits("a"));
    EXPECT_EQ(take(), Trace{"a0"}) << "runs at once to the first wait";
    engine.step();
    EXPECT_EQ(take(), Trace{"a1"});
    // The half second wait is not over after 0.48 and is over after another 0.04. The wait for the
    // end of the frame then finishes in the same frame, so a2 and a3 arrive together.
    engine.advance(0.48);
    EXPECT_EQ(take(), Trace());
    engine.advance(0.04);
    EXPECT_EQ(take(), (Trace{"a2", "a3", "~a"}));

    engine.expectException("nobody catches this");
    const RoutineHandle handle = actor->startRoutine(actor->parent());
    engine.advance(1);
    EXPECT_EQ(take(), (Trace{"caught", "in0", "in1", "in2", "in3", "~in", "moved"}));
    EXPECT_TRUE(handle.done());
    EXPECT_EQ(object->localPosition().x, 5);
}

TEST_F(Motion, RoutinesEndWithTheirObjectAndRepeatingCallsGoOn) {
    int calls = 0;
    actor->repeat(
        "tick", [&] { ++calls; }, 0, 0.1);
    EXPECT_EQ(calls, 0);
    actor->startRoutine(actor->waits("a"));
    actor->startRoutine(actor->endsItself());
    EXPECT_EQ(take(), (Trace{"a0", "~a", "runs on", "~self"}));
    engine.advance(0.5);
    // The first call is due at 0 and comes with the first step, then one each 0.1 second up to
    // 0.5, which makes six.
    EXPECT_EQ(calls, 6) << "also while the object is inactive";
    destroy(object);
    engine.advance(0.5);
    EXPECT_EQ(calls, 6);
}

TEST_F(Motion, TweensEndExactlyAndTellInOrder) {
    moveTo(object, {3, 0}, 0.1).onComplete([&] { trace.push_back("complete"); }).onKill([&] {
        trace.push_back("kill");
    });
    delay(0.05, [] { trace.push_back("later made, earlier due"); });
    // A delay of 0 does not run inside the call that makes it. It waits for the next step, as the
    // empty trace below shows.
    delay(0, [] { trace.push_back("next step"); });
    EXPECT_EQ(take(), Trace());
    engine.advance(0.2);
    EXPECT_EQ(take(), (Trace{"next step", "later made, earlier due", "complete", "kill"}));
    EXPECT_EQ(object->position(), Vec3(3, 0));

    moveXTo(object, 9, 1).id("a").onComplete([] { trace.push_back("complete"); }).onKill([] {
        trace.push_back("kill");
    });
    delay(0.5, actor, [] { trace.push_back("owned"); });
    delay(0.5, [] { trace.push_back("free"); });
    engine.step();
    EXPECT_TRUE(isTweening("a") && isTweeningOf(object));
    killTweens("a");
    const float left = object->position().x;
    EXPECT_GT(left, 3);
    // Destroying the actor's object also drops the delay it owns. The delay without an owner still
    // runs, and the killed tween has told "kill" but not "complete".
    destroyNow(object);
    engine.advance(1);
    EXPECT_EQ(take(), (Trace{"kill", "free"}));
}

TEST_F(Motion, ACallbackKeepsWhatItRemembers) {
    int told = 0;
    // The counter lives inside the callback itself. If each update called a fresh copy, told would
    // stay at 1.
    moveXTo(object, 3, 1).onUpdate([&told, frames = 0]() mutable { told = ++frames; });
    engine.steps(3);
    EXPECT_EQ(told, 3);
}

TEST_F(Motion, EqualTimesAreToldInTheOrderOfCreation) {
    delay(0.1, [] { trace.push_back("call"); });
    Sequence().interval(0.1).call([] { trace.push_back("step"); }).interval(1);
    moveXTo(object, 1, 0.1).onComplete([] { trace.push_back("tween"); });
    Sequence().interval(0.1).call([] { trace.push_back("last step"); });
    delay(0.1, [] { trace.push_back("last call"); });
    Sequence().interval(0.05).call([] { trace.push_back("earlier"); }).interval(1);
    // One step passes all the due times at once. What is due at 0.05 comes first although it was
    // made last, and the five due at 0.1 follow in the order they were made, whatever their kind.
    engine.step(0.2);
    EXPECT_EQ(take(), (Trace{"earlier", "call", "step", "tween", "last step", "last call"}));
}

TEST_F(Motion, TweensMayEndInsideAnyCallback) {
    const Ref<Object> owner = create("owner");
    auto tell = [](const char* what) { return [what] { trace.push_back(what); }; };
    moveXTo(object, 5, 0.1).id("start").onStart([] { killTweens("start"); }).onKill(tell("killed at its start"));
    moveYTo(object, 5, 0.1).id("update").onUpdate([] { killTweens("update"); }).onComplete(tell("never"));
    // Made before the next delay and due at the same time, so the owner is already gone when that
    // one's turn comes.
    delay(0.05, [&] { destroyNow(owner); });
    delay(0.05, owner, tell("never"));
    delay(1, owner, tell("never")).id("owned").onKill(tell("never"));
    Sequence().interval(1).owner(owner).onKill(tell("never"));
    engine.step(0.06);
    EXPECT_EQ(object->position().x, 0) << "killed before it moved anything";
    EXPECT_LT(object->position().y, 5);
    killTweens("owned", true);  // its owner is gone: nothing is told, not even now
    // Also removes the sequence whose owner is gone, and its onKill must stay silent as well.
    killAllTweens();
    engine.advance(1.2);
    EXPECT_EQ(take(), Trace{"killed at its start"});
}

TEST_F(Motion, TweensLetGoOfWhatTheyCapturedHoweverTheyEnd) {
    struct Flight {
        Tween tween;
    };
    // The sequence lasts one second, so advancing by 2 completes it. In the last case a paused
    // tween has to be let go because its owner has gone, although its time no longer moves.
    const std::pair<const char*, std::function<void(Tween&, Ref<Object>)>> endings[] = {
        {"completed", [&](Tween&, Ref<Object>) { engine.advance(2); }},
        {"killed", [](Tween& tween, Ref<Object>) { tween.kill(); }},
        {"paused, its owner gone", [](Tween& tween, Ref<Object> owner) {
             tween.pause();
             destroyNow(owner);
         }}};
    for (const auto& [how, end] : endings) {
        const Ref<Object> owner = create("owner");
        auto flight = std::make_shared<Flight>();
        // The callbacks hold the flight and the flight holds the tween, so they keep each other
        // alive in a ring. Once flight is emptied below, the object can expire only if the ended
        // tween drops its callbacks, even though handle still refers to it.
        flight->tween =
            Sequence().append(value(0, 1, 1, [flight](float) {})).call([flight] {}).owner(owner).onKill([flight] {});
        Tween handle = flight->tween;
        const std::weak_ptr<Flight> watched = std::exchange(flight, nullptr);
        end(handle, owner);
        engine.step();
        EXPECT_TRUE(watched.expired()) << how;
    }
}

TEST_F(Motion, SequencesPassDeadTargetsAndLoop) {
    const Ref<Object> dead = create("dead");
    Sequence()
        .append(scaleTo(object, 2, 0.1))
        .join(moveXTo(dead, 1, 0.3))
        .call([] { trace.push_back("a"); })
        .interval(0.1)
        .append(scaleTo(object, 1, 0.1))
        .call([] { trace.push_back("b"); })
        .loops(2)
        .onComplete([] { trace.push_back("end"); });
    destroyNow(dead);
    // This finds nothing to kill, since a tween that was put into a sequence is no longer looked
    // up by its target. The destroyed object likewise does not stop the rest of the sequence.
    killTweensOf(object);
    engine.advance(0.11);
    EXPECT_NEAR(object->localScale().x, 2, 0.01) << "tweens inside a sequence have no target";
    engine.advance(1);
    EXPECT_EQ(take(), (Trace{"a", "b", "a", "b", "end"}));
    EXPECT_EQ(object->localScale(), Vec3(1, 1, 1));

    // Two loops of 0.2 go to 3 and back to 1. After 0.2 seconds the scale is near 3, and after 0.5
    // both this and the 0.3 second shake have ended where they began.
    scaleTo(object, 3, 0.2).loops(2, Loop::BackAndForth);
    shakeTurn(object, 0.3, {0, 0, 20});
    engine.advance(0.2);
    EXPECT_NEAR(object->localScale().x, 3, 0.05);
    engine.advance(0.3);
    EXPECT_EQ(object->localScale(), Vec3(1, 1, 1));
    EXPECT_EQ(object->localAngles(), Vec3());
}

}
