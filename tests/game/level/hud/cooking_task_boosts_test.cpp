#include "game/activities/boostswin/boosts_win_activity.h"
#include "game/level/customers/customer.h"
#include "game/level/customers/customer_man.h"
#include "game/level/hud/boost_flying_effect_controller.h"
#include "game/level/hud/cooking_task_controller.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/game_man.h"
#include "tests/support/level/test_level.h"
#include "tests/support/test_features.h"

namespace zr {
namespace {

using enum BoostType;

/// A level in which every boost is unlocked.
struct CookingTaskBoosts : testing::Test {
    TestGame game{{.level = "5152", .prepare = TestLevel::reachWithBoosts(5152)}};
    TestLevel level{game};
    CookingTaskController& hud = level.hud();
    const Ref<BoostsMan> boosts = BoostsMan::getInstance();

    void own(BoostType kind, int count) { boosts->addBoost(kind, count - boosts->getBoostCount(kind)); }
    void pause() {
        game.back();
        game.until([&] { return game.isOpen("PopupPause"); }, 2);
    }
    void resumeWith(BoostType kind) {
        own(kind, 1);
        boosts->setBoostInUse(kind, true);
        game.back();
    }
    std::vector<BoostType> icons() const {
        std::vector<BoostType> kinds;
        for (const auto& icon : hud.boostIconList) kinds.push_back(icon->boostType);
        return kinds;
    }
};

TEST_F(CookingTaskBoosts, ABoostChosenInThePauseWorksWhenItsIconHasLanded) {
    const int comboCoins = level.score().getComboCoin(3);
    pause();
    resumeWith(DOUBLE_PROFIT);
    game.advance(0.8);
    EXPECT_FALSE(level.isPlaying());
    game.advance(0.4);
    EXPECT_TRUE(level.isPlaying());
    EXPECT_EQ(level.score().getComboCoin(3), 2 * comboCoins);

    pause();
    game.back();
    EXPECT_TRUE(level.isPlaying()) << "no icon has to fly";
    game.advance(1);

    pause();
    resumeWith(SUPER_COOK);
    level.waitForPlay();
    ASSERT_EQ(icons(), (std::vector{DOUBLE_PROFIT, SUPER_COOK}));
    const auto step = hud.boostIconList[0]->object()->position() - hud.boostIconList[1]->object()->position();
    EXPECT_NEAR(step.x, 0, 0.01);
    EXPECT_NEAR(step.y, 1.07, 0.01);
}

TEST_F(CookingTaskBoosts, AnIconThatLandsUnderANewPauseLeavesTheClockStopped) {
    pause();
    resumeWith(SUPER_COOK);
    game.advance(0.5);
    pause();
    game.advance(2);
    EXPECT_FALSE(level.isPlaying());
    game.back();
    EXPECT_TRUE(level.isPlaying());
}

TEST_F(CookingTaskBoosts, AnIconThatLandsUnderThePuddingOfferLeavesTheClockStopped) {
    own(PUDDING, 0);
    pause();
    resumeWith(SUPER_COOK);
    game.advance(0.5);
    game.tap("pudding");
    game.advance(2);
    ASSERT_TRUE(game.isOpen("BuyBoostTip"));
    EXPECT_FALSE(level.isPlaying());
    game.back();
    level.waitForPlay();
}

TEST_F(CookingTaskBoosts, AReplayBeginsWithoutTheIconsOfTheLastRun) {
    pause();
    resumeWith(SUPER_COOK);
    level.waitForPlay();
    boosts->clearBoostInUse();
    ASSERT_TRUE(GameMan::getInstance()->restartLevel());
    EXPECT_TRUE(icons().empty()) << "behind the target board";
}

TEST_F(CookingTaskBoosts, TheIconOfALentBoostCountsDownAndGoesOnTime) {
    struct Streak : BoostsWinActivity {
        bool isActivityLevelEx(const std::string&) const override { return true; }
        std::vector<BoostType> getCurrentStepBoosts() const override { return {SUPER_COOK}; }
        int getCurrentStepBoostsTime() const override { return 6; }
    };
    TestActivity<Streak>::add(ActivityId::BOOSTS_WIN);
    boosts->saveBoostLimitedEffect("5152");
    ASSERT_TRUE(GameMan::getInstance()->restartLevel());
    level.waitForPlay();
    ASSERT_EQ(icons(), std::vector{SUPER_COOK});
    const auto countdown = hud.boostIconList[0]->spProgress;
    for (const auto& [seconds, share] : {std::pair{1.0, 1.0}, {2.75, 0.5}, {1.8, 0.1}}) {
        game.advance(seconds);
        EXPECT_TRUE(countdown->object()->isActive());
        EXPECT_NEAR(countdown->material()->getFloat("_FillAmount"), share, 0.02);
    }
    game.advance(0.6);
    EXPECT_TRUE(icons().empty());
}

TEST_F(CookingTaskBoosts, ABoostWithoutAnIconDoesNotHoldTheClock) {
    pause();
    resumeWith(PUDDING);
    EXPECT_TRUE(level.isPlaying());
}

TEST_F(CookingTaskBoosts, APuddingRefillsEverybodyAndKeepsThemPatientForTenSeconds) {
    own(PUDDING, 2);
    game.tap("pudding");
    EXPECT_EQ(boosts->getBoostCount(PUDDING), 2) << "nobody waits yet";

    level.waitForOrders(2);
    game.advance(1);
    const auto waiting = level.customers().getWaitingCustomers();
    game.tap("pudding");
    game.tap("pudding");
    EXPECT_EQ(hud.lbDiamondWholeFood->text(), "1");
    game.advance(9.8);
    for (const auto& customer : waiting) EXPECT_EQ(customer->getPatiencePercentage(), 1);
    game.advance(1);
    for (const auto& customer : waiting) EXPECT_LT(customer->getPatiencePercentage(), 1);
}

TEST_F(CookingTaskBoosts, WithoutAPuddingTheLevelWaitsForItsOffer) {
    own(PUDDING, 0);
    EXPECT_TRUE(hud.ndWholeAdd->isActive());
    game.tap("pudding");
    game.until([&] { return game.isOpen("BuyBoostTip"); }, 2);
    EXPECT_FALSE(level.isPlaying());
    game.back();
    level.waitForPlay();
}

TEST_F(CookingTaskBoosts, ACupcakeRefillsOnlyTheMostImpatient) {
    own(CUPCAKE, 1);
    hud.ndSingleDiamond->setActive(true);
    level.waitForOrders(2);
    game.advance(2);
    const auto waiting = level.customers().getWaitingCustomers();
    game.tap("cupcake");
    game.advance(0.2);
    EXPECT_EQ(boosts->getBoostCount(CUPCAKE), 0);
    EXPECT_GT(waiting[0]->getPatiencePercentage(), waiting[1]->getPatiencePercentage());
    EXPECT_LT(waiting[0]->getPatiencePercentage(), 1) << "and patience falls again";
}

}
}
