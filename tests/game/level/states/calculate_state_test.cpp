// What the offers before a loss do to the level, on the real page with its popups.
#include <gtest/gtest.h>

#include "game/kitchen/areas/basic_area_component.h"
#include "game/kitchen/board/map.h"
#include "game/kitchen/foods/food_man.h"
#include "game/level/customers/customer_man.h"
#include "game/level/states/level_statistics_data.h"
#include "game/state/events/timer.h"
#include "game/state/game_man.h"
#include "game/state/global_config.h"
#include "game/state/save/storage_man.h"
#include "tests/support/level/test_level.h"
#include "tests/support/services/test_adverts.h"
#include "tests/support/services/test_offers.h"

using namespace zr;

namespace {

/// A player who has served nobody until the level's first popup is open.
struct LostLevel {
    explicit LostLevel(
        int id, const Callback& before = [] {})
        : game({.level = engine::toText(id)}), level(game) {
        storage().setLevelResultForMapUpgradeData("5", 5051, true);  // unlocks the offers
        test_offers::finishOfferLessons();
        test_offers::setGems(100);
        before();
        level.letRunOut();
    }
    void accept() {
        ASSERT_TRUE(TestGame::isOpen("PopupLevelTaskLost"));
        game.tap("frame/accept");
        game.until(TestLevel::isPlaying, 10);
    }
    void watchVideo() {
        game.advance(0.2);
        TestAdverts adverts(game);
        game.tap("frame/watch");
        adverts.watch();
        game.until(TestLevel::isPlaying, 10);
    }
    TestGame game;
    TestLevel level;
};

GameFSM& fsm() { return TestLevel::fsm(); }
CustomerMan& customers() { return TestLevel::customers(); }
const LevelStatisticsData_data& statistics() { return TestLevel::score().getLevelStatisticData().data; }

TEST(CalculateState, MoreTimeLeavesExactlyThirtySecondsInWhichTheScoreCountsOn) {
    LostLevel lost(5013);
    EXPECT_TRUE(Timer::getInstance()->getPaused());
    const float played = fsm().inGameTime;
    lost.accept();
    EXPECT_NEAR(customers().getRemainTime(), 30, 0.05);
    lost.level.cookUntil([] { return TestLevel::score().getPassCount() > 0; });
    EXPECT_GT(TestLevel::score().getPassCount(), 0);
    EXPECT_EQ(fsm().inGameTime, played);
    EXPECT_EQ(statistics().extraCustomer.buyCount, 1);
    EXPECT_EQ(statistics().valid_action_a, 0);
    EXPECT_GT(statistics().valid_action, 0);
}

TEST(CalculateState, NobodyLeavesUnheardBetweenTheAnswerAndPlay) {
    LostLevel lost(5013);
    fsm().getLevelConfig()->levelFailTypes = {engine::toText(int(ELevelFailedType::Leave))};
    customers().getWaitingCustomers().at(0)->_curPatience = 0.001f;
    lost.game.tap("frame/accept");
    lost.game.until([] { return fsm().buySecondChanceTimes > 0; }, 10);
    EXPECT_GT(customers().getRemainTime(), 29);
}

TEST(CalculateState, ThreeMoreCustomersComeAndThenTheOfferComesAgain) {
    LostLevel lost(5011);
    const int before = customers().getCustomerTotalCount();
    lost.accept();
    EXPECT_EQ(customers().getDisplayRemainCustomerCount(), 3);
    lost.level.letRunOut();
    EXPECT_EQ(customers().getCustomerTotalCount(), before + 3);
    EXPECT_TRUE(TestGame::isOpen("PopupLevelTaskLost"));
    EXPECT_EQ(fsm().buyCustomerTimes, 2);

    lost.level.lose();
    EXPECT_TRUE(fsm().isInState("FailState"));
    ASSERT_TRUE(GameMan::getInstance()->restartLevel());
    EXPECT_EQ(fsm().buyCustomerTimes, 0);
    EXPECT_FALSE(fsm().isExtraGame);
    EXPECT_EQ(customers().getDisplayRemainCustomerCount(), before);
}

TEST(CalculateState, AVideoBuysTenSecondsOrOneCustomer) {
    {
        LostLevel timed(5013, test_offers::makeVideosReady);
        timed.watchVideo();
        EXPECT_NEAR(customers().getRemainTime(), 10, 0.05);
    }
    LostLevel counted(5011, test_offers::makeVideosReady);
    const int before = customers().getCustomerTotalCount();
    counted.watchVideo();
    EXPECT_EQ(customers().getDisplayRemainCustomerCount(), 1);
    counted.level.letRunOut();
    EXPECT_EQ(customers().getCustomerTotalCount(), before + 1);
}

TEST(CalculateState, ASecondChanceKeepsTheCustomerWhoWasAboutToLeave) {
    LostLevel lost(5033, [] { fsm().map->provideFoodToCookArea(5102, nullptr); });
    const auto isFoodBurnt = [] {
        return fsm().foodMan->isFoodScorched(fsm().map->findComponentByType(AreaComponentType::COOK)->currentOutput());
    };
    EXPECT_TRUE(isFoodBurnt());
    const Ref<Customer> leaver = customers().getLatelyFailedLeaveCustomer();
    EXPECT_EQ(leaver->getState(), CustomerState::WaitRevive);
    lost.accept();
    EXPECT_FALSE(isFoodBurnt());
    EXPECT_TRUE(leaver->isWaiting());
    EXPECT_EQ(leaver->_foodList, leaver->_originalFoodList);
    for (const auto& guest : customers().getWaitingCustomers()) EXPECT_GT(guest->getPatiencePercentage(), 0.99f);
    EXPECT_FALSE(TestLevel::score().isTriggerFailedType());
    EXPECT_EQ(statistics().boosts.second_chance, 1);
    EXPECT_EQ(fsm().buyCustomerTimes, 0);
}

TEST(CalculateState, ARefusalSendsAllAwayAndTheLevelIsLostTwoSecondsLater) {
    for (const int id : {5013, 5033}) {
        SCOPED_TRACE(id);
        LostLevel lost(id);
        ASSERT_FALSE(customers().getWaitingCustomers().empty());
        lost.game.tap("frame/close");
        lost.game.until([] { return !Timer::getInstance()->getPaused(); }, 1);
        EXPECT_TRUE(customers().getWaitingCustomers().empty());
        lost.game.advance(1.8);
        EXPECT_FALSE(fsm().isLevelEnded());
        lost.game.advance(0.3);
        EXPECT_TRUE(fsm().isInState("FailState"));
    }
}

TEST(CalculateState, NoOfferIsMadePastTheCeilingOrWhereTheLevelForbidsIt) {
    const std::pair<int, Callback> cases[] = {
        {5013, [] { fsm().buyCustomerTimes = GlobalConfig::postLevelBoostCeiling; }},
        {5033, [] { fsm().buySecondChanceTimes = GlobalConfig::postLevelBoostCeiling; }},
        {5013, [] { fsm().getLevelConfig()->disableAfterProps = true; }},
        {5033, [] { fsm().config->levelType = LevelType::BONUS; }}};
    for (const auto& [id, before] : cases) {
        const LostLevel lost(id, before);
        EXPECT_TRUE(TestGame::isOpen("PopupLevelLost")) << id;
    }
}

TEST(GameFSM, AFreshProfileStartsInTheFirstLevelAndAnyLevelCanBeAskedFor) {
    for (const std::string asked : {"", "5142"}) {
        TestGame game({.level = asked});
        TestLevel level(game);
        EXPECT_EQ(fsm().getLevelConfig()->levelId, asked.empty() ? "5011" : asked);
        level.waitForOrders();
    }
}

}
