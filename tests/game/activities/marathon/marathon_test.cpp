#include "engine/draw/skeleton.h"
#include "game/activities/activity_man.h"
#include "game/activities/marathon/marathon_choice_controller.h"
#include "game/activities/marathon/marathon_entrance_controller.h"
#include "game/activities/marathon/marathon_progress_controller.h"
#include "game/activities/marathon/marathon_reward_box_controller.h"
#include "game/activities/notices/notice_controller.h"
#include "game/activities/shared/box_description_controller.h"
#include "game/foundation/input/input_manager.h"
#include "game/retention/piggybank/piggy_bank_info_controller.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/progress/island_man.h"
#include "game/state/progress/rounds_man.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/ui/popup/popup_window_factory.h"
#include "tests/support/events/test_collection.h"
#include "tests/support/events/test_events.h"
#include "tests/support/events/test_streaks.h"
#include "tests/support/island/test_island.h"
#include "tests/support/level/test_level.h"
#include "tests/support/services/test_offers.h"
#include "tests/support/test_player.h"

namespace zr {
namespace {

constexpr const char *kMain = "MarathonNoticeController", *kChoice = "MarathonChoiceController",
                     *kExit = "MarathonExitConfirmController", *kReceived = "StoreCongratulationGet";

struct Marathon : testing::Test {
    TestGame game{TestStreaks::options()};
    TestStreaks player{game, ActivityId::MARATHON};
    int chainMoves = 0;

    static MarathonActivity& run() { return TestStreaks::marathon(); }
    static int gems() { return GameDataManager::GetCoinNumberActual(CoinType::Diamond); }
    static int gemsIn(int box) { return run().getReward(box).rewards[0].count; }
    static ObjectRef inRow(const char* name) {
        return engine::findFirst<MarathonNoticeProgressController>()->object()->find(name);
    }

    void reach(int wins, const char* popup) {
        player.haveWins(wins - 1);
        player.winWithoutKitchen();
        player.waitFor(popup);
    }
    void countChainMoves() {
        subscribe({on<ISLAND_CHECK_NEXT>([this] { ++chainMoves; })});
    }
    void answer(ObjectRef NoticeController::*button) {
        game.until([] { return TestGame::isOpen("NoticeController"); }, 2);
        game.advance(0.3);
        game.engine().tap((*engine::findFirst<NoticeController>()).*button);
    }
    void runOutOfTime() { engine::clock().advance(double(run().getLeftTime() + 1)); }
};

TEST_F(Marathon, OnlyAWinOfTheMarkedLevelCountsAndOnlyOneThatLandsOnABoxStopsTheRun) {
    const auto marked = IslandMan::getInstance()->getLevelConfig(run().nextLevel);
    run().onLevelPassed(*IslandMan::getInstance()->getLevelConfig(5011), {});
    EXPECT_EQ(run().passed, 0);
    const struct {
        int wins, choice, step, stage;
    } cases[] = {{1, 0, 0, 1}, {3, -1, 1, 1}, {4, 0, 0, 2}, {6, -1, 2, 2}, {7, 0, 0, 3}, {9, 1, 3, 3}, {10, 0, 0, 3}};
    for (const auto& c : cases) {
        run().choice = 0;
        run().passed = c.wins - 1;
        run().refreshLevel();
        run().onLevelPassed(*marked, {});
        EXPECT_EQ(std::tuple(run().choice, run().getCurrentStep(), run().getCurrentStepDUNL()),
                  std::tuple(c.choice, c.step, c.stage))
            << c.wins;
        EXPECT_EQ(run().nextLevel == 0, c.choice != 0) << c.wins;
    }
}

TEST_F(Marathon, AWinInTheKitchenFliesToTheIcon) {
    player.enterLevel();
    TestLevel(game).win();
    game.advance(3);
    game.tap("frame/buttons/leave/continue");
    game.until([] { return bool(MarathonEntranceController::find()); }, 15);
    game.step();
    EXPECT_EQ(MarathonEntranceController::find()->lbProgress->text(), "0/9");
    TestIsland island(game);
    EXPECT_EQ(MarathonEntranceController::find()->lbProgress->text(), "1/9");
    EXPECT_EQ(run().playing, 0);
}

TEST_F(Marathon, GoingOnTradesTheBoxForASignAndMarksALevelAgain) {
    reach(3, kChoice);
    const int before = gems();
    game.back();
    game.tap("frame/option1/ndReward1");
    game.advance(0.5);
    game.tap("frame/option2/ndReward2");
    game.advance(0.5);
    EXPECT_EQ(
        engine::findFirst<MarathonChoiceController>()->object()->getAllInChildren<BoxDescriptionController>().size(),
        1u);
    game.tap("frame/end");
    answer(&NoticeController::ndYes);
    game.advance(2);
    EXPECT_FALSE(inRow("ndReward1")->isActive());
    EXPECT_TRUE(inRow("ndIndicator1")->isActive());
    EXPECT_EQ(gems(), before);
    game.tap("frame/play");
    player.startLevel();
    TestLevel level(game);
    EXPECT_EQ(run().playing, 1);
}

TEST_F(Marathon, EndingAtABoxPaysItOnceAlsoWhenTheGameIsKilledAtOnce) {
    reach(6, kChoice);
    const int paid = gems() + gemsIn(2);
    game.tap("frame/end");
    answer(&NoticeController::ndNo);
    player.waitFor(kReceived);
    dispatch<MARATHON_OPEN_BOX>();
    EXPECT_EQ(gems(), paid);
    game.kill();
    TestIsland island(game);
    EXPECT_EQ(gems(), paid);
    EXPECT_FALSE(run().isOpen());
}

TEST_F(Marathon, TheLastBoxCannotBeLeftAndComesAgainAfterAKill) {
    reach(9, kMain);
    const int paid = gems() + gemsIn(3);
    game.back();
    game.tap("frame/close");
    game.tap("frame/play");
    game.advance(0.4);
    EXPECT_TRUE(game.isOpen(kMain));
    game.kill();
    player.waitFor(kReceived);
    countChainMoves();
    game.tap("confirm");
    game.advance(4);
    EXPECT_GT(chainMoves, 0);
    EXPECT_EQ(gems(), paid);
}

TEST_F(Marathon, ATapOnTheIconRightAfterTheBoxDoesNotOpenItAgain) {
    reach(9, kReceived);
    const int paid = gems();
    game.tap("confirm");
    game.advance(0.5);
    MarathonEntranceController::find()->onClick();  // it goes only with its next look at the time
    game.advance(6);
    EXPECT_EQ(gems(), paid);
    game.expectIdle();
}

TEST_F(Marathon, TheIconBringsAChoiceThatTheArrivalMissed) {
    player.haveWins(3);
    run().choice = MarathonActivity::kChoosing;
    game.engine().tap(player.icon());
    player.waitFor(kChoice);
}

TEST_F(Marathon, ABoxIsPaidOnceWhenTheTimeEndsBeforeItIsTaken) {
    reach(3, kChoice);
    const int paid = gems() + gemsIn(1);
    runOutOfTime();
    game.advance(3);
    EXPECT_FALSE(game.isOpen(kChoice) || game.isOpen(kMain));
    TestIsland{game};
    game.restart();
    TestIsland{game};
    EXPECT_EQ(gems(), paid);
}

TEST_F(Marathon, ACalendarThatCutsItShortTakesAnOpenChoiceAwayAndPaysOnce) {
    reach(3, kChoice);
    const int paid = gems() + gemsIn(1);
    TestEvents::setCalendar({{ActivityId::MARATHON, 1, -TestEvents::kHour, 0}});
    TestEvents::fetch(game);
    ASSERT_FALSE(MarathonActivity::find());
    ASSERT_FALSE(game.isOpen(kChoice) || game.isOpen(kMain)) << "they would pay the box as well";
    game.restart();
    TestIsland{game};
    EXPECT_EQ(gems(), paid);
}

TEST_F(Marathon, ABoxWonJustBeforeTheEndIsPaidOnceOnTheWayBackToTheMap) {
    player.haveWins(8);
    player.enterLevel();
    TestLevel(game).win();
    game.advance(3);
    const int paid = gems() + gemsIn(3);
    runOutOfTime();
    game.tap("frame/buttons/leave/continue");
    game.until([] { return TestGame::page() == "Main"; }, 15);
    TestIsland{game};
    EXPECT_EQ(gems(), paid);
    game.restart();
    TestIsland{game};
    EXPECT_EQ(gems(), paid);
}

TEST_F(Marathon, TheHelpPageCanBeClosedAfterTheChoiceHasOpenedBelowIt) {
    reach(3, kMain);
    game.tap("frame/info");
    game.until([] { return TestGame::isOpen(kChoice); }, 3);
    ASSERT_TRUE(game.isOpen("PiggyBankInfoController"));
    game.engine().tap(engine::findFirst<PiggyBankInfoController>()->mask);
    game.advance(1);
    game.tap("frame/play");
    EXPECT_EQ(run().choice, MarathonActivity::kRunning);
}

TEST_F(Marathon, EachWayOfClosingTheMainPopupTellsItsOpenerOnce) {
    player.haveWins(0);
    const Callback ways[] = {[&] { game.tap("frame/close"); }, [&] { game.back(); }, [&] { runOutOfTime(); }};
    for (const Callback& way : ways) {
        int told = 0;
        run().popupNotice([&] { ++told; });
        engine::findFirst<MarathonNoticeController>()->createAndPopup(
            /*activity=*/{}, /*levelConfig=*/{}, /*fsm=*/{}, /*abort=*/false, [&](bool) { told += 10; }, /*Goon=*/{});
        game.advance(1);
        way();
        game.advance(1);
        EXPECT_EQ(told, 11);
        EXPECT_FALSE(game.isOpen(kMain));
    }
}

TEST_F(Marathon, PlayOnArrivalOpensTheBeginPopupAndNothingElse) {
    player.haveWins(0);
    PlayerPrefsEx::SetString("RateUsOptime", "0");  // the next step of the arrival would ask for a rating
    player.winWithoutKitchen();
    player.waitFor(kMain);
    game.tap("frame/play");
    player.waitFor("LevelBeginController");
    game.advance(3);
    EXPECT_EQ(PopupWindow::PopupWindowBase::GetOpenedWindCount(), 1);
    game.back();
    game.advance(3);
    EXPECT_EQ(PopupWindow::PopupWindowBase::GetOpenedWindCount(), 0);
    game.expectIdle();
}

TEST(EventsAtTheEndOfTheWorld, LeadToTheStarsThatAreLeft) {
    for (const bool isMarathon : {true, false}) {
        TestGame game({.prepare = [] {
            TestIsland::wonUpTo(130)();
            PlayerPrefsEx::SetInt("round14Unlock", 1);
            test_offers::finishOfferLessons();
        }});
        TestStreaks marathon(game, ActivityId::MARATHON);
        TestEvents::start(game, ActivityId::COMMON_COLLECTION, 7);
        if (isMarathon) {
            marathon.openMain();
        } else {
            TestCollection::openPopup(game);
            game.advance(1.5);
        }
        game.tap("frame/play");
        marathon.waitFor("LevelBeginController");
    }
}

TEST_F(Marathon, LeavingAsksFirstAndTheMapTellsOfTheLostRun) {
    player.haveWins(2);
    player.enterLevel();
    player.askToLeave();
    game.back();
    game.tap("frame/goOn");
    game.until(TestLevel::isPlaying, 3);
    game.advance(1);
    player.askToLeave();
    game.tap("frame/exit");
    game.until([] { return TestGame::page() == "Main"; }, 15);
    player.waitFor(kExit);
    EXPECT_EQ(player.text("frame/rule"), "Your run is over");
    EXPECT_EQ(run().passed, 0);
    game.tap("frame/goOn");
    player.waitFor("LevelBeginController");
}

TEST_F(Marathon, AFailedLevelAsksBeforeItLosesTheRun) {
    player.haveWins(4);
    player.enterLevel();
    player.askAfterFailing();
    EXPECT_EQ(run().passed, 4);
    game.tap("frame/exit");
    player.waitFor("PopupLevelLost");
    EXPECT_EQ(run().passed, 0);
    EXPECT_TRUE(run().back);
}

TEST_F(Marathon, ALossWithoutWinsIsNoLostRun) {
    player.haveWins(0);
    player.enterLevel();
    TestLevel(game).lose();
    EXPECT_FALSE(run().back);
}

TEST_F(Marathon, KillingTheGameInALevelLosesTheRun) {
    player.haveWins(2);
    player.enterLevel();
    game.kill();
    player.waitFor(kExit);
    EXPECT_EQ(run().passed, 0);
    EXPECT_EQ(run().GetForceQuitState(), MarathonForceQuitEnum::NormalQuit);
    countChainMoves();
    game.tap("frame/close");
    game.advance(1);
    EXPECT_GT(chainMoves, 0);
}

TEST_F(Marathon, AKillLosesTheRunAlsoWhenTheCalendarComesLate) {
    player.haveWins(2);
    player.enterLevel();
    game.kill([] { TestEvents::setDocument("<html>"); });
    TestIsland island(game);
    TestEvents::setCalendar({{ActivityId::MARATHON, 1, -TestEvents::kHour}});
    TestEvents::fetch(game);
    EXPECT_EQ(std::pair(run().passed, run().playing), std::pair(0, 0));
}

TEST_F(Marathon, ADamagedRunHoldsNobodyAtABoxThatIsNotThere) {
    constexpr int kHuge = std::numeric_limits<int>::max();
    const struct {
        int wins, choice;
    } cases[] = {{kHuge, kHuge}, {-kHuge, 1}, {4, 1}, {4, -1}, {3, kHuge}, {9, -1}, {9, 0}};
    for (const auto& c : cases) {
        SCOPED_TRACE(testing::Message() << c.wins << " wins, choice " << c.choice);
        run().choice = c.choice;
        player.haveWins(c.wins);
        game.kill();
        TestIsland island(game);
        const bool isTaken = run().claimed == 1;
        EXPECT_EQ(isTaken, c.wins == 3 || c.wins == 9);
        if (!isTaken) player.openMain();
        game.back();
        game.advance(1);
        EXPECT_FALSE(game.isOpen(kMain));
        run().claimed = 0;
    }
}

TEST_F(Marathon, ThePlainRowShowsHalfASegmentForTheFirstWinAndHidesBoxesPassedBy) {
    const ObjectRef made = GameUtil::InstantiateDump("Marathon/Prefabs/MarathonPlainRow", engine::create("popup"));
    const auto row = made->get<MarathonProgressController>();
    const ObjectRef first = made->find("ndReward1"), last = made->find("ndReward3");
    for (const auto& [wins, segments] : {std::pair(0, 0.f), {1, 0.5f}, {2, 1.f}, {5, 4.f}, {9, 8.f}}) {
        run().passed = wins;
        row->setProgress();
        EXPECT_FLOAT_EQ(row->progressTimer->fillAmount(), segments / 9);
        EXPECT_EQ(std::pair(first->activeSelf(), last->activeSelf()), std::pair(wins < 3, true)) << wins;
    }
}

TEST_F(Marathon, AnAnimatedBarPlaysThePieceOfTheLastWinInPlaceOfTheCursor) {
    player.haveWins(0);
    player.openMain();
    const auto row = engine::findFirst<MarathonNoticeProgressController>();
    row->ProgressSk = engine::create("bar", row->object())->add<engine::Skeleton>();
    row->ProgressSk->setData(inRow("ndReward1")->getInChildren<engine::Skeleton>()->data());
    const auto bar = row->ProgressSk->set(0, "aniIdle", false);
    const float start = row->NdCursor->localPosition().x;
    run().passed = 6;
    row->playIncreaseProgressAnim({}, nullptr);
    EXPECT_FLOAT_EQ(bar->animationStart, 5 / 3.f);
    EXPECT_FLOAT_EQ(bar->animationEnd, 2);
    game.advance(2.5);
    EXPECT_EQ(row->NdCursor->localPosition().x, start);
    row->ProgressAnim();
    EXPECT_EQ(std::pair(bar->timeScale, bar->length()), std::pair(0.f, 0.f));
}

TEST_F(Marathon, TheBoxPopupLastsAsLongAsItsAnimation) {
    const auto popup = PopupWindow::PopupWindowFactory::Create<MarathonRewardBoxAniController>();
    int told = 0;
    popup->createAndPopup(1, [&] { ++told; });
    popup->Show();
    game.advance(1);
    EXPECT_EQ(told, 0);
    game.advance(1.5);
    EXPECT_EQ(told, 1);
    EXPECT_FALSE(popup);
}

TEST_F(Marathon, TheBeginnersRunIsBookedUnderItsOwnReason) {
    const auto beginner = std::make_shared<BeginnerMarathonActivity>();
    beginner->onInit();
    EXPECT_EQ(beginner->itemChangeReason, "beginner_marathon_reward");
    beginner->onDestroy();
}

TEST_F(Marathon, AStrangerRunsPastTheSecondBoxToTheLast) {
    player.haveWins(5);
    TestPlayer stranger(game, 0.5);
    stranger.playUntil([&] { return stranger.diary.claims["marathon boxes"] > 0 || stranger.diary.wins > 5; });
    EXPECT_EQ(stranger.diary.claims["marathon choices"], 1);
    EXPECT_EQ(std::pair(run().passed, run().claimed), std::pair(9, 1));
}

TEST_F(Marathon, ANewRoundUnlocksItAndShowsItsPopupBeforeTheMapGoesOn) {
    player.haveWins(0);
    run().unlock = 0;
    dispatch<ROUND_REFRESHED>(0);
    int wentOn = 0;
    subscribe({on<SHOW_RECOMMENDED_RESULT>([&] { ++wentOn; })});
    InputManager::SetTouchEnable(false);  // as the opening of a round leaves it
    RoundsMan::getInstance()->runAfterUnlock();
    player.waitFor(kMain);
    EXPECT_EQ(wentOn, 0);
    game.tap("frame/close");
    game.advance(1);
    EXPECT_EQ(wentOn, 1);
}

}
}
