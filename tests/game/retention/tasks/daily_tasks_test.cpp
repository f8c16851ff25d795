#include <gtest/gtest.h>

#include "game/levelentry/market.h"
#include "game/retention/piggybank/piggy_bank_man.h"
#include "game/retention/tasks/new_daily_task_config.h"
#include "game/retention/tasks/new_daily_task_man.h"
#include "game/retention/tasks/new_task_step_controller.h"
#include "game/retention/tasks/task_progress_controller.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/global_config.h"
#include "game/state/progress/island_man.h"
#include "game/state/progress/level_helper.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/state/save/storage_man.h"
#include "game/tutorials/guide/guider_man.h"
#include "game/ui/hud/common_ui.h"
#include "tests/support/island/test_dailies.h"
#include "tests/support/island/test_island.h"
#include "tests/support/island/test_market.h"
#include "tests/support/level/test_level.h"
#include "tests/support/services/test_adverts.h"
#include "tests/support/services/test_offers.h"
#include "tests/support/test_features.h"

using namespace zr;

namespace {

enum TaskId { None, Wins, Orders, Key, Coins, Dishes, Likes, Upgrade, Streak, Videos, Combos, Boosts };
using Four = std::array<int, 4>;

NewDailyTaskMan& tasks() { return *NewDailyTaskMan::getInstance(); }
int gems() { return GameDataManager::GetCoinNumberActual(CoinType::Diamond); }
Four each(int (NewDailyTaskMan::*get)(int) const) {
    return {(tasks().*get)(0), (tasks().*get)(1), (tasks().*get)(2), (tasks().*get)(3)};
}
Four ids() { return each(&NewDailyTaskMan::getTaskIdBySlot); }
Four progress() { return each(&NewDailyTaskMan::getTaskProgress); }

std::set<int> dealtTo(int slot) {
    std::set<int> seen;
    for (int i = 0; i < 60; ++i) {
        tasks().refreshSingleTask(slot, false);
        seen.insert(ids()[slot]);
    }
    return seen;
}

struct DailyTasks : testing::Test {
    TestGame game{TestDailies::regular()};
    TestIsland island{game};
    TestDailies dailies{game};

    void SetUp() override {
        TestDailies::deal({Wins, Coins, Streak, Combos});
        storage().setTaskReward(101, 10, 0);
        TestMarket::have(0, 0);
    }
    void tap(const ObjectRef& button) { game.engine().tap(button); }
    static void age(int seconds) { storage().setTaskTime(GameUtil::GetTimeStampL() - seconds); }
    void claim(std::initializer_list<int> slots) {
        for (const int slot : slots) {
            TestDailies::finish(slot);
            tasks().claimTask(slot, {});
        }
        CurrencyUi::getInstance()->ResetPos();
    }
    static std::pair<bool, bool> marks() {  // finished, new
        const auto button = (*CommonUI::Instance)->dailyTaskEntrance;
        return {button->ndFinishedTask->isActive(), button->ndNewTask->isActive()};
    }
};
using NewDailyTaskManTest = DailyTasks;
using NewTaskControllerTest = DailyTasks;
using TaskProgressControllerTest = DailyTasks;

TEST(NewDailyTaskMan, DealsNothingBeforeItsLevel) {
    TestGame game(TestDailies::regular({}, 23));
    game.advance(1);
    EXPECT_EQ(ids(), Four{});
    EXPECT_FALSE((*CommonUI::Instance)->dailyTaskBtn->isActive());
    TestIsland::storeWin(engine::toText(GlobalConfig::taskUnlockLevel));
    game.step();
    EXPECT_EQ(std::ranges::count(ids(), 0), 0);
}

TEST_F(NewDailyTaskManTest, DealsOtherTasksAfterMoreThanTwelveHours) {
    claim({0, 1, 2});
    tasks().claimFinal({}, {});
    tasks().setTaskViewed();
    for (int deal = 0; deal < 20; ++deal) {
        const Four before = ids();
        for (const int seconds : {-86400, 43200}) {
            const int second = GameUtil::GetTimeStampL();
            game.until([&] { return GameUtil::GetTimeStampL() != second; }, 2);
            age(seconds);
            game.step();
            ASSERT_EQ(ids(), before) << seconds;
        }
        age(43201);
        game.step();
        for (int slot = 0; slot < 4; ++slot) {
            EXPECT_NE(ids()[slot], before[slot]);
            EXPECT_EQ(tasks().getTaskConfigBySlot(slot)->tasktype, slot + 1);
        }
    }
    EXPECT_EQ(progress(), Four{});
    EXPECT_FALSE(tasks().hasClaimedFinal() || tasks().hasClaimedTask(0));
    EXPECT_EQ(marks(), std::pair(false, true));
    const Four dealt = ids();
    game.restart();
    EXPECT_EQ(ids(), dealt);
}

TEST_F(NewDailyTaskManTest, DealsOnlyWhatCanBeDone) {
    EXPECT_TRUE(dealtTo(0).contains(Key));
    EXPECT_TRUE(dealtTo(2).contains(Upgrade));
    for (auto& market : MapmarketController::getInstance()->IslandMarket.mapMarkets)
        for (auto& item : market.items) item._currentLevel = item.kHighestLevel;
    for (const auto& slot : IslandMan::getInstance()->getTotalLevelList("1"))
        for (const auto& star : slot->getSubLevels()) TestIsland::storeWin(star->levelId);
    for (const int gone : {Likes, Upgrade, None}) EXPECT_FALSE(dealtTo(2).contains(gone)) << gone;
}

TEST_F(NewDailyTaskManTest, AsksForNoMoreLikesThanAnOpenLevelBrings) {
    TestDailies::deal({Wins, Coins, Likes, Combos});
    const int target = tasks().getTaskConfigBySlot(2)->count;
    for (const int asked : {target - 1, target}) {
        LevelHelper::GetLevelByPassType(ELevelPassType::Happy)->levelPassValue = asked;
        EXPECT_EQ(dealtTo(2).contains(Likes), asked == target) << asked;
    }
}

TEST(NewDailyTaskMan, OnTheLastIslandAndAtTheWorldsEndGoStillLeadsToWork) {
    for (const int slots : {124, 130}) {
        SCOPED_TRACE(slots);
        TestGame game(TestDailies::regular({}, slots));
        TestIsland island(game);
        EXPECT_EQ(dealtTo(0).contains(Key), slots < 130);
        for (const int slot : {0, 1, 2, 3}) EXPECT_FALSE(dealtTo(slot).contains(None)) << slot;
        TestDailies::deal({Wins, Likes, Upgrade, Videos});
        for (const auto& [slot, popup] :
             {std::pair(0, "LevelBeginController"), {1, "LevelBeginController"}, {2, "MarketUIView"}}) {
            TestDailies(game).openTasks();
            game.engine().tap(TestDailies::row(slot).ndGoto);
            island.waitFor(popup);
            island.closePopups();
        }
    }
}

TEST_F(NewDailyTaskManTest, AWeeksAbsenceBringsOneNewDeal) {
    TestDailies::finish(0);
    TestAdverts::skip(7 * 86400);
    game.restart();
    game.advance(1);
    EXPECT_EQ(progress(), Four{}) << "what was not claimed is lost";
    EXPECT_EQ(ids()[1], Dishes);
    EXPECT_NEAR(tasks().getLeftTime(), NewDailyTaskMan::REFRESH_SECOND, 30);
}

TEST_F(NewDailyTaskManTest, CountsBehindAnEmptySlotAndNeverBeyondTheTarget) {
    TestDailies::deal({None, Coins, Streak, Combos});
    tasks().incTaskProgress(NewDailyTaskType::COIN, 7);
    tasks().incTaskProgress(NewDailyTaskType::COMBO5, 0);
    EXPECT_EQ(progress(), (Four{0, 7, 0, 1}));
    tasks().incTaskProgress(NewDailyTaskType::COIN, INT_MAX);
    EXPECT_EQ(progress()[1], tasks().getTaskConfigBySlot(1)->count);

    TestDailies::finish(2);
    tasks().resetTaskProgress(NewDailyTaskType::CONTINUE_WIN);
    EXPECT_TRUE(tasks().canClaimTask(2)) << "a finished streak stays";
    dailies.openTasks();
    const NewTaskItemController& empty = TestDailies::row(0);
    for (const ObjectRef& part : {empty.ndGoto, empty.ndCollect, empty.ndRefresh, empty.spReward})
        EXPECT_FALSE(part->isActive()) << part->name();
}

TEST(NewDailyTaskMan, PlayCountsAndALossEndsTheStreak) {
    TestGame::Options start = TestDailies::regular();
    start.page = "";
    start.level = "5022";
    for (const bool isWon : {true, false}) {
        TestGame game(start);
        TestLevel level(game);
        TestDailies::deal({Orders, Dishes, Streak, Combos}, {0, 0, 1, 0});
        test_offers::finishOfferLessons();
        isWon ? level.win() : level.lose();
        EXPECT_GT(progress()[0], 0);
        EXPECT_EQ(progress()[1] > 0, isWon);
        EXPECT_EQ(progress()[2], isWon ? 2 : 0);
    }
}

TEST_F(NewTaskControllerTest, TasksAndChestPayOnceEach) {
    game.advance(1);
    EXPECT_EQ(marks(), std::pair(false, true));
    for (const int slot : {0, 1, 3}) TestDailies::finish(slot);
    const NewTaskController& popup = dailies.openTasks();
    const NewTaskStepController& bar = *popup.steps;
    for (const int slot : {0, 0, 1}) tap(TestDailies::row(slot).ndCollect);
    tap(bar.Icon);
    game.advance(2);
    EXPECT_EQ(gems(), 2) << "the chest needs three";
    EXPECT_FLOAT_EQ(bar.progress->fillAmount(), bar.ProgressS[1]);
    EXPECT_TRUE(bar.stepImages[1]->object()->isActive() && !bar.stepImages[2]->object()->isActive());

    tap(TestDailies::row(3).ndCollect);
    tap(bar.Icon);
    tap(bar.Icon);
    game.back();
    game.advance(4);
    tap(bar.Icon);
    game.advance(2);
    EXPECT_TRUE(TestGame::isOpen("NewTaskController")) << "the back key waits for the chest";
    EXPECT_EQ(gems(), 13);
    game.back();
    game.advance(1);
    EXPECT_EQ(marks(), std::pair(false, false));

    TestDailies::finish(2);
    const TestDailies::Claimed fourth = dailies.claimTasks();
    EXPECT_EQ(std::pair(fourth.tasks, fourth.chest), std::pair(1, false));
    EXPECT_EQ(GameDataManager::GetCoinNumber(CoinType::Diamond), 14);
}

TEST_F(NewTaskControllerTest, AClaimSurvivesAKillWithItsGemOrNotAtAll) {
    TestDailies::finish(0);
    dailies.openTasks();
    tap(TestDailies::row(0).ndCollect);
    PlayerPrefsEx::Save();  // as on the way into the background, while the gem flies
    game.kill();
    island.closePopups();
    EXPECT_EQ(dailies.claimTasks().tasks, 0);
    EXPECT_EQ(gems(), 1);
}

TEST_F(NewTaskControllerTest, ABoostFromTheChestReachesTheBag) {
    storage().setTaskReward(int(BoostType::INSTANT_COOK), 1, 0);
    const int before = storage().GetBoostDataCount(BoostType::INSTANT_COOK);
    for (const int slot : {0, 1, 2}) TestDailies::finish(slot);
    EXPECT_TRUE(dailies.claimTasks().chest);
    EXPECT_EQ(storage().GetBoostDataCount(BoostType::INSTANT_COOK), before + 1);
}

TEST_F(NewTaskControllerTest, ANewDealWhileTheChestOpensGivesTouchBack) {
    claim({0, 1, 2});
    tap(dailies.openTasks().steps->Icon);
    EXPECT_FALSE(TestGame::isIdle());
    age(43201);
    game.advance(1.1);
    EXPECT_TRUE(TestGame::isIdle());
    EXPECT_EQ(gems(), 3);
    EXPECT_TRUE(TestDailies::row(0).ndGoto->isActive());
    game.back();
    game.advance(1);
    EXPECT_FALSE(TestGame::isOpen("NewTaskController"));
}

TEST_F(NewTaskControllerTest, AnotherTaskCostsFiveGems) {
    TestMarket::have(0, 14);
    dailies.openTasks();
    const ObjectRef button = TestDailies::row(1).ndRefresh;
    tap(button);
    tap(button);
    game.advance(2);
    EXPECT_EQ(std::pair(gems(), ids()[1]), std::pair(9, int(Dishes)));
    tap(button);
    game.advance(2);
    tap(button);
    island.waitFor("StoreMainPopupView");
    EXPECT_EQ(std::pair(gems(), ids()[1]), std::pair(4, int(Coins)));
}

TEST_F(NewTaskControllerTest, AVideoExchangesATaskAndACancelledOneLeavesTheGemButtonWorking) {
    TestAdverts adverts(game);
    TestMarket::have(0, 5);
    dailies.openTasks();
    tap(TestDailies::row(1).ndAds);
    adverts.cancel();
    adverts.waitForVideo();
    EXPECT_EQ(ids()[1], Coins);

    tap(TestDailies::row(0).ndAds);
    adverts.watch();
    game.advance(1);
    EXPECT_NE(ids()[0], Wins);
    tap(TestDailies::row(1).ndRefresh);  // while videos rest
    EXPECT_EQ(std::pair(gems(), ids()[1]), std::pair(0, int(Dishes)));
}

TEST_F(NewTaskControllerTest, AVideoThatDoesNotStartLeavesTheGemButtonWorking) {
    offerVideos({RewardAdPlace::DAILY_TASK_REFRESH});
    dailies.openTasks();
    AdUtil::getInstance()->isGetfreeRewardReady = false;
    tap(TestDailies::row(1).ndAds);
    game.advance(1);
    EXPECT_EQ(ids()[1], Coins);
    EXPECT_TRUE(TestDailies::row(1).canRefresh);
}

TEST_F(NewTaskControllerTest, GoLeadsToWhereTheTaskIsDone) {
    TestDailies::deal({Wins, Likes, Upgrade, Videos});
    for (const auto& [slot, popup] :
         {std::pair(0, "LevelBeginController"), {1, "LevelBeginController"}, {2, "MarketUIView"}}) {
        dailies.openTasks();
        tap(TestDailies::row(slot).ndGoto);
        island.waitFor(popup);
        island.closePopups();
        game.advance(1);
        EXPECT_NEAR((*CurrencyUi::Instance)->object()->localPosition().y, -70, 1) << "no counters after " << popup;
    }
    TestAdverts adverts(game);
    dailies.openTasks();
    tap(TestDailies::row(3).ndGoto);
    game.advance(1);
    adverts.watch();
    EXPECT_EQ(progress()[3], 1);
}

TEST_F(NewTaskControllerTest, TheFirstVisitLeadsToTheFirstTaskThatIsLeft) {
    TestDailies::forgetLesson();
    TestDailies::finish(0);
    GuiderMan::getInstance()->CurrentGuid(int(GuiderStep::NEW_TASK_GUIDE));
    dailies.openTasks();
    game.advance(1);
    game.back();
    game.tap("frame/close");
    game.advance(1);
    ASSERT_TRUE(TestGame::isOpen("NewTaskController"));
    tap(TestDailies::row(1).ndGoto);
    island.waitFor("LevelBeginController");
    EXPECT_EQ(GuiderMan::getInstance()->CurrentGuid(), -1);
    EXPECT_EQ(PlayerPrefsEx::GetInt(NewTaskController::kGuideDoneKey), 1);
}

TEST_F(TaskProgressControllerTest, TellsOfAllTasksThatMovedOnWhileTheOtherIconsPlay) {
    tasks().incTaskProgress(NewDailyTaskType::PASS, 1);
    tasks().incTaskProgress(NewDailyTaskType::COIN, 40);
    tasks().incTaskProgress(NewDailyTaskType::COMBO5, 1);
    PiggyBankMan::getInstance()->addGems(40);
    island.returnFromWin("1092");
    game.until([] { return !tasks().hasProgressUpdated(0); }, 3);
    game.advance(1);
    const auto bubble = engine::findFirst<TaskProgressController>();
    std::vector<std::string> shown;
    for (const auto& row : bubble->rows) shown.push_back(row.root->isActive() ? row.lbProgress->text() : "");
    EXPECT_EQ(shown, (std::vector<std::string>{"1/3", "40/1500", "", "1/2"}));
    EXPECT_FALSE(TestGame::isIdle()) << "a popup would cover them";
    game.until([] { return TestGame::isIdle(); }, 1.5);
    game.advance(0.5);
    EXPECT_FALSE(bubble->rootNode->isActive());
}

TEST_F(TaskProgressControllerTest, TellsOfAnUpgradeAfterTheMarket) {
    TestDailies::deal({Wins, Coins, Upgrade, Combos});
    island.returnFromWin("1092");
    island.closePopups();
    TestMarket market(game);
    market.have(5000, 50);
    market.enter();
    market.buy("pan");
    game.back();
    game.advance(1);
    EXPECT_EQ(engine::findFirst<TaskProgressController>()->rows[2].lbProgress->text(), "1/1");
}

}
