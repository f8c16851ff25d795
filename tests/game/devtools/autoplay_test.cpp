// The robots in the diner.
#include "game/config/config.h"
#include "game/devtools/autoplay/autoplay_levels_man.h"
#include "game/devtools/autoplay/autoplay_man.h"
#include "game/devtools/robot/robot_man.h"
#include "game/devtools/strategy/robot2_man.h"
#include "game/level/customers/customer_man.h"
#include "game/level/states/level_statistics_data.h"
#include "game/state/game_man.h"
#include "game/state/progress/island_man.h"
#include "tests/support/level/test_level.h"

using namespace zr;

namespace {

constexpr int kWholeMenu = 5051;

TestGame::Options withCheats(TestGame::Options options, int level) {
    options.prepare = [level] {
        TestLevel::reach(level)();
        *Config::s_isOpenCheatSystem = true;
    };
    return options;
}

int taps() { return TestLevel::score().getLevelStatisticData().data.valid_action; }

void expectWin(TestLevel& level) {
    level.letRunOut();
    EXPECT_TRUE(TestGame::isOpen("PopupBillWin")) << level.score().getPassCount();
}

TEST(AutoplayMan, WinsAloneAndKeepsTheResult) {
    TestGame game(withCheats({.level = "5051"}, kWholeMenu));
    TestLevel level(game);
    AutoplayMan::getInstance()->start();
    expectWin(level);
    EXPECT_EQ(level.score().getLevelStatisticData().data.customer_leaving_count, 0);  // also who wants lettuce
    const std::vector<RobotResult>& results = AutoplayMan::getInstance()->robotMan->results;
    ASSERT_EQ(results.size(), 1u);
    EXPECT_EQ(results[0].levelId, kWholeMenu);
    EXPECT_EQ(results[0].serveDishCount, level.score().getPassCount());
    EXPECT_EQ(results[0].clickCountPerCustomer, taps() / level.customers().getCustomerSuccessCount());
}

TEST(Robot2Man, WinsAloneAndStandsStillWhilePaused) {
    TestGame game(withCheats({.level = "5051"}, kWholeMenu));
    TestLevel level(game);
    const auto flow = GameMan::getInstance();
    flow->robot2Man->onLevelBegin(flow->fsm);
    flow->pause();
    level.waitForOrders(2);
    EXPECT_EQ(taps(), 0);
    flow->resume();
    expectWin(level);
}

TEST(AutoplayLevelsMan, EntersTheLevelHasBothRobotsWinItAndEnds) {
    TestGame game(withCheats({.page = "Main"}, kWholeMenu));
    const auto driver = AutoplayLevelsMan::getInstance();
    driver->playLevel(*IslandMan::getInstance()->getLevelConfig(kWholeMenu));
    driver->start(5011, 5011, 1, 1);  // a second start changes nothing
    TestLevel level(game);
    EXPECT_EQ(GameMan::getInstance()->levelId, kWholeMenu);
    expectWin(level);

    const int tapsAtTheEnd = taps();
    game.until([&] { return !driver->bStarted; }, 3);
    EXPECT_EQ(taps(), tapsAtTheEnd);
    EXPECT_FALSE(*test::bAutoPlay || *test::bAutoPlayLevels || GameMan::getInstance()->isRobot2Open());
    EXPECT_TRUE(TestGame::isOpen("PopupBillWin"));
}

TEST(AutoplayLevelsMan, PlaysOnAfterARestartWithOrdersOpen) {
    TestGame game(withCheats({.page = "Main"}, kWholeMenu));
    AutoplayLevelsMan::getInstance()->playLevel(*IslandMan::getInstance()->getLevelConfig(kWholeMenu));
    TestLevel level(game);
    game.until([&] { return level.score().getPassCount() >= 4; }, 60);
    ASSERT_TRUE(GameMan::getInstance()->restartLevel());
    expectWin(level);
    EXPECT_EQ(level.score().getLevelStatisticData().data.customer_leaving_count, 0);
}

TEST(AutoplayLevelsMan, CannotBeReachedWithoutTheCheatSwitch) {
    TestGame game({.level = "5011"});
    TestLevel level(game);
    AutoplayLevelsMan::getInstance()->playLevel(*level.fsm().getLevelConfig());
    AutoplayLevelsMan::getInstance()->start(5011, 5011, 1, 1);
    level.waitForOrders();
    EXPECT_EQ(taps(), 0);
    EXPECT_FALSE(GameMan::getInstance()->robot2Man || GameMan::getInstance()->isRobot2Open());
}

}
