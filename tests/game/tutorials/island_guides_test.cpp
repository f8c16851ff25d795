#include <gtest/gtest.h>

#include "game/activities/activity_id.h"
#include "game/levelentry/begin/level_begin_controller.h"
#include "game/retention/tasks/new_task_controller.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/game_world.h"
#include "game/state/progress/island_man.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/tutorials/guide/guider_man.h"
#include "game/tutorials/guide/user_guid_popup.h"
#include "game/worldmap/island/reward_npc.h"
#include "tests/support/events/test_collection.h"
#include "tests/support/island/test_dailies.h"
#include "tests/support/island/test_island.h"
#include "tests/support/island/test_market.h"
#include "tests/support/level/test_guide.h"
#include "tests/support/test_player.h"

using namespace zr;
using enum GuiderStep;
using enum BoostType;

namespace {

Ref<GuiderMan> guider() { return GuiderMan::getInstance(); }
int gems() { return GameDataManager::GetCoinNumberActual(CoinType::Diamond); }

/// On the main page, with the lesson of the slot that was just won still to come.
struct AfterSlot : TestGame {
    explicit AfterSlot(int slot, Callback more = {})
        : TestGame({.page = "Main", .prepare = [=] {
                        TestIsland::justWon(slot)();
                        GameDataManager::SetCoinNumber(500, CoinType::CoinType1);
                        GameDataManager::SetCoinNumberActual(500, CoinType::CoinType1);
                        if (more) more();
                    }}) {}
    void waitForHand() {
        until([] { return (isIdle() && TestGuide::hand()) || isOpen("StoreCongratulationGet"); }, 10);
        if (!TestGuide::hand()) tap("confirm");  // rewards whose flight was cut off
        until([] { return isIdle() && TestGuide::hand(); }, 10);
        advance(0.6);
    }
    void followHand() {
        waitForHand();
        TestGuide::follow(*this);
        advance(0.3);
    }
    /// Follows the arrow to the second island, up to the lesson about its coins.
    void crossOver() {
        followHand();
        until(
            [] {
                return MainScene::current() && MainScene::current()->islandItem &&
                       TestIsland::island().currentIndex == 2;
            },
            10);
        waitForHand();
    }
};

struct Lesson {
    int slot;
    GuiderStep step;
    int taps;
    BoostType gift = None;
};
std::ostream& operator<<(std::ostream& out, const Lesson& lesson) { return out << "AfterSlot" << lesson.slot; }

class MapLesson : public testing::TestWithParam<Lesson> {};
INSTANTIATE_TEST_SUITE_P(, MapLesson,
                         testing::Values(Lesson{1, CHOOSE_LEVEL, 1}, Lesson{2, OPEN_FRAGMENT_1, 1},
                                         Lesson{4, UPGRADE_FOOD, 4}, Lesson{7, OPEN_FRAGMENT_2, 1},
                                         Lesson{8, SUPER_COOK_BOOST, 4, SUPER_COOK}, Lesson{11, LEVEL_KEY_GET, 2},
                                         Lesson{13, INSTANCE_COOK_BOOST, 2, INSTANT_COOK},
                                         Lesson{17, DOUBLE_PROFIT_BOOST, 2, DOUBLE_PROFIT},
                                         Lesson{24, NEW_TASK_GUIDE, 2}, Lesson{32, PUDDING_BOOST, 1, PUDDING}),
                         testing::PrintToStringParamName());

TEST(DailyTaskLesson, IsOverWhicheverOfItsTwoMarksIsLeft) {
    for (const bool isStepLeft : {true, false}) {
        AfterSlot game(24, [=] {
            if (isStepLeft)
                guider()->saveStep(NEW_TASK_GUIDE);
            else
                PlayerPrefsEx::SetInt(NewTaskController::kGuideDoneKey, 1);
        });
        TestIsland arrived(game);
        TestDailies(game).openTasks();
        game.advance(1);
        EXPECT_FALSE(TestGuide::isDark()) << isStepLeft;
        game.back();
        game.advance(1);
        EXPECT_FALSE(TestGame::isOpen("NewTaskController")) << isStepLeft;
        game.expectIdle();
    }
}

TEST_P(MapLesson, OnlyTheHandLeadsOnAndAKilledGameTeachesAgainButGivesOnce) {
    const auto [slot, step, taps, gift] = GetParam();
    AfterSlot game(slot);
    game.engine().onStep = [] {
        const auto popup = PopupWindow::PopupWindowBase::getTopWindow();
        const bool opens = popup && popup->GetState() == PopupWindow::PopupWindowBase::WindowState::StartShow;
        EXPECT_FALSE(TestGuide::countSeen() > 1 || (opens && TestGuide::hand())) << "an old guide beside what follows";
    };
    const int owned = gift == None ? 0 : BoostsMan::getInstance()->getBoostCount(gift);
    for (int tap = 1; tap <= taps; ++tap) {
        game.waitForHand();
        ASSERT_TRUE(TestGuide::isDark()) << "tap " << tap;
        ASSERT_EQ(MainScene::current()->isChainFinished(), gift != PUDDING) << "late goods would never show";
        const engine::Vec2 spot = *TestGuide::hand();
        const auto popup = PopupWindow::PopupWindowBase::getTopWindow();
        game.engine().tap(spot + engine::Vec2(0, spot.y > 500 ? -400 : 400));
        game.back();
        game.engine().app().setFocus(false);
        game.advance(0.2);
        game.engine().app().setFocus(true);
        game.advance(2);
        ASSERT_EQ(TestGuide::hand(), spot) << "tap " << tap;
        ASSERT_EQ(PopupWindow::PopupWindowBase::getTopWindow(), popup) << "tap " << tap;
        ASSERT_FALSE(guider()->isFinished(step));
        if (tap < taps) game.followHand();
    }

    PlayerPrefsEx::Save();
    game.kill();
    TestPlayer player(game);
    player.playUntil([step = step] { return guider()->isFinished(step); });
    EXPECT_LE(player.diary.handsFollowed, taps);
    EXPECT_EQ(player.diary.wins + player.diary.losses, 0);
    EXPECT_EQ(guider()->CurrentGuid(), -1);
    if (gift != None) EXPECT_EQ(BoostsMan::getInstance()->getBoostCount(gift), owned + 3);
    game.advance(3);
    game.expectIdle();
    EXPECT_FALSE(TestGuide::isDark());
}

TEST(IslandGuides, ALateLessonScrollsToItsTargetAndLetsGoWhenNoLevelOpens) {
    AfterSlot game(40, [] { guider()->CurrentGuid(int(INSTANCE_COOK_BOOST)); });
    game.followHand();
    GameWorld::getInstance()->newestLevel = IslandMan::getInstance()->getLevelConfig(4011);
    game.until([] { return TestGame::isIdle() && guider()->CurrentGuid() == -1; }, 10);
    EXPECT_EQ(BoostsMan::getInstance()->getBoostCount(INSTANT_COOK), 3);
}

TEST(IslandGuides, ALessonThatAnotherVisitLeftHoldsNobody) {
    TestGame game({.page = "Main", .prepare = [] {
                       TestIsland::wonUpTo(9)();
                       guider()->CurrentGuid(int(NEW_ISLAND_COIN));
                   }});
    TestIsland island(game);
    island.tapSlot(10);
    island.waitFor("LevelBeginController");
    game.expectIdle();
    game.back();
    game.advance(1);
    EXPECT_FALSE(TestGame::isOpen("LevelBeginController"));
}

TEST(IslandGuides, TheAdviceOfABoostLeavesWithItsPopup) {
    TestGame game({.page = "Main", .prepare = TestIsland::justWon(9)});
    TestIsland(game).closePopups();
    const auto popup = MainScene::OpenLevelStartView(GameWorld::getInstance()->newestLevel, false);
    game.advance(1.5);
    popup->GuidBoost2(SUPER_COOK);
    game.advance(1);
    ASSERT_TRUE(TestGuide::find());
    game.back();
    game.advance(1);
    EXPECT_FALSE(popup);
    EXPECT_FALSE(TestGuide::find());
}

TEST(IslandGuides, TheSecondChanceIsGivenOnce) {
    AfterSlot game(5);
    TestIsland island(game);
    island.enterAgain();
    island.closePopups();
    EXPECT_EQ(BoostsMan::getInstance()->getBoostCount(SECOND_CHANCE), 1);
}

TEST(IslandGuides, TheSecondIslandOpensOnceThoughTheGameIsClosedOnTheWay) {
    AfterSlot game(120);
    TestIsland(game).openBox(121);
    game.waitForHand();
    game.restart();
    game.crossOver();
    game.restart();
    EXPECT_EQ(TestPlayer::round(), 13);

    const int before = gems();
    game.until([] { return TestGame::isIdle() && TestGuide::hand(); }, 10);
    TestGuide::follow(game);
    game.until([] { return TestGame::isOpen("MarketUnlockPop"); }, 10);
    EXPECT_FALSE(TestGuide::find());
    EXPECT_EQ(TestPlayer::round(), 14);
    EXPECT_EQ(gems(), before + 20);

    game.restart([] { guider()->CurrentGuid(int(NEW_ISLAND_COIN)); });
    game.followHand();
    EXPECT_EQ(TestPlayer::round(), 14) << "the next round only closes the world";
}

TEST(IslandGuides, TheSecondIslandOpensThoughAGiftGreetsThePlayerThere) {
    AfterSlot game(120, [] {
        TestEvents::skipBeginnerPhase();
        TestEvents::setCalendar({{ActivityId::COMMON_COLLECTION, 7, -1}});
    });
    TestIsland(game).openBox(121);
    game.crossOver();
    TestCollection::activity().getData().addCollectionItemCount(40);
    game.restart();
    TestPlayer player(game);
    player.playUntil([] { return TestPlayer::round() == 14; });
    EXPECT_EQ(player.diary.claims["collection gift 1"], 1);
    EXPECT_EQ(player.diary.wins, 0);
}

TEST(Journey, AStrangerFollowsTheHandThroughTheFirstBoxAndTheMarket) {
    TestGame game({.lessons = true});
    TestPlayer player(game);
    player.playUntil([] { return guider()->isFinished(UPGRADE_FOOD); });
    EXPECT_EQ(player.diary.wins, 4);
    EXPECT_EQ(TestPlayer::round(), 1);
    EXPECT_EQ(TestMarket(game).item("pan").CurrentLevel(), 1);
}

}
