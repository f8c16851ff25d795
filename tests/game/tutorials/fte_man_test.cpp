#include "game/tutorials/level/fte_man.h"

#include "game/config/config.h"
#include "game/config/tables/general.h"
#include "game/devtools/autoplay/autoplay_levels_man.h"
#include "game/kitchen/areas/cook_area_component.h"
#include "game/kitchen/board/map.h"
#include "game/level/customers/customer_man.h"
#include "game/level/hud/cooking_task_controller.h"
#include "game/levelentry/market.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/game_man.h"
#include "game/state/progress/island_man.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/state/save/storage_man.h"
#include "game/tutorials/guide/guider_man.h"
#include "game/ui/popup/popup_window_base.h"
#include "tests/game/kitchen/test_kitchen.h"
#include "tests/support/level/test_guide.h"
#include "tests/support/level/test_restaurant.h"
#include "tests/support/services/test_offers.h"

using namespace zr;
using Event = FTEEventType;
using enum TestDiner::Area;

namespace {

constexpr size_t kBunStep = 5;  // of the first lesson: patience, queue, the pan and burning are all held

TestGame::Options firstTimeIn(int level) {
    return {.level = engine::toText(level), .prepare = TestLevel::reach(level), .lessons = true};
}

FTEMan& runner() { return *FTEMan::getInstance(); }
int runningLesson() { return runner().inDoing() ? runner()._doingConfig->fteId : 0; }

void followUntilStep(TestGame& game, size_t step) {
    game.until([] { return runner().inDoing(); }, 15);
    for (int taps = 0; taps < 40 && runner()._curStepIndex < step; ++taps) {
        game.advance(0.6);
        if (runner()._curStepIndex < step) TestGuide::follow(game);
    }
    ASSERT_EQ(runner()._curStepIndex, step);
}

void expectLevelFree() {
    EXPECT_FALSE(Timer::getInstance()->getPaused());
    EXPECT_FALSE(TestLevel::customers().isPauseCustomerPatience());
    EXPECT_TRUE(TestLevel::fsm().map->specifiedAreas.empty());
    for (const MapSupplyArea* area : TestLevel::fsm().map->areas)
        for (const CookAreaComponent* cooker : area->cookers())
            EXPECT_FALSE(cooker->cookContent->paused || cooker->cookContent->limitScorched) << area->areaId;
}

struct Step {
    FTEEvent end;
    FTEStepChangeType change = FTEStepChangeType::None;
    int value = 0;
};

/// Adds a tutorial for every level. Before the kitchen opens.
void addTutorial(int id, const FTEEvent& trigger, const std::vector<Step>& steps) {
    const auto tutorial = FTEConfig::create();
    tutorial->fteId = id;
    *tutorial->initEvent = {-1, -1, -1, 0, -1, -1, -1, 0, {}};
    *tutorial->triggerEvent = trigger;
    for (const Step& written : steps) {
        const auto step = tutorial->stepList.emplace_back(FTEStepConfig::create());
        *step->finishInputEvent = written.end;
        step->changeType = int(written.change);
        step->changeValue = written.value;
    }
    runner()._fteConfigList.push_back(tutorial);
}

}

// The runner

TEST(FTEMan, RunsStepsThatEndAtOnceWaitOrAreTappedThenSavesAndChains) {
    TestKitchen k;
    k.bin("bun");
    k.tray("plate", "bun");
    addTutorial(900, FTEEvent(Event::StartLevel),
                {{FTEEvent(Event::Immediately)}, {FTEEvent(Event::GameTimeDelay, 3)}, {FTEEvent(Event::ClickArea)}});
    addTutorial(901, FTEEvent(Event::StartLevel), {{FTEEvent(Event::ClickAny)}});
    addTutorial(902, FTEEvent(Event::FTEFinished, 900), {{FTEEvent(Event::ClickAny)}});
    k.open();

    k.fsm().inputFTEEvent(Event::StartLevel);
    k.play("2.9");
    EXPECT_EQ(runningLesson(), 900) << "the first of two with the same trigger";
    EXPECT_EQ(runner()._curStepIndex, 1u);
    k.play("0.2");
    EXPECT_EQ(runner()._curStepIndex, 2u);
    EXPECT_FALSE(Timer::getInstance()->hasUpdateHandler(&runner()));
    k.play("bun");
    EXPECT_EQ(runningLesson(), 902);
    EXPECT_TRUE(storage().fteData.get("fte_900"));
    EXPECT_FALSE(runner().hasFinishedId(902));
}

TEST(FTEMan, LeadsThroughANewFoodByItselfAndCountsItOnlyWhenItWasServed) {
    TestKitchen k;
    k.cooker("pan", "> egg");
    k.cooker("pan2", "> egg");
    k.tray("plate", "egg");
    k.dishes("egg");
    addTutorial(900, FTEEvent(Event::StartLevel), {{{}, FTEStepChangeType::EnterNewFoodGuide, k.id("egg")}});
    storage().getMapUpgradeData("5", false);
    k.open();

    k.fsm().inputFTEEvent(Event::StartLevel);
    std::string steps;
    for (const auto& step : runner()._doingConfig->stepList | std::views::drop(1))
        steps += step->displayList.empty()
                     ? "wait "
                     : k.placeOf(step->displayList[0]->rectBindEvent->param1.get<int>()).name + " ";
    EXPECT_EQ(steps, "pan wait pan plate ");
    k.fsm().inputFTEEvent(Event::LevelFailed);
    EXPECT_FALSE(runner().inDoing() || runner().hasFinishedId(900));

    k.fsm().inputFTEEvent(Event::StartLevel);
    k.play("?egg pan2 2 pan2");
    EXPECT_TRUE(runner().getCanClickPause());
    k.play("plate");
    EXPECT_TRUE(runner().hasFinishedId(900)) << "any pan of the group will do";
}

// The lessons of the game

TEST(FTEMan, ANewPlayerWhoFollowsTheHandWinsTheFirstLevelAndIsNotTaughtAgain) {
    TestGame game({.lessons = true});
    TestLevel level(game);
    ASSERT_EQ(level.fsm().getLevelConfig()->levelId, "5011");
    TestGuide::followLesson(game);
    TestGuide::followLesson(game);
    EXPECT_EQ(level.customers().getCustomerSuccessCount(), 1);
    expectLevelFree();

    ASSERT_TRUE(GameMan::getInstance()->restartLevel());
    level.waitForOrders();
    EXPECT_FALSE(runner().inDoing());
    EXPECT_EQ(level.hud().ui_scores->text(), "0/90");
    level.win();
}

class LessonsOfMap : public testing::TestWithParam<int> {
protected:
    /// The levels of the map that begin with a lesson.
    static std::set<int> levels() {
        TestGame game({.page = "Main", .lessons = true});
        std::set<int> ids;
        for (const auto& lesson : runner()._fteConfigList)
            if (lesson->initEvent->levelId / 1000 == GetParam() && lesson->triggerEvent->is(Event::StartLevel))
                ids.insert(lesson->initEvent->levelId);
        return ids;
    }
};
INSTANTIATE_TEST_SUITE_P(FTEMan, LessonsOfMap, testing::Values(5, 1, 4, 2, 3));

TEST_P(LessonsOfMap, CanBeFollowedByAPlayerWhoTapsBesideGoesBackAndLooksAwayInEveryStep) {
    for (const int id : levels()) {
        SCOPED_TRACE(id);
        TestGame game(firstTimeIn(id));
        TestLevel level(game);
        TestGuide::followLesson(game, [&] {
            if (!runner().waitsForMoreThanATap()) return;
            game.engine().tap(engine::Vec2(960, 1070));
            game.back();
            game.engine().app().setFocus(false);
            game.advance(0.2);
            game.engine().app().setFocus(true);
            for (int i = 0; i < 150 && TestGuide::hand(); ++i) game.step(0.1);  // longer than any food lasts
        });
        level.cookUntil([] { return !runner().inDoing(); }, 0.6);
        EXPECT_TRUE(level.isPlaying());
        expectLevelFree();
    }
}

TEST_P(LessonsOfMap, CanBeFollowedWithEveryBoostAndUpgrade) {
    for (const int id : levels()) {
        SCOPED_TRACE(id);
        TestGame::Options options = firstTimeIn(id);
        options.prepare = [id] {
            TestLevel::reachWithBoosts(id)();
            auto* market = MapmarketController::getInstance()->IslandMarket.GetConfig(engine::toText(id / 1000));
            for (MapMarketItemData& item : market->items) item.CurrentLevel(2);
            using enum BoostType;
            for (const BoostType boost : {SUPER_COOK, INSTANT_COOK, AUTO_SERVE}) {
                test_offers::setBoosts(boost, 1);
                BoostsMan::getInstance()->setBoostInUse(boost, true);
            }
        };
        TestGame game(options);
        TestLevel level(game);
        ASSERT_TRUE(BoostsMan::getInstance()->isBoostInUse(BoostType::INSTANT_COOK));
        TestGuide::followLesson(game);
        level.cookUntil([] { return !runner().inDoing(); }, 0.6);
        EXPECT_TRUE(level.isPlaying());
        expectLevelFree();
    }
}

TEST(FTEMan, TheHandAloneLeadsThroughTheFirstFriedEgg) {
    constexpr int kFirstEgg = 1009;
    TestGame game(firstTimeIn(1141));
    TestLevel level(game);
    TestGuide::followLesson(game);
    ASSERT_EQ(runningLesson(), kFirstEgg);
    int hands = 0;
    TestGuide::followLesson(game, [&] { hands += !TestGuide::isDark(); });
    EXPECT_EQ(hands, 2);
    EXPECT_TRUE(runner().hasFinishedId(kFirstEgg));
    EXPECT_EQ(level.customers().getCustomerDropBurntFoodCount(), 0) << "the egg was ordered";
    expectLevelFree();
}

TEST(FTEMan, AStepHearsNeitherTapsBesideItsSpotNorTheBackKeyNorLostFocus) {
    TestGame game(firstTimeIn(5011));
    TestDiner diner(game);
    followUntilStep(game, kBunStep);
    for (const int area : {kPatties, kPan, kPlate}) {
        diner.tapArea(area);
        game.advance(0.25);
    }
    game.tap("GameUI/CookingTopbar2/corner/pauseRoot/pauseBtn");
    game.back();
    game.engine().app().setFocus(false);
    game.advance(1);
    game.engine().app().setFocus(true);
    game.advance(60);
    EXPECT_EQ(runner()._curStepIndex, kBunStep);
    EXPECT_TRUE(diner.isPlaying());
    TestGuide::followLesson(game);
    expectLevelFree();
}

TEST(FTEMan, ALessonThatIsCutOffFreesTheLevelAndComesAgain) {
    const std::pair<const char*, void (*)(TestGame&)> cuts[] = {
        {"a replay", [](TestGame&) { GameMan::getInstance()->restartLevel(); }},
        {"a lost level",
         [](TestGame& game) {
             TestLevel::fsm().onLevelEnd();
             EXPECT_FALSE(runner().inDoing() || TestGuide::find());
             expectLevelFree();
             game.until([] { return TestGame::isOpen("PopupLevelLost"); }, 15);
             game.advance(1);
             game.tap("frame/retry");
             game.advance(1.5);
             game.tap("frame/start");
         }},
        {"a killed process", [](TestGame& game) { game.kill(); }}};
    for (const auto& [what, cut] : cuts) {
        SCOPED_TRACE(what);
        TestGame game(firstTimeIn(5011));
        followUntilStep(game, kBunStep);
        cut(game);
        game.until([] { return runningLesson() == FTEId::kFirstLevel; }, 15);
        EXPECT_EQ(runner()._curStepIndex, 0u);
        TestGuide::followLesson(game);
        EXPECT_TRUE(runner().hasFinishedId(FTEId::kFirstLevel));
        expectLevelFree();
    }
}

TEST(FTEMan, TheIdleHintLeavesTheKitchenLitAndEndsWithAnyTap) {
    TestGame game(firstTimeIn(5012));
    TestDiner diner(game);
    for (const bool obeys : {true, false}) {
        game.until([] { return TestGuide::hand().has_value(); }, 60);
        EXPECT_FALSE(TestGuide::isDark());
        if (obeys)
            TestGuide::follow(game);
        else
            diner.tapArea(kBuns);
        EXPECT_FALSE(runner().inDoing() || TestGuide::find());
    }
    EXPECT_GT(diner.fsm().map->findAreaById(kPlate)->areaComponents[0]->currentOutput(), 0)
        << "the hand showed the buns";

    game.until([] { return TestGuide::hand().has_value(); }, 60);
    for (const auto& guest : TestLevel::customers().getWaitingCustomers()) guest->_curPatience = 0;
    game.advance(0.1);
    EXPECT_FALSE(TestGuide::hand()) << "whom it was about has left";
}

TEST(FTEMan, TheIdleHintHoldsNobodyBackFromAPause) {
    TestGame game(firstTimeIn(5012));
    TestDiner diner(game);
    game.until([] { return TestGuide::hand().has_value(); }, 60);
    const Callback ways[] = {[&] { game.tap("pauseBtn"); }, [&] { game.back(); },
                             [&] {
                                 game.engine().app().setFocus(false);
                                 game.advance(1);
                                 game.engine().app().setFocus(true);
                             }};
    for (const Callback& pause : ways) {
        pause();
        game.advance(2);
        EXPECT_TRUE(TestGame::isOpen("PopupPause") && !diner.isPlaying());
        game.back();
        game.advance(1);
        EXPECT_TRUE(TestGuide::hand() && diner.isPlaying());
    }
}

TEST(FTEMan, BurntFoodIsExplainedOnceAndThrownAwayByTheTapsThatThePlayerChose) {
    for (const bool threeTaps : {false, true}) {
        TestGame game(firstTimeIn(5041));
        TestDiner diner(game);
        PlayerPrefsEx::SetString("TribleClickMode", threeTaps ? "1" : "0");
        diner.play({kPatties});
        std::string said;
        TestGuide::followLesson(game, [&] {
            said = TestGuide::tip();
            const auto guest = diner.customers().getWaitingCustomers().front();
            const float patience = guest->getPatiencePercentage();
            game.advance(5);
            EXPECT_EQ(guest->getPatiencePercentage(), patience) << said;
        });
        EXPECT_NE(said.find(threeTaps ? "three times" : "twice"), std::string::npos) << said;
        EXPECT_EQ(diner.customers().getCustomerDropBurntFoodCount(), 1);
        expectLevelFree();
        diner.play({kPatties});
        diner.waitForPhase(kPan, 2);
        EXPECT_FALSE(runner().inDoing());
        for (int i = 0; i < 3; ++i) diner.tapArea(kPan);
        EXPECT_EQ(diner.customers().getCustomerDropBurntFoodCount(), 2);
        game.advance(1);
        EXPECT_FALSE(runner().inDoing()) << "who has thrown burnt food away knows how it is done";
    }
}

TEST(FTEMan, BurntFoodThatLosesTheLevelIsNotExplained) {
    TestGame game(firstTimeIn(5023));
    TestDiner diner(game);
    diner.play({kPatties});
    game.until([] { return TestGame::isOpen("PopupLevelLost"); }, 20);
}

TEST(FTEMan, AGreetingStaysUntilItCanBeRead) {
    for (const int level : {5011, 5051, 1011, 1141, 2011, 3011, 4011}) {
        TestGame game(firstTimeIn(level));
        game.until([] { return !TestGuide::tip().empty(); }, 15);
        const std::string greeting = TestGuide::tip();
        game.advance(2.8);
        EXPECT_EQ(TestGuide::tip(), greeting);
    }
}

TEST(FTEMan, TheColaIsPouredBeforeTheHandPointsAtItHoweverFastThePlayerTaps) {
    TestGame game(firstTimeIn(5051));
    game.until([] { return runner().inDoing(); }, 15);
    while (!TestGuide::hand() && runner().inDoing()) {
        game.advance(0.2);
        if (!TestGuide::hand()) TestGuide::follow(game);
    }
    TestGuide::follow(game);
    game.advance(0.5);
    EXPECT_FALSE(runner().inDoing());
    EXPECT_EQ(TestLevel::customers().getCustomerSuccessCount(), 1);
}

TEST(FTEMan, WhoTapsTooSlowlyToThrowBurntFoodAwayIsNotHeldForLong) {
    TestGame game(firstTimeIn(5041));
    TestDiner diner(game);
    diner.play({kPatties});
    game.until([] { return runner().inDoing(); }, 30);
    for (int i = 0; i < 14 && runner().inDoing(); ++i) {
        game.advance(1);
        if (runner().inDoing()) game.engine().tap(TestGuide::hand().value_or(engine::Vec2(40, 540)));
    }
    EXPECT_FALSE(runner().inDoing());
    expectLevelFree();
}

TEST(FTEMan, TheAdviceAfterADefeatComesBeforeThePopupsAndOnlyWithAnOpenMarket) {
    for (const bool hasMarket : {false, true}) {
        TestGame::Options options = firstTimeIn(5041);
        options.prepare = [=] {
            TestLevel::reach(5041)();
            if (hasMarket) MapmarketController::getInstance()->UnlockMap("5");
        };
        TestGame game(options);
        TestLevel level(game);
        test_offers::finishOfferLessons();
        level.fsm().onLevelEnd();
        game.advance(5);
        EXPECT_EQ(TestGuide::isDark(), hasMarket);
        EXPECT_EQ(!PopupWindow::PopupWindowBase::getTopWindow(), hasMarket);
        level.lose();
        EXPECT_EQ(GuiderMan::getInstance()->isFinished(GuiderStep::LEVEL_FAIL_AND_UPGRADE), hasMarket);
    }
}

TEST(FTEMan, TheTipAfterALostComboLevelOutlastsHastyTapsAndComesOnce) {
    TestGame game(firstTimeIn(5101));
    TestLevel level(game);
    test_offers::finishOfferLessons();
    TestGuide::followLesson(game);
    for (const bool isFirst : {true, false}) {
        level.fsm().onLevelEnd();
        game.until([] { return TestGame::isOpen("PopupLevelTaskLost"); }, 15);
        game.back();
        game.until([] { return TestGuide::isDark() || TestGame::isOpen("PopupLevelLost"); }, 15);
        ASSERT_EQ(TestGuide::isDark(), isFirst);
        if (!isFirst) break;
        TestGuide::follow(game);
        game.advance(1);
        ASSERT_TRUE(TestGuide::follow(game));
        game.until([] { return TestGame::isOpen("PopupLevelLost"); }, 2);
        game.advance(1);
        game.tap("frame/retry");
        game.advance(1.5);
        game.tap("frame/start");
        level.waitForPlay();
    }
}

TEST(FTEMan, ThePuddingsOfTheLessonComeOnceAlsoWhenItBeginsTwice) {
    TestGame game(firstTimeIn(1181));
    const auto puddings = [] { return BoostsMan::getInstance()->getBoostCount(BoostType::PUDDING); };
    for (const bool isKilled : {true, false}) {
        TestLevel(game).cookUntil([] { return runningLesson() == FTEId::kPudding; });
        game.advance(2);
        EXPECT_EQ(puddings(), 3);
        if (isKilled) game.kill();
    }
    TestGuide::followLesson(game);
    EXPECT_EQ(puddings(), 2);
    EXPECT_TRUE(runner().hasFinishedPudding());
    expectLevelFree();
}

TEST(FTEMan, GivesTheRobotsNoLessons) {
    TestGame game({.page = "Main", .prepare = [] { *Config::s_isOpenCheatSystem = true; }, .lessons = true});
    AutoplayLevelsMan::getInstance()->playLevel(*IslandMan::getInstance()->getLevelConfig(5011));
    TestLevel level(game);
    game.until([] { return runner().inDoing() || TestGame::isOpen("PopupBillWin"); }, 120);
    EXPECT_FALSE(runner().inDoing());
}
