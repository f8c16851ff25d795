#include "game/level/hud/cooking_task_controller.h"

#include "game/activities/activity_man.h"
#include "game/activities/collection/collection2_activity.h"
#include "game/level/customers/customer.h"
#include "game/level/customers/customer_man.h"
#include "game/level/hud/cooking_combo_controller.h"
#include "game/level/hud/popup_level_target.h"
#include "game/level/hud/timeup_panel_controller.h"
#include "game/monetisation/billing/store_manager.h"
#include "game/shell/application_scene.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/game_man.h"
#include "game/tutorials/level/fte_man.h"
#include "game/ui/popup/popup_window_base.h"
#include "tests/support/level/test_level.h"
#include "tests/support/services/test_offers.h"

namespace zr {
namespace {

int openPopups() { return PopupWindow::PopupWindowBase::GetOpenedWindCount(); }
std::string counter() { return TestLevel::hud().ccb_time->getInChildren<engine::Text>()->text(); }
bool isNoticeShown() { return TestLevel::hud().ui_timeupNode->object()->isActive(); }

// The score

TEST(CookingTaskController, TheBarEndsAtExactlyTheScoreOfEveryKindOfTarget) {
    for (const char* id : {"5041", "5051", "5042", "5101", "5083"}) {  // coins, dishes, likes, combo coins, combos
        TestGame game({.level = id});
        TestLevel level(game);
        level.waitForOrders(3);  // a queue makes combos
        level.cookUntil([] { return false; });
        game.advance(2);
        const int score = level.score().getPassCount(), target = level.score().getPassTargetCount();
        EXPECT_GT(score, 0) << id;
        EXPECT_EQ(level.hud().ui_scores->text(), engine::concat(score, "/", target)) << id;
        EXPECT_FLOAT_EQ(level.hud().ui_progress->fillAmount(), std::min(1.f, float(score) / float(target))) << id;
    }
}

TEST(CookingTaskController, PointsThatArriveWhileTheBarMovesAreAddedAfterIt) {
    TestGame game({.level = "5012"});
    auto& hud = TestLevel(game).hud();
    for (int dish = 0; dish < 3; ++dish) hud.onPointChange(1);
    game.advance(0.3);
    EXPECT_EQ(hud.ui_scores->text(), "1/4");
    game.advance(0.3);
    EXPECT_EQ(hud.ui_scores->text(), "3/4");
}

TEST(CookingTaskController, AReplayStartsClean) {
    TestGame game({.level = "5011"});
    TestLevel level(game);
    level.cookUntil([&] { return level.hud().ui_timeupNode->object()->isActive(); });
    level.cookUntil([&, before = level.score().getPassCount()] { return level.score().getPassCount() > before; });
    GameMan::getInstance()->restartLevel();  // with coins in the air
    level.waitForPlay();
    game.advance(1.5);
    EXPECT_EQ(level.hud().ui_scores->text(), "0/90");
    EXPECT_EQ(level.hud().ui_progress->fillAmount(), 0);
    EXPECT_FALSE(level.hud().ndCombo->isInCombo);
    EXPECT_EQ(counter(), "5");
    game.until(isNoticeShown, 200);
}

TEST(CookingTaskController, CollectedDishesFlyToTheirCounterWhichNeverRunsAheadOfTheActivity) {
    struct OpenCollection : Collection2Activity {
        bool isOpen() override { return true; }
    };
    const auto activity = std::make_shared<OpenCollection>();
    activity->collectionTarget = CommonCollectionTarget::Dish;
    activity->collectionTargetBgIcon = "Collection-icon01";
    activity->_isProgressingInLevel = true;
    activity->itemCollectedOfThisLevel = 2;
    auto open = [&] { ActivityMan::getInstance()->activitiesMap.set(ActivityId::COMMON_COLLECTION, activity); };
    TestGame game({.level = "5011", .prepare = open});
    TestLevel level(game);
    for (const auto& [served, shown] : {std::pair{1, "1"}, {3, "2"}}) {
        level.cookUntil([&, count = served] { return level.customers().getCustomerSuccessCount() >= count; });
        game.advance(1);
        EXPECT_TRUE(level.hud().ndCommonCollection->isActive());
        EXPECT_EQ(level.hud().lblCommonCollected->text(), shown);
    }
}

// The limit

TEST(CookingTaskController, TellsOnceThatTimeIsUpAndAgainAfterAnExtension) {
    TestGame game({.level = "5052", .prepare = TestLevel::reach(5052)});
    TestLevel level(game);
    test_offers::finishOfferLessons();
    test_offers::setBoosts(BoostType::ADD_TIME, 1);
    game.advance(7.3);
    EXPECT_EQ(counter(), "62");
    for (int run = 0; run < 2; ++run) {
        game.until(isNoticeShown, 70);
        EXPECT_NEAR(level.customers().getRemainTime(), 3, 0.05);
        EXPECT_EQ(level.hud().ui_timeupNode->lbEndHint->text(), "Time's nearly up!");
        game.advance(2.7);
        EXPECT_FALSE(isNoticeShown());
        level.letRunOut();
        if (run == 1) break;
        game.tap("frame/accept");
        level.waitForPlay();
    }
}

TEST(CookingTaskController, TheTargetBoardHoldsTheClockAndEveryTap) {
    TestGame game({.level = "5043", .prepare = TestLevel::reach(5043)});
    const auto board = engine::findFirst<PopupLevelTarget>();
    ASSERT_TRUE(board);
    EXPECT_EQ(board->lbCount->text(), "11 customers");
    EXPECT_EQ(board->lbTargetScore->text(), engine::concat(TestLevel::score().getPassTargetCount(), " coins"));
    EXPECT_EQ(board->spFailTypeText->text(), "Burn nothing");
    game.tap("pauseBtn");
    game.back();
    game.advance(1.5);
    EXPECT_FALSE(TestLevel::isPlaying());
    game.until([&] { return !board; }, 1);
    EXPECT_TRUE(TestLevel::isPlaying());
    EXPECT_EQ(openPopups(), 0);
    EXPECT_TRUE(TestLevel::hud().ndLevelFailConditionBurn->isActive());
}

// Pausing

TEST(CookingTaskController, EveryWayIntoThePauseOpensOnePopupAndItsEndResumes) {
    TestGame game({.level = "5011"});
    TestLevel level(game);
    auto button = [&] { game.tap("pauseBtn"); };
    auto back = [&] { game.back(); };
    auto away = [&] {
        for (const bool focus : {false, true}) {
            game.engine().app().setFocus(focus);
            game.step();
        }
    };
    const std::vector<std::vector<Callback>> ways{{button}, {back, back}, {away, away}, {back, button, away}};
    for (const auto& way : ways) {
        for (const Callback& action : way) action();
        game.advance(2);
        EXPECT_EQ(openPopups(), 1);
        EXPECT_FALSE(level.isPlaying());
        away();
        EXPECT_FALSE(level.isPlaying()) << "the popup is still open";
        game.back();
        game.advance(1);
        EXPECT_EQ(openPopups(), 0);
        EXPECT_TRUE(level.isPlaying());
    }
}

TEST(CookingTaskController, PlayWaitsBehindAPopupThatCameByItself) {
    TestGame game({.level = "5013"});
    TestLevel level(game);
    game.advance(1);
    StoreManager::getInstance()->ShowPurchaseFailed({});  // the answer to a purchase came late
    game.advance(1);
    const float left = level.customers().getRemainTime();
    game.advance(5);
    EXPECT_EQ(level.customers().getRemainTime(), left);
    game.back();
    game.advance(1);
    EXPECT_TRUE(TestLevel::isPlaying());
}

TEST(CookingTaskController, TimeStandsStillWhileThePlayerIsAwayFromATutorialStep) {
    TestGame game({.level = "5013"});
    TestLevel level(game);
    level.waitForOrders();
    FTEMan::getInstance()->_doingConfig = std::make_shared<FTEConfig>();
    const auto customer = level.customers().getWaitingCustomers().at(0);
    const float patience = customer->_curPatience, time = level.customers().getRemainTime();
    game.engine().app().setFocus(false);
    game.step(60);
    game.engine().app().setFocus(true);
    game.advance(0.1);
    EXPECT_NEAR(customer->_curPatience, patience, 0.2);
    EXPECT_NEAR(level.customers().getRemainTime(), time, 0.2);
    EXPECT_TRUE(level.isPlaying());
    EXPECT_EQ(openPopups(), 0);
}

TEST(CookingTaskController, PlayWaitsForAPlayerWhoLeftBeforeItBegan) {
    for (const bool isAtTheBoard : {false, true}) {
        SCOPED_TRACE(isAtTheBoard ? "at the target board" : "before the page stood");
        TestGame game({.level = "5043", .prepare = TestLevel::reach(5043), .launched = isAtTheBoard});
        if (!isAtTheBoard) game.until([] { return engine::findFirst<ApplicationScene>() != nullptr; }, 5);
        ASSERT_EQ(bool(GameMan::getInstance()->fsm), isAtTheBoard);
        game.engine().app().setFocus(false);
        game.waitForPage();
        game.advance(10);
        EXPECT_FALSE(engine::findFirst<PopupLevelTarget>());
        EXPECT_FALSE(TestLevel::isPlaying());
        game.engine().app().setFocus(true);
        game.step();
        EXPECT_TRUE(TestLevel::isPlaying());
    }
}

TEST(CookingTaskController, ComingBackToAnOfferLeavesItsClockStopped) {
    TestGame game({.level = "5052", .prepare = TestLevel::reach(5052)});
    TestLevel level(game);
    level.letRunOut();
    for (const bool focus : {false, true}) {
        game.engine().app().setFocus(focus);
        game.advance(1);
    }
    EXPECT_TRUE(Timer::getInstance()->getPaused());
    EXPECT_EQ(openPopups(), 1);
}

// The combo meter

TEST(CookingComboController, RunsOutWithTheCombo) {
    const struct {
        int stage;
        bool isDelayed;
        double seconds;
    } cases[] = {{2, false, 5}, {5, false, 3.2}, {2, true, 10}};
    TestGame game({.level = "5011"});
    const auto meter = TestLevel(game).hud().ndCombo;
    for (const auto& c : cases) {
        BoostsMan::getInstance()->setBoostInUse(BoostType::COMBO_DELAY, c.isDelayed);
        dispatch<COMBO_CHANGED>(CInputEvent{.stage = c.stage});
        game.advance(c.seconds / 2);
        EXPECT_NEAR(meter->progressTimeout->fillAmount(), c.stage == 5 ? 1 : 0.5, 0.02);
        EXPECT_TRUE(engine::find("spCombo2"));
        EXPECT_EQ(bool(engine::find("spCombo3")), c.stage >= 3);
        game.advance(c.seconds / 2 + 0.1);
        EXPECT_FALSE(engine::find("spCombo1"));
    }
}

TEST(CookingComboController, ATutorialSlowsItAndHoldsItsLastHalfSecond) {
    TestGame game({.level = "5011"});
    const auto meter = TestLevel(game).hud().ndCombo;
    dispatch<COMBO_CHANGED>(CInputEvent{.stage = 1});
    dispatch<COMBO_PAUSED>();
    game.advance(5);
    EXPECT_NEAR(meter->progressTimeout->fillAmount(), 0.6, 0.01);
    game.advance(10);
    EXPECT_NEAR(meter->progressTimeout->fillAmount(), 0.1, 0.01);
    dispatch<COMBO_RESUMED>();
    game.advance(0.6);
    EXPECT_FALSE(meter->isInCombo);
}

}
}
