#include "game/activities/activity_id.h"
#include "game/activities/boostswin/boosts_win_main_controller.h"
#include "game/kitchen/areas/cook_area_component.h"
#include "game/kitchen/areas/map_supply_area.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/progress/island_man.h"
#include "tests/support/events/test_streaks.h"
#include "tests/support/island/test_island.h"
#include "tests/support/level/test_restaurant.h"

namespace zr {
namespace {

using enum BoostType;
constexpr const char* kExit = "BoostsWinExitConfirmController";

struct BoostsWin : testing::Test {
    TestGame game{TestStreaks::options()};
    TestStreaks player{game, ActivityId::BOOSTS_WIN};

    static BoostsWinActivity& streak() { return TestStreaks::streak(); }
    static std::pair<int, int> winsAndStage() { return {streak().passed, streak().stage}; }
};

TEST_F(BoostsWin, WinsClimbTheStagesAndALossCostsOne) {
    const struct {
        int wins;
        std::pair<int, int> afterWin, afterLoss;
    } cases[] = {{0, {1, 0}, {0, 0}}, {2, {3, 1}, {0, 0}},  {4, {5, 1}, {0, 0}},
                 {7, {8, 2}, {3, 1}}, {9, {10, 3}, {3, 1}}, {10, {10, 3}, {6, 2}}};
    const auto marked = IslandMan::getInstance()->getLevelConfig(streak().nextLevel);
    for (const auto& c : cases) {
        player.haveWins(c.wins);
        streak().onLevelPassed(*IslandMan::getInstance()->getLevelConfig(5011), {});
        streak().onAbortGame(5011);
        EXPECT_EQ(streak().passed, c.wins) << "other levels do not count";
        streak().onLevelPassed(*marked, {});
        EXPECT_EQ(winsAndStage(), c.afterWin) << c.wins;
        player.haveWins(c.wins);
        streak().playing = 1;
        streak().onLevelFailed(*marked, false, {});
        EXPECT_EQ(winsAndStage(), c.afterLoss) << c.wins;
    }
}

TEST_F(BoostsWin, AStageLendsItsBoostsAndTheWinPopupCountsOn) {
    player.haveWins(5);
    const auto boosts = BoostsMan::getInstance();
    const int owned = boosts->getBoostCount(SUPER_COOK);
    player.openMain();
    game.tap("frame/play");
    player.startLevel();
    game.until([] { return TestGame::isOpen("BoostsWinLimitedTimeProps"); }, 10);
    EXPECT_FALSE(TestLevel::isPlaying());
    TestLevel level(game);
    EXPECT_TRUE(boosts->isBoostInLimitedEffect(SUPER_COOK, 30));
    EXPECT_FALSE(boosts->isBoostInLimitedEffect(SUPER_COOK, 31));
    EXPECT_FALSE(boosts->isBoostInLimitedEffect(INSTANT_COOK, 0));
    level.win();
    EXPECT_EQ(player.text("frame/streak/bar/label"), "5/6");
    game.advance(4);
    EXPECT_EQ(player.text("frame/streak/bar/label"), "6/10");
    EXPECT_EQ(boosts->getBoostCount(SUPER_COOK), owned);
    boosts->saveBoostLimitedEffect("5011");
    EXPECT_FALSE(boosts->isBoostInLimitedEffect(SUPER_COOK, 0));
}

TEST_F(BoostsWin, AnotherTryCooksWithTheBoostsOfItsStage) {
    player.haveWins(7);
    player.enterLevel();
    player.askAfterFailing();
    game.tap("frame/exit");
    player.waitFor("PopupLevelLost");
    game.tap("frame/retry");
    player.waitFor("LevelBeginController");
    for (int tap = 0; tap < 2; ++tap) {  // the first one ends the advice to take a boost
        game.advance(1);
        game.tap("frame/start");
    }
    TestLevel{game};
    const auto& pan = *TestDiner::area(TestDiner::kPan).cookers().front();
    EXPECT_GT(pan.cookContent->getPhase(1)->getPhaseTime(0), 100) << "with super cook nothing burns";
}

TEST_F(BoostsWin, KillingTheGameInALevelCostsTheStage) {
    player.haveWins(7);
    player.enterLevel();
    game.kill();
    TestIsland island(game);
    EXPECT_EQ(winsAndStage(), std::pair(3, 1));
    EXPECT_EQ(streak().playing, 0);
}

TEST_F(BoostsWin, LeavingFromThePauseAsksFirst) {
    player.haveWins(7);
    player.enterLevel();
    game.advance(1);
    player.askToLeave();
    EXPECT_EQ(player.text("frame/side1/flame/wins") + player.text("frame/side2/flame/wins"), "37");
    game.tap("frame/goOn");
    game.until(TestLevel::isPlaying, 3);
    game.advance(1);
    player.askToLeave();
    game.tap("frame/exit");
    game.until([] { return TestGame::page() == "Main"; }, 15);
    EXPECT_EQ(winsAndStage(), std::pair(3, 1));
}

TEST_F(BoostsWin, TheBackKeyDoesNotAnswerTheQuestionAfterAFailure) {
    player.haveWins(1);
    player.enterLevel();
    player.askAfterFailing();
    game.back();
    game.advance(1);
    ASSERT_TRUE(game.isOpen(kExit));
    game.tap("frame/goOn");
    game.advance(1.5);
    EXPECT_FALSE(game.isOpen(kExit) || game.isOpen("PopupLevelLost")) << "the offer is back";
    player.waitFor(kExit);
    game.tap("frame/exit");
    player.waitFor("PopupLevelLost");
    EXPECT_EQ(player.text("frame/streak/bar/label"), "0/3");
}

TEST_F(BoostsWin, TheHelpComesOnceAndTheEndClosesThePopupAndClearsTheLevel) {
    game.engine().tap(player.icon());
    game.advance(1);
    ASSERT_TRUE(game.isOpen("PiggyBankInfoController"));
    TestIsland island(game);
    int told = 0;
    streak().popupNotice([&] { ++told; });
    game.advance(1);
    EXPECT_FALSE(game.isOpen("PiggyBankInfoController"));

    const auto popup = engine::findFirst<BoostsWinMainController>();
    game.tap("frame/stage/ccbItem_2");
    game.advance(0.5);
    EXPECT_EQ(popup->LastBox->getInChildren<engine::Text>()->text(),
              "Works for 45 seconds at the start of a blue level");
    game.tap("frame/time");
    game.advance(0.1);
    EXPECT_FALSE(popup->LastBox);

    const auto ending = BoostsWinActivity::find();
    engine::clock().advance(double(ending->getLeftTime() + 1));
    game.advance(2);
    EXPECT_FALSE(popup);
    EXPECT_EQ(told, 1);
    EXPECT_EQ(ending->nextLevel, 0);
}

}
}
