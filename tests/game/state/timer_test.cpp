/*
 * Drives a Timer with hand-made frames and checks when it calls its update handlers and delayed
 * actions. game.step takes seconds while the timer counts milliseconds, and the Kitchen component
 * writes down what each update receives. Handlers and actions get their turn only while the clock
 * is started and not paused.
 */
#include "game/state/events/timer.h"

#include "game/state/events/event_dispatcher.h"
#include "tests/support/test_engine.h"

namespace {
using namespace zr;

struct Kitchen : engine::Component, UpdateHandler {
    std::vector<std::pair<double, double>> frames;
    std::function<void()> next;
    void update(double elapsed, double dtMs) override {
        frames.emplace_back(elapsed, dtMs);
        if (next) next();
    }
};

class TimerTest : public testing::Test {
protected:
    engine::Ref<Kitchen> kitchen() {
        auto made = engine::create("kitchen")->add<Kitchen>();
        clock->addUpdateHandler(made.get());
        return made;
    }
    // Declared before clock, so the engine exists when the Timer is fetched and outlives the
    // reference to it.
    TestEngine game;
    engine::Ref<Timer> clock = Timer::getInstance();
};

TEST_F(TimerTest, CountsPlayedTimeWhateverTheWallClockDoes) {
    const auto cook = kitchen();
    clock->start();
    game.step(0.1);  // the first frame has no delta
    game.step(0.1);
    engine::clock().utcMilliseconds += 3'600'000;
    game.step(0.1);
    clock->pause();
    clock->pause();
    game.step(5);
    clock->resume();
    engine::clock().utcMilliseconds -= 7'200'000;
    clock->setSpeedMult(2);
    game.step(0.1);
    // The 5 seconds of the pause leave no frame, and one resume ends both pauses. At double speed
    // the delta grows to 200 while the elapsed time still moves by 100.
    const std::vector<std::pair<double, double>> expected{{100, 0}, {200, 100}, {300, 100}, {400, 200}};
    EXPECT_EQ(cook->frames, expected);
}

TEST_F(TimerTest, AStartEndsAPauseForAllThatStoodStill) {
    std::string heard;
    subscribe({on<TIMER_RESUME>([&] { heard += "resumed "; })});
    clock->start();
    EXPECT_EQ(heard, "");
    clock->pause();
    clock->start();
    EXPECT_EQ(heard, "resumed ");
}

TEST_F(TimerTest, ActionsRunOnceAndStrictlyAfterTheirDelay) {
    int served = 0;
    const engine::Handler<> serve = [&] { ++served; };
    clock->start();
    game.step(0.1);
    clock->addTimer(500, serve, clock.get());
    clock->addTimer(500, serve, kitchen().get());
    clock->addTimer(500, serve, &served);
    // The action is the same in all three timers, so the second argument decides which one goes;
    // two remain.
    clock->removeTimer(serve, &served);
    game.step(0.5);
    EXPECT_EQ(served, 0) << "exactly 500 ms";
    game.step(0.01);
    EXPECT_EQ(served, 2);
    game.step(1);
    EXPECT_EQ(served, 2);
}

TEST_F(TimerTest, StoppingInsideAnActionEndsEverything) {
    int after = 0;
    const auto cook = kitchen();
    clock->start();
    clock->addTimer(1, engine::Handler<>([&] { clock->stop(); }), this);
    // Due in the same frame as the action above, which stops the clock first.
    clock->addTimer(1, engine::Handler<>([&] { ++after; }), this);
    game.step(0.1);
    game.step(0.1);
    EXPECT_EQ(after, 0);
    EXPECT_FALSE(clock->TimerEnable());
    EXPECT_FALSE(clock->hasUpdateHandler(cook.get()));
}

TEST_F(TimerTest, ADestroyedHandlerIsPassedOver) {
    const auto first = kitchen(), second = kitchen(), third = kitchen();
    first->next = [&] {
        if (second) engine::destroyNow(second->object());
    };
    clock->start();
    game.step();
    game.step();
    EXPECT_EQ(third->frames.size(), 2u);
}

TEST_F(TimerTest, TakesANewHandlerAtTheAddressOfADeadOne) {
    struct Cook : engine::Tracked, UpdateHandler {
        int updates = 0;
        void update(double, double) override { ++updates; }
    };
    std::optional<Cook> cook;
    clock->start();
    clock->addUpdateHandler(&cook.emplace());
    // Builds a second Cook in the same storage: the address is equal but the object is new.
    // Comparing addresses alone would take it for registered.
    EXPECT_FALSE(clock->hasUpdateHandler(&cook.emplace()));
    clock->addUpdateHandler(&*cook);
    game.step();
    EXPECT_EQ(cook->updates, 1);
}

}
