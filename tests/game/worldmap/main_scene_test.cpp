#include <gtest/gtest.h>

#include "engine/ui/collider.h"
#include "engine/ui/graphic.h"
#include "engine/ui/scroll_view.h"
#include "game/foundation/input/input_manager.h"
#include "game/levelentry/begin/level_begin_controller.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/game_man.h"
#include "game/state/game_world.h"
#include "game/state/progress/island_man.h"
#include "game/state/progress/rounds_man.h"
#include "game/state/save/storage_man.h"
#include "game/ui/dialogs/three_star_tip.h"
#include "game/worldmap/page/sprite_scroll_rect.h"
#include "tests/support/island/test_island.h"
#include "tests/support/test_page.h"

using namespace zr;
using engine::Any;

namespace {

class MainPage : public testing::Test {
protected:
    static MainScene::Level level(int id) { return IslandMan::getInstance()->getLevelConfig(id); }
    float scroll() { return island.page().view->content->localPosition().x; }

    TestGame game{{.page = "Main", .prepare = TestIsland::wonUpTo(3)}};
    TestIsland island{game};
};

TEST_F(MainPage, RunsItsChainStepByStepAndTellsItsEndOnce) {
    std::string story;
    const auto step = [&](const char* name, bool goesOn) {
        return ArrivalStep{name, [&story, name, goesOn](const Any& argument) {
                               story += engine::concat(name, argument.isNone() ? 0 : argument.get<int>(), " ");
                               if (goesOn) dispatch<ISLAND_CHECK_NEXT>(7);
                           }};
    };
    const Subscriptions onEnd{on<MAINPOPFINISH>([&] { story += "end "; })};
    subscribe(onEnd);
    island.page().runChain({step("a", true), step("b", false), step("c", false), step("d", false)});
    EXPECT_EQ(story, "a0 b7 ");
    dispatch<ISLAND_CHECK_NEXT_PAUSE>();
    for (int i = 0; i < 2; ++i) dispatch<ISLAND_CHECK_NEXT>(5);
    EXPECT_EQ(story, "a0 b7 ");
    dispatch<ISLAND_CHECK_NEXT_RESUME>();
    EXPECT_EQ(story, "a0 b7 c0 ") << "two advances during a pause count as one, without their argument";
    EXPECT_FALSE(island.page().isChainFinished());
    dispatch<ISLAND_CHECK_NEXT>();
    EXPECT_TRUE(island.page().isChainFinished()) << "the last step may have nothing to say";
    for (int i = 0; i < 3; ++i) dispatch<ISLAND_CHECK_NEXT>();
    EXPECT_EQ(story, "a0 b7 c0 d0 end ");

    story.clear();
    island.page().runChain({step("a", false), step("b", false)});
    dispatch<ISLAND_CHECK_KILL>();
    dispatch<ISLAND_CHECK_NEXT>();
    EXPECT_EQ(story, "a0 end ");
    unsubscribe(onEnd);
}

TEST_F(MainPage, ScrollsByFingerAndByCodeAndStopsAtBothEnds) {
    const float half = island.page().view->content->rect()->size().x / 2 - 960;
    island.page().Move2Target({-1000, 0}, 0);
    EXPECT_FLOAT_EQ(scroll(), half);
    island.page().Move2Target({1000, 0}, 0);
    EXPECT_FLOAT_EQ(scroll(), -half);
    island.lookAt(4);
    EXPECT_NEAR(island.slot(4).object()->position().x, 0, 0.01);

    const float before = scroll();
    game.engine().drag(island.slot(4).object(), engine::Vec2(500, 600));
    game.advance(1);
    EXPECT_LT(scroll(), before - 300);
    EXPECT_FALSE(game.isOpen("LevelBeginController")) << "a drag that begins on a slot is no tap";
}

TEST_F(MainPage, ATapOpensTheNextStarOrTellsThatThereIsNone) {
    const ObjectRef grey = island.slot(5).object();
    const engine::Vec3 size = grey->localScale();
    island.tapSlot(5);
    game.advance(0.05);
    EXPECT_EQ(grey->localScale(), size);
    game.advance(1);
    EXPECT_FALSE(PopupWindow::PopupWindowBase::getTopWindow()) << "a grey slot";

    island.tapSlot(1);
    island.waitFor("LevelBeginController");
    EXPECT_EQ(engine::findFirst<LevelBeginController>()->levelConfig->levelId, "5012");
    island.closePopups();

    island.storeWin("5012");
    island.storeWin("5013");
    for (const char* label : {"OK", "More stars"}) {
        island.tapSlot(1);
        island.waitFor("ThreeStarLevelTipUIView");
        game.expectIdle();
        const auto tip = engine::findFirst<ThreeStarLevelTipUIView>();
        EXPECT_EQ(tip->btn->find("label")->get<engine::Text>()->text(), label);
        game.tap("frame/btn");
        game.advance(1);
        EXPECT_FALSE(PopupWindow::PopupWindowBase::getTopWindow());
        storage().reunlockLevelIds = {"5023"};  // from now on there is a level to replay
    }
}

TEST_F(MainPage, GivesTouchBackWhenNothingOpens) {
    for (const int id : {5061, 0}) {
        int closed = 0;
        InputManager::SetTouchEnable(false);
        EXPECT_FALSE(MainScene::OpenLevelStartView(level(id), false, [&] { ++closed; }));
        EXPECT_TRUE(InputManager::GetTouchEnable()) << id;
        EXPECT_EQ(closed, 1) << id;
    }
    for (const char* id : {"5041", "5051", "5061", "5071"}) island.storeWin(id);
    for (const char* roundToClaim : {"1", "2"}) {  // the box is due; it is gone
        storage().setToClaimRoundId(roundToClaim);
        InputManager::SetTouchEnable(false);
        dispatch<FIND_LATEST_FRAGMENT>();
        game.advance(2);
        EXPECT_TRUE(InputManager::GetTouchEnable()) << roundToClaim;
        EXPECT_FALSE(game.isOpen("LevelBeginController"));
    }
}

TEST_F(MainPage, OpensTheNewestLevelAfterAGuideButNotAfterAReplayBesideIt) {
    const auto world = GameWorld::getInstance();
    world->enterMainSceneReason = EnterMainSceneReason::success;
    world->newestLevel = level(5041);
    island.storeWin("5032");
    dispatch<LEVEL_POPUP>();
    game.advance(1);
    EXPECT_FALSE(game.isOpen("LevelBeginController"));

    world->LastEnterLevel(level(5011));
    (*MainScene::OnGuidFinished)();
    island.waitFor("LevelBeginController");
    EXPECT_TRUE(engine::findFirst<LevelBeginController>()->isAutoOpen);
    EXPECT_TRUE(MainScene::OnGuidFinished->empty());
}

TEST(IslandChange, ShowsGoodsThatTheLastPageTookWithIt) {
    TestGame game({.page = "Main", .prepare = TestIsland::wonUpTo(124)});
    TestIsland island(game);
    const int gems = GameDataManager::GetCoinNumberActual(CoinType::Diamond) + 5;
    GameDataManager::SetCoinNumberActual(gems, CoinType::Diamond);
    IslandMan::Move2OtherIsland(1, EnterMainSceneReason::islandChange);
    island.waitFor("StoreCongratulationGet");
    game.tap("confirm");
    game.until([&] { return GameDataManager::GetCoinNumber(CoinType::Diamond) == gems; }, 5);
}

TEST(SpriteScrollRect, StretchesBeyondItsLimitAndSpringsBack) {
    Page page;
    const ObjectRef area = engine::create("area");
    area->add<engine::BoxCollider2D>()->size = {20, 11};
    const auto scroller = area->add<SpriteScrollRect>();
    scroller->target = engine::create("target");
    scroller->SetTargetPosition(-13);
    float fraction = -1;
    scroller->onValueChanged().add([&](float value) { fraction = value; });

    page.press(engine::Vec2(400, 500));
    page.move(engine::Vec2(1500, 500));
    page.step();
    EXPECT_NEAR(scroller->target->localPosition().x, -12 + 168 * (1 - 1 / (10 * 0.1 / 168 + 1)), 0.01);
    EXPECT_EQ(fraction, 0);
    page.release();
    page.advance(2);
    EXPECT_NEAR(scroller->target->localPosition().x, -12, 0.01);
}

}
