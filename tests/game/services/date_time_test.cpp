/*
 * Checks a clock that starts from the time a server sends and then moves on by the engine's steady
 * clock and the machine's sleep, so that changing the device's date has no effect. ask() sets the
 * reply and starts the loader, and the tests then step the engine so that the reply can arrive.
 * device() is the plain clock, which must show through before an answer, after a bad one, or when
 * the switch is off.
 */
#include "game/services/date_time.h"

#include "engine/ui/input.h"
#include "game/services/time_setting_asset.h"
#include "tests/game/services/services_fixture.h"

using namespace zr;
using TAMSOR::Time::DateTime;

namespace {

struct DateTimeTest : ServicesTest {
    void ask(const engine::Web::Scripted& scripted) {
        // The reply is captured by value because the handler outlives this call.
        answer = [scripted](auto&) { return scripted; };
        TimeSettingAsset::InitLoader();
    }
    static double device() { return double(engine::clock().utcMilliseconds) / 1000; }
};

TEST_F(DateTimeTest, RunsByTheSteadyClockFromTheAnswerOn) {
    engine.step(2);
    engine::Web::Scripted scripted = reply("1800000000.0004");
    scripted.delay = 0.5;
    // Starts above zero so that only sleep after the answer can count: 300 adds nothing, 3900 adds
    // 3600.
    double slept = 300;
    TimeSettingAsset::Instance()->machineSleep = [&] { return slept; };
    ask(scripted);
    EXPECT_DOUBLE_EQ(DateTime::NowTotalSeconds(), device());
    engine.step(0.5);
    engine.step(7.5);
    // Both steps count from the request on: 1,800,000,000 + 0.5 + 7.5.
    EXPECT_NEAR(DateTime::NowTotalSeconds(), 1'800'000'008, 0.01);
    EXPECT_EQ(DateTime::NowTotalMilliseconds(), std::round(DateTime::NowTotalMilliseconds())) << "it is stored";
    engine::clock().utcMilliseconds += 86'400'000;
    EXPECT_NEAR(DateTime::NowTotalSeconds(), 1'800'000'008, 0.01) << "the device's date was changed";
    slept += 3600;
    EXPECT_NEAR(DateTime::NowTotalSeconds(), 1'800'003'608, 0.01) << "the machine woke up an hour later";
    slept -= 3600;
    // 1,800,000,008 is 28,808 seconds past a UTC midnight, which is 08:00:08. The extra hour of
    // sleep had to be taken back first.
    EXPECT_EQ(DateTime::UctNow().hour, 8);
    EXPECT_EQ(DateTime::Now().hour, 9) << "an hour east of Greenwich";
    TimeSettingAsset::Instance()->enableServerTime = false;
    EXPECT_DOUBLE_EQ(DateTime::NowTotalSeconds(), device());
}

TEST_F(DateTimeTest, StaysOnTheDeviceClockAfterABadAnswer) {
    for (const auto& scripted : {fail("no route"), reply("", 503), reply("soon"), reply("-5"), reply("1e300")}) {
        ask(scripted);
        engine.steps(2);
        EXPECT_DOUBLE_EQ(DateTime::NowTotalSeconds(), device()) << scripted.answer.body;
        EXPECT_TRUE(engine.hasLogged("TIME_SYNC_FAILED:"));
    }
    EXPECT_EQ(sent.size(), 5u) << "never asked again by itself";
}

TEST_F(DateTimeTest, HiddenTapsSwitchItOffAndOn) {
    ask(reply("1800000000"));
    engine.steps(2);
    const engine::Vec2 left{0, 540}, right{1920, 540};
    for (const bool expected : {false, true}) {
        for (const engine::Vec2 place : {left, right, right, left}) {
            engine::input().press(0, place);
            engine.step();
            engine::input().release(0);
            engine.step();
        }
        engine.steps(2);
        EXPECT_EQ(TimeSettingAsset::Instance()->enableServerTime, expected);
    }
}

TEST_F(DateTimeTest, ItsSwitchIsKeptForTheNextLaunch) {
    ask(reply("1800000000"));
    EXPECT_TRUE(TimeSettingAsset::EnableServerTime()) << "the first launch writes it down";
    TimeSettingAsset::EnableServerTime(false);
    // The setter writes only the stored value. The running instance keeps its own until the second
    // ask(), which plays the next launch.
    EXPECT_TRUE(TimeSettingAsset::Instance()->enableServerTime);
    ask(reply("1800000000"));
    engine.steps(2);
    EXPECT_FALSE(TimeSettingAsset::Instance()->enableServerTime);
    EXPECT_DOUBLE_EQ(DateTime::NowTotalSeconds(), device());
}

}
