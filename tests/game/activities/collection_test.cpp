#include "engine/draw/skeleton.h"
#include "game/activities/activity_man.h"
#include "game/activities/collection/common_collection_main_controller.h"
#include "game/activities/shared/activity_tags.h"
#include "game/activities/shared/box_description_controller.h"
#include "game/config/level_config.h"
#include "game/level/customers/customer_man.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/tutorials/guide/guider_man.h"
#include "tests/support/events/test_collection.h"
#include "tests/support/level/test_guide.h"
#include "tests/support/level/test_level.h"

using namespace zr;

namespace {

int gems() { return GameDataManager::GetCoinNumberActual(CoinType::Diamond); }

class CollectionTest : public testing::Test {
protected:
    static CommonCollectionActivity& activity() { return TestCollection::activity(); }
    static Ref<CommonCollectionMainController> popup() { return engine::findFirst<CommonCollectionMainController>(); }

    TestGame game{TestCollection::options()};
    TestIsland island{game};
};

TEST_F(CollectionTest, OnlyAWonLevelAddsItsCustomers) {
    TestCollection::enterLevel(game, 13);
    TestLevel level(game);
    level.cookUntil([] { return activity().itemCollectedOfThisLevel > 0; });
    EXPECT_EQ(activity().getData().itemCount, 0);
    EXPECT_EQ(ActivityMan::getInstance()->getMaxPriorityExitConfirm("5131", true).get(), &activity());
    level.win();
    const int served = level.customers().getCustomerSuccessCount();
    EXPECT_EQ(activity().getData().itemCount, served);
    EXPECT_EQ(engine::findFirst<ActivityTagFinishController>()->lblCommonCollected->text(), engine::toText(served));

    const LevelConfig& config = *level.fsm().getLevelConfig();
    const auto play = [&](int customers, int items) {
        activity().onLevelStart(level.fsm().shared_from_this());
        activity().customerBornOfThisLevel = customers;
        activity().itemCollectedOfThisLevel = items;
    };
    play(3, 5);
    activity().onLevelFailed(config, false, {});
    play(3, 10);
    activity().onLevelPassed(config, {});
    EXPECT_EQ(activity().getData().itemCount, served) << "a loss, and more than three items for a customer";
    play(3, 9);
    activity().onLevelPassed(config, {});
    game.restart();
    island.closePopups();
    EXPECT_EQ(activity().getData().itemCount, served + 9);
}

TEST_F(CollectionTest, ALostLevelAsksFirstAndAddsNothing) {
    GuiderMan::getInstance()->saveStep(GuiderStep::BOOST_ADD_CUSTOMER);
    activity().addCollectionItemCount(7);
    TestCollection::enterLevel(game, 13);
    TestLevel level(game);
    level.cookUntil([] { return activity().itemCollectedOfThisLevel > 0; });
    level.letRunOut();
    for (const char* next : {"CommonCollectionExitConfirmController", "PopupLevelLost"}) {
        game.back();
        game.until([&] { return TestGame::isOpen(next); }, 20);
        game.advance(2);
    }
    EXPECT_EQ(engine::findFirst<ActivityTagFinishController>()->lblCommonCollected->text(), "0");
    game.back();
    game.until([] { return TestGame::page() == "Main"; }, 20);
    island.closePopups();
    EXPECT_EQ(activity().getData().itemCount, 7);
}

TEST_F(CollectionTest, AnEndInTheMiddleOfALevelPaysWhatWasReachedOnce) {
    TestIsland::finishMapLessons(14);  // a lesson would end the arrival
    TestCollection::enterLevel(game, 13);
    activity().addCollectionItemCount(30);
    TestLevel level(game);
    level.cookUntil([] { return activity().itemCollectedOfThisLevel > 0; });
    engine::clock().advance(4 * TestEvents::kDay);
    level.win();
    game.advance(3);
    const int before = gems();
    game.tap("frame/buttons/leave/continue");
    game.until([] { return TestGame::page() == "Main"; }, 20);
    island.closePopups();
    EXPECT_EQ(gems(), before + 5);
    game.restart();
    island.closePopups();
    EXPECT_EQ(gems(), before + 5);
}

TEST_F(CollectionTest, TheBarGrowsFromTheTotalBeforeTheLevel) {
    const struct {
        int total, won;
        const char* bar;
        float from, to;
    } cases[] = {{15, 15, "anibar01", 0, 0.3335f},
                 {70, 15, "anibar02", 0.4165f, 0.6664f},
                 {70, 45, "anibar02", 0, 0.6664f},
                 {80, 0, "anibar03", 0, 0},
                 {150, 0, "anibar03", 1.167f, 1.167f}};
    TestCollection::openPopup(game);
    for (const auto& c : cases) {
        activity().getData().itemCount = c.total;
        activity().lastLevelCollectedItemsShow = c.won;
        popup()->updateRewardInfo();
        const auto track = popup()->aniProgress->current(0);
        EXPECT_EQ(track->name, c.bar) << c.total;
        EXPECT_NEAR(track->animationStart, c.from, 0.001) << c.total;
        EXPECT_NEAR(track->animationEnd, c.to, 0.001) << c.total;
    }
}

TEST_F(CollectionTest, ExplainsItselfAlsoAfterAnotherGuideOfThePage) {
    GuiderMan::getInstance()->hideAll();
    PlayerPrefsEx::SetInt(CommonCollectionActivity::kGuideKey, 0);
    TestCollection::openPopup(game);
    game.advance(2.5);
    EXPECT_TRUE(TestGuide::isDark());
    game.engine().tap(engine::Vec2(300, 500));
    EXPECT_FALSE(TestGuide::find());
    EXPECT_EQ(PlayerPrefsEx::GetInt(CommonCollectionActivity::kGuideKey), 1);
}

TEST_F(CollectionTest, EachShowingPaysOneGiftAndTheLastLetsTheChainGoOn) {
    activity().addCollectionItemCount(150);
    int expected = gems();
    for (const int gift : {5, 10}) {
        TestCollection::openPopup(game);
        game.back();  // ignored while it opens
        TestCollection::takeGift(game);
        game.advance(4);
        EXPECT_EQ(gems(), expected += gift);
        game.tap("frame/close");
        game.advance(1.5);
    }
    island.enterAgain();
    TestCollection::takeGift(game);
    game.until([] { return !popup(); }, 5);
    island.closePopups();
    EXPECT_EQ(gems(), expected + 20);
    EXPECT_TRUE(TestCollection::hasChainEnded(game));
    EXPECT_FALSE(activity().isOpen());
    TestEvents::end(game, ActivityId::COMMON_COLLECTION);
    EXPECT_EQ(PlayerPrefsEx::GetString("activityEndReward"), "");
}

TEST_F(CollectionTest, AGiftComesWithItsMarkAlsoWhenTheGameDies) {
    activity().addCollectionItemCount(30);
    const int before = gems();
    TestCollection::openPopup(game);
    TestCollection::takeGift(game);
    PlayerPrefsEx::Save();
    game.kill();
    island.closePopups();
    EXPECT_TRUE(activity().getData().isRewardAlreadyClaimed(0));
    EXPECT_EQ(gems(), before + 5);
}

TEST_F(CollectionTest, AnEndWhileAGiftIsShownPaysItOnlyOnce) {
    activity().addCollectionItemCount(30);
    const int before = gems();
    TestCollection::openPopup(game);
    island.waitFor("StoreCongratulationGet");
    TestEvents::end(game, ActivityId::COMMON_COLLECTION);
    TestCollection::takeGift(game);
    game.until([] { return !popup(); }, 5);
    game.expectIdle();
    game.restart();
    island.closePopups();
    EXPECT_EQ(gems(), before + 5);
}

TEST_F(CollectionTest, AGiftTellsItsGoodsAndPlayLeadsToALevel) {
    TestCollection::openPopup(game);
    game.advance(1.5);
    for (const bool isShown : {true, false}) {
        game.tap("frame/gift2");
        game.advance(0.6);
        EXPECT_EQ(bool(engine::findFirst<BoxDescriptionController>()), isShown);
    }
    game.tap("frame/play");
    island.waitFor("LevelBeginController");
}

}
