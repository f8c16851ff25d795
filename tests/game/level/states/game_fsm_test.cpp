#include "game/config/upgrades.h"
#include "game/retention/tasks/new_daily_task_man.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/economy/coin_man.h"
#include "tests/game/level/bare_level.h"
#include "tests/support/island/test_dailies.h"

using namespace zr;

namespace {

constexpr int kEarnCoins = 4;  // a daily task

class GameFSMTest : public BareLevel {
protected:
    static int coins() { return GameDataManager::GetCoinNumberActual(CoinType::CoinType1); }
    static int energy() { return EnergyMan::getInstance()->getEnergy(); }

    /// Does this with the first component of the kitchen that can.
    bool act(AreaComponentAction action) {
        return board->walkAllComponents([&](BasicAreaComponent& component) {
            if (std::ranges::count(component.getValidActions(), action) == 0) return false;
            board->triggerAreaComponent(&component, action, false);
            return true;
        });
    }

    /// Lets the counter fill, then serves all at once, which makes combos.
    static void serveInBursts() {
        const auto waiting = customers().getWaitingCustomers();
        const auto isUrgent = [](const auto& customer) { return customer->getPatiencePercentage() < 0.4f; };
        if (waiting.size() >= 4 || std::ranges::any_of(waiting, isUrgent)) serveAll();
    }
};

TEST_F(GameFSMTest, EachKindOfTargetIsMetByGoodServiceAndTheTopBarIsToldOfEveryPoint) {
    const struct {
        int id;
        ELevelPassType type;
        Callback player;
    } cases[] = {{5011, ELevelPassType::Coin, serveAll},
                 {5012, ELevelPassType::Dish, serveAll},
                 {5042, ELevelPassType::Happy, serveAll},
                 {5101, ELevelPassType::Combo, serveInBursts},
                 {5083, ELevelPassType::ComboCount, serveInBursts}};
    const auto points = record(LEVEL_PASS_COUNT_CHANGE), combos = record(COMBO_CHANGED);
    for (const auto& c : cases) {
        SCOPED_TRACE(c.id);
        ASSERT_EQ(rulesOf(c.id).passType(), c.type);
        start(c.id);
        EXPECT_FALSE(playToTheEnd()) << "nobody was served";
        EXPECT_EQ(statistics().stars, 0);

        points->clear();
        combos->clear();
        start(c.id);
        EXPECT_TRUE(playToTheEnd(c.player));
        EXPECT_EQ(statistics().stars, 1);
        int told = 0;
        for (const engine::Any& e : *points) told += int(e.get<CInputEvent>().delta);
        if (c.type == ELevelPassType::Coin || c.type == ELevelPassType::Combo)
            for (const engine::Any& e : *combos) told += e.get<CInputEvent>().coinCount;
        EXPECT_EQ(told, score().getPassCount());
    }
}

TEST_F(GameFSMTest, ATargetIsMetExactlyAtItsValue) {
    for (const int served : {3, 4}) {
        rulesOf(5012).levelPassValue = 4;
        start(5012);
        const auto servesSome = [&] {
            if (customers().getCustomerFinishedFoodCount() < served) serveAll();
        };
        EXPECT_EQ(playToTheEnd(servesSome), served == 4);
    }
}

TEST_F(GameFSMTest, AFailRuleLosesItsLevelWhateverTheScoreAndNoOtherLevel) {
    const auto burn = [&] {
        act(AreaComponentAction::FOOD_TO_COOKER);
        serveAll();
    };
    const auto drop = [&] {
        burn();
        act(AreaComponentAction::THROW_FOOD);
    };
    const auto dropGoodFood = [&] {
        serveAll();
        if (score().getPassCount() > 0 && act(AreaComponentAction::FOOD_TO_TRAY)) act(AreaComponentAction::THROW_FOOD);
    };
    const auto neglectTheFirst = [&] {
        if (customers().getCustomerFailedCount() > 0) serveAll();
    };
    const struct {
        int id;
        ELevelFailedType rule;
        Callback player;
        const char* reason;
    } cases[] = {{5023, ELevelFailedType::Burnt, burn, "0,5,0"},
                 {5073, ELevelFailedType::Drop, drop, "0,6,0"},
                 {5073, ELevelFailedType::Drop, dropGoodFood, "0,6,0"},
                 {5033, ELevelFailedType::Leave, neglectTheFirst, "1,4,0"}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.id);
        rulesOf(c.id).levelPassValue = 1;
        start(c.id);
        EXPECT_FALSE(playToTheEnd(c.player));
        EXPECT_EQ(score().getTriggeredFailedType(), c.rule);
        EXPECT_EQ(statistics().stars, -2);
        EXPECT_EQ(board->_getGameFailReason(), c.reason);
        EXPECT_EQ(storage().levelFailData.get(engine::toText(c.id)).failedType, int(c.rule));

        rulesOf(5041).levelPassValue = 1;
        start(5041);
        EXPECT_TRUE(playToTheEnd(c.player)) << "the same in a level without a rule";
    }
    EXPECT_EQ(PlayerPrefsEx::GetInt("drop_fail_count"), 2);
}

TEST_F(GameFSMTest, ALossTellsWhatRanOut) {
    start(5012);
    playToTheEnd();
    EXPECT_EQ(board->_getGameFailReason(), "3,0,7");
    EXPECT_EQ(board->GetLevelInfo(), engine::concat("0,0,0,0,0,0,", timelineOf(5012).customerList.size()));
    start(5013);
    playToTheEnd();
    EXPECT_EQ(board->_getGameFailReason(), "1,0,8");
}

TEST_F(GameFSMTest, AReplayStartsClean) {
    start(5033);
    waitForOrders();
    serveAll();
    ASSERT_FALSE(playToTheEnd());
    ASSERT_GT(score().getPassCount(), 0);
    const auto begun = record(LEVEL_BEGIN);

    ASSERT_TRUE(GameMan::getInstance()->restartLevel());
    EXPECT_EQ(begun->size(), 1u);
    EXPECT_TRUE(fsm().isInState("InGameState"));
    EXPECT_EQ(score().getPassCount(), 0);
    EXPECT_FALSE(score().isTriggerFailedType());
    EXPECT_TRUE(customers().getCustomers().empty());
    EXPECT_EQ(board->GetLevelInfo(), "0,0,0,0,0,0,0");
    EXPECT_EQ(customers().getDisplayRemainCustomerCount(), int(timelineOf(5033).customerList.size()));
    EXPECT_EQ(fsm().inGameTime, 0);

    const Ref<Customer> first = waitForOrders().front();
    game.advance(1);
    EXPECT_LT(first->getPatiencePercentage(), 1) << "the loss had frozen patience";
    EXPECT_TRUE(playToTheEnd(serveAll));
    EXPECT_EQ(statistics().enter_time, 2);
    EXPECT_EQ(statistics().customer_leaving_count, 0);
    EXPECT_FALSE(statistics().isFirstTimeReachTheStars);
}

TEST_F(GameFSMTest, UpgradesThatALevelImposesLeaveTheBoughtOnesAlone) {
    const auto map = IslandMan::getInstance()->getMapInfo("5");
    const std::string item = engine::toText(map->upgradeConfigs.front().key);
    map->levelUnlockConfigs.push_back(
        std::make_shared<LevelUnlockConfig>(LevelUnlockConfig{Util::toId(item), 2, 5011}));
    const LevelMap bought = storage().getMapUpgradeData("5", false)->upgradeLevels;
    start(5011);
    EXPECT_EQ(fsm().upgradeLevelMap.get(item), "2");
    EXPECT_EQ(LevelMap(storage().getMapUpgradeData("5", false)->upgradeLevels), bought);
    EXPECT_FALSE(board->upgradeLevelsSpecified);

    rulesOf(5012).upgradeLevelMap = {{item, "1"}};
    start(5012);
    EXPECT_EQ(fsm().upgradeLevelMap, rulesOf(5012).upgradeLevelMap);
    EXPECT_TRUE(board->upgradeLevelsSpecified);
}

TEST_F(GameFSMTest, QuittingSavesNoResultAndSettlesOnce) {
    start(5011);
    waitForOrders();
    serve(kBurger);
    const int coinsBefore = coins();
    const auto settled = record(LEVEL_RESULT_SETTLED), ended = record(LEVEL_END);
    const auto level = GameMan::getInstance()->fsm;
    level->inputEvent({.type = GameFSMEventType::AbortGame});
    level->finishGameStatistic(GameEndType::PlayThrough);

    EXPECT_EQ(ended->size(), 1u);
    ASSERT_EQ(settled->size(), 1u);
    EXPECT_EQ(settled->front().get<CInputEvent>().statistic->data.stars, -1);
    EXPECT_FALSE(GameMan::getInstance()->fsm);
    EXPECT_FALSE(Timer::getInstance()->TimerEnable());
    EXPECT_EQ(coins(), coinsBefore);
    EXPECT_TRUE(storage().levelFailData.empty());
    EXPECT_EQ(PlayerPrefsEx::GetString("playingLevelId"), "");
}

TEST_F(GameFSMTest, WithoutAPageEachOfferIsRefusedOnceAndAWonLevelStaysWhereItIs) {
    start(5011);
    std::string answers;
    const auto onOffer = [&](bool isTaken, bool) { answers += isTaken ? "yes " : "no "; };
    const auto onQuestion = [&](bool isTaken) { onOffer(isTaken, false); };
    board->showMoreTimeRequest(0, onOffer);
    board->showMoreCustomerRequest(0, onOffer);
    board->showSecondChanceRequest(onQuestion, ELevelFailedType::Leave);
    board->showActivityConfirmExitRequest(onQuestion);
    game.advance(1);
    EXPECT_EQ(answers, "no no no no ");

    ASSERT_TRUE(playToTheEnd(serveAll));
    game.advance(5);
    EXPECT_TRUE(GameMan::getInstance()->fsm);
}

// The saved result

using LogicZRImplTest = GameFSMTest;

TEST_F(LogicZRImplTest, AFirstWinPaysAllAndLaterOnesOnlyCoins) {
    win("5011");
    rulesOf(5012).bonusDiamond = 7;
    TestDailies::deal({0, kEarnCoins, 0, 0});
    const auto counted = [] { return NewDailyTaskMan::getInstance()->getTaskProgress(1); };
    for (const bool isFirst : {true, false}) {
        SCOPED_TRACE(isFirst);
        const int countedBefore = counted();
        CoinMan::getInstance()->clearCoinForLastLevel();
        const int coinsBefore = coins(), gemsBefore = gems(), energyBefore = energy();
        if (!isFirst) storage().reunlockLevelIds = {"5012"};
        BoostsMan::getInstance()->setBoostInUse(BoostType::DOUBLE_PROFIT, !isFirst);
        start(5012);
        EXPECT_EQ(energy(), energyBefore - 1);
        ASSERT_TRUE(playToTheEnd(serveAll));
        EXPECT_EQ(coins() - coinsBefore, (isFirst ? 10 : 20) * score()._orderCount + score()._comboCoinCount);
        EXPECT_EQ(CoinMan::getInstance()->getCoinForLastLevel(), coins() - coinsBefore);
        EXPECT_EQ(counted() - countedBefore, coins() - coinsBefore);
        EXPECT_EQ(gems() - gemsBefore, isFirst ? 7 : 0);
        EXPECT_EQ(score().generateLevelResult(true).rewardDiamond, gems() - gemsBefore) << "what the popup tells";
        EXPECT_EQ(energy(), energyBefore);
        EXPECT_EQ(GameDataManager::GetCoinNumberActual(CoinType::Power), energyBefore);
        EXPECT_EQ(statistics().isFirstTimeReachTheStars, isFirst);
        enterPage();  // reads the save anew
        EXPECT_TRUE(LevelHelper::isLevelPass("5012"));
        EXPECT_FALSE(LevelHelper::isLevelPass("5013"));
    }
}

TEST_F(LogicZRImplTest, TheRefundOfAWinKeepsEnergyThatIsGrantedButNotShownYet) {
    EnergyMan::getInstance()->changeEnergy(2);
    EnergyMan::getInstance()->addEnergyActual(2);
    start(5011);
    ASSERT_TRUE(playToTheEnd(serveAll));
    EXPECT_EQ(energy(), 2);
    EXPECT_EQ(GameDataManager::GetCoinNumberActual(CoinType::Power), 4);
}

TEST_F(LogicZRImplTest, TheDevelopersButtonsEndARunOnce) {
    const int coinsBefore = coins();
    start(5011);
    board->TestPass();
    board->TestFail();
    EXPECT_TRUE(LevelHelper::isLevelPass("5011"));
    EXPECT_EQ(coins() - coinsBefore, score().getPassTargetCount());
    EXPECT_TRUE(storage().levelFailData.empty());
}

TEST_F(LogicZRImplTest, TheKeyComesWithItsLevelAndTheLastStarOpensTheNextSlot) {
    const auto isNextSlotOpen = [] { return storage().getMapUpgradeData("5", true)->isLevelOpen("5021"); };
    rulesOf(5011).bonusDiamond = 3;
    const int gemsBefore = gems();
    start(5011);
    ASSERT_TRUE(playToTheEnd(serveAll));
    EXPECT_EQ(FragmentMan::getInstance()->getCollectingLevel(), "5011");
    EXPECT_EQ(gems(), gemsBefore) << "they wait in the box";
    win("5012");
    ASSERT_FALSE(isNextSlotOpen());
    start(5013);
    ASSERT_TRUE(playToTheEnd(serveAll));
    EXPECT_TRUE(isNextSlotOpen());
    EXPECT_EQ(FragmentMan::getInstance()->getCollectingLevel(), "5011");
}

TEST_F(LogicZRImplTest, AReplayThatIsWonMakesWayForAnother) {
    storage().getMapUpgradeData("1", false)->levelProgress = {3, 3};
    storage().reunlockLevelIds = {"1013"};
    for (const int level : {1013, 1023, 1013, 1023}) {
        start(level);
        ASSERT_TRUE(playToTheEnd(serveAll));
        EXPECT_EQ(storage().reunlockLevelIds, std::vector<std::string>{level == 1013 ? "1023" : "1013"});
    }
}

TEST_F(LogicZRImplTest, ALossPaysItsCoinsKeepsTheEnergyAndTakesNoStarBack) {
    win("5011");
    GameWorld::getInstance()->successCount = 3;
    const int coinsBefore = coins(), energyBefore = energy();
    start(5011);
    waitForOrders();
    serve(kBurger);
    ASSERT_FALSE(playToTheEnd());
    EXPECT_GE(score()._coinCount, priceOf(kBurger));
    EXPECT_EQ(coins() - coinsBefore, score()._coinCount);
    EXPECT_EQ(energy(), energyBefore - 1);
    EXPECT_TRUE(LevelHelper::isLevelPass("5011"));
    EXPECT_EQ(GameWorld::getInstance()->successCount, 0);
    EXPECT_EQ(storage().levelFailData.get("5011").count, 1);

    start(5011);
    ASSERT_TRUE(playToTheEnd(serveAll));
    EXPECT_FALSE(storage().levelFailData.contains("5011"));
}

TEST_F(LogicZRImplTest, BoostsAreNotedByWhenTheyWereUsed) {
    BoostsMan::getInstance()->setBoostInUse(BoostType::DOUBLE_PROFIT, true);
    start(5011);
    score().onInGameUseBoosts({BoostType::SUPER_COOK, BoostType::PUDDING});
    playToTheEnd();
    const LevelStatisticsData_boosts saved = storage().levelFailData.get("5011").boostsData;
    EXPECT_EQ(saved.double_coins, 1);
    EXPECT_EQ(saved.no_burn, -1);
    EXPECT_EQ(saved.unlimited_double_profit + saved.unlimited_super_cooker + saved.instance_cook, 0);
}

}
