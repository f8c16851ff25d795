#include "game/monetisation/ads/ad_util.h"

#include <gtest/gtest.h>

#include "game/monetisation/ads/banner_util.h"
#include "game/monetisation/ads/reward_video_controller.h"
#include "game/monetisation/ads/watch_ads.h"
#include "game/monetisation/billing/store_manager.h"
#include "game/retention/energy/free_currency_popups.h"
#include "game/services/native/ts_native.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/game_world.h"
#include "game/ui/popup/popup_window_factory.h"
#include "game/ui/widgets/anchors.h"
#include "tests/support/island/test_gifts.h"
#include "tests/support/island/test_island.h"
#include "tests/support/services/test_adverts.h"

using namespace zr;
using PopupWindow::PopupWindowFactory;

namespace {

int gems() { return GameDataManager::GetCoinNumberActual(CoinType::Diamond); }

TEST(AdUtil, AnswersEachVideoOnceAndOnlyTheOneWhoStartedIt) {
    TestGame game("Main");
    std::string heard;
    const auto ask = [&](const std::string& who, ERewardVideoType kind) {
        return AdUtil::getInstance()->ShowRewardedVideo(
            kind, [&, who](auto&) { heard += who + " starts, "; },
            [&, who](bool earned, auto&) { heard += who + (earned ? " earns, " : " gives up, "); });
    };
    game.advance(2);
    EXPECT_FALSE(ask("early", ERewardVideoType::GetPower)) << "the host has none";
    game.until([] { return TestGame::isOpen("NetworkTip"); }, 2);
    game.back();
    TestAdverts adverts(game);
    EXPECT_TRUE(ask("a", ERewardVideoType::GetPower));
    ASSERT_TRUE(adverts.isRunning());
    EXPECT_FALSE(ask("intruder", ERewardVideoType::FreeCoin));
    adverts.watch();
    adverts.waitForVideo();
    EXPECT_TRUE(ask("b", ERewardVideoType::GetPower));
    adverts.cancel();
    EXPECT_EQ(heard, "a starts, a earns, b starts, b gives up, ") << "the first reward does not count for the second";

    adverts.waitForVideo();
    game.host().advertsReady = false;  // the loaded one has expired
    EXPECT_FALSE(ask("late", ERewardVideoType::GetPower));
    game.until([] { return TestGame::isOpen("NetworkTip"); }, 2);
    game.back();
    game.host().advertsReady = true;
    adverts.waitForVideo();
    engine::device().reachability = engine::Reachability::NotReachable;
    EXPECT_FALSE(ask("offline", ERewardVideoType::GetPower));
    game.until([] { return TestGame::isOpen("NetworkTip"); }, 2);
    EXPECT_FALSE(adverts.isRunning());
}

TEST(AdUtil, AVideoWhoseEndIsNeverToldStopsNoOtherOnceTheHostHasOne) {
    TestGame game("Main");
    TestAdverts adverts(game);
    const auto ask = [] { return AdUtil::getInstance()->ShowRewardedVideo(ERewardVideoType::GetPower, {}, {}); };
    EXPECT_TRUE(ask());
    ASSERT_TRUE(adverts.isRunning());
    EXPECT_FALSE(ask());
    game.host().script = [](const backstage::LocalHost::Call& call) {
        constexpr int kIsVideoReady = 52;
        return call.action() == kIsVideoReady ? std::optional<std::string>("1") : std::nullopt;
    };
    EXPECT_TRUE(ask());
}

TEST(AdUtil, MalformedMessagesAreLoggedAndLeaveARunningVideoAlone) {
    TestGame game("Main");
    TestAdverts adverts(game);
    std::string log, heard;
    const int listener = engine::listenToLog([&](const engine::LogLine& line) { log += line.text; });
    AdUtil::getInstance()->ShowRewardedVideo(
        ERewardVideoType::GetPower, {}, [&](bool earned, auto&) { heard += earned ? "earned" : "given up"; },
        [&](auto&) { heard += "clicked"; });
    ASSERT_TRUE(adverts.isRunning());
    for (const char* message : {"1#$#53", "one#$#local#$#53", "1#$#local#$#53x", "1#$#local#$#55#$#", "0#$#x#$#122"}) {
        engine::sendFromHost("_TSLibraryVesta_", "Native_Callback", message);
        game.advance(0.1);
        EXPECT_NE(log.find(message), log.npos) << message;
    }
    engine::stopListening(listener);
    adverts.cancel();
    EXPECT_EQ(heard, "given up");
}

TEST(AdUtil, WhatARewardPopupIsAboutToShowSurvivesTheEndOfTheProcess) {
    using enum PopupGetPower::AwardType;
    TestGame game("Main");
    for (const auto& [award, currency] :
         {std::pair{Diamond, CoinType::Diamond}, {Coin, CoinType::CoinType1}, {Power, CoinType::Power}}) {
        TestGifts::setEnergy(0);
        TestAdverts adverts(game);
        AdUtil::getInstance()->ShowRewardedVideo(ERewardVideoType::GetPower, {}, [kind = award](bool, auto&) {
            const auto popup = PopupWindowFactory::Create<PopupGetPower>();
            popup->Init(2, kind);
            popup->Show();
        });
        const int before = GameDataManager::GetCoinNumberActual(currency);
        adverts.watch();
        game.kill();
        EXPECT_EQ(GameDataManager::GetCoinNumberActual(currency), before + 2) << int(award);
    }
}

TEST(AdUtil, APlayerWhoHasPaidStartsWithoutAdverts) {
    TestGame game("Main");
    EXPECT_FALSE(TSNative::Instance()->IsAdsRemoved());
    StoreManager::getInstance()->storeSavedData.accumulatedPaymentUS = 0.99f;
    StoreManager::getInstance()->SaveData();
    game.restart();
    EXPECT_TRUE(TSNative::Instance()->IsAdsRemoved());
}

TEST(BannerUtil, MovesWhatStandsAtItsEdgeAsideAndBack) {
    TestGame game("Main");
    const ObjectRef button = GameUtil::InstantiateDump("Prefabs/Widgets/IconButton", engine::find("PopupUI"));
    button->add<UGUIAnchor>()->SetSide(UGUIAnchor::Side::BottomLeft);
    button->rect()->setAnchoredPosition({40, 20});
    const std::string& shown = dynamic_cast<backstage::ScriptedStage&>(game.host().stage()).banner;
    const auto banner = BannerUtil::getInstance();
    const auto expect = [&](float y, bool isShown, const char* when) {
        game.advance(0.3);
        EXPECT_EQ(button->rect()->anchoredPosition(), engine::Vec2(40, y)) << when;
        EXPECT_EQ(!shown.empty(), isShown) << when;
    };
    banner->ShowBanner(BannerAdsPosition::Bottom, true);
    EXPECT_EQ(shown, "") << "not before there is room";
    expect(150, true, "shown");
    banner->ShowLastBannar();
    expect(150, true, "shown twice");
    banner->HideBanner();
    expect(20, false, "hidden");
    banner->ShowLastBannar();
    banner->HideBanner();
    expect(20, false, "hidden while it makes room");
    banner->ShowLastBannar();
    expect(150, true, "shown again");
    PopupWindowFactory::Create<WatchAds>()->Show();
    expect(20, false, "a popup opens");
    AdUtil::getInstance()->RemoveAd();
    banner->ShowLastBannar();
    expect(20, false, "without adverts");
}

TEST(WatchAds, PaysForAWholeVideoOnly) {
    TestGame game("Main");
    TestAdverts adverts(game);
    const auto popup = PopupWindowFactory::Create<WatchAds>();
    int paid = 0;
    popup->onPlayAdsSuccess = [&] { ++paid; };
    popup->Show();
    game.advance(1);
    game.tap("frame/watchBig");
    adverts.cancel();
    EXPECT_EQ(paid, 0);
    adverts.waitForVideo();
    game.tap("frame/watchBig");
    adverts.watch();
    game.advance(1);
    EXPECT_EQ(paid, 1);
    EXPECT_FALSE(popup);
}

/// A player who comes back from a lost level, and is offered the chest.
class RewardVideoControllerTest : public testing::Test {
protected:
    TestGame game{{.page = "Main", .prepare = TestIsland::wonUpTo(7)}};
    TestIsland island{game};
    TestAdverts adverts{game};
    int moves = 0;

    void SetUp() override {
        GameWorld::getInstance()->enterMainSceneReason = EnterMainSceneReason::fail;
        TestIsland::page().runChain(TestIsland::island().GetActionList());
        island.waitFor("RewardVideoController");
        subscribe({on<ISLAND_CHECK_NEXT>([this] { ++moves; })});
    }
};

TEST_F(RewardVideoControllerTest, OpensForAWholeVideoAndHoldsTheChainUntilItsGoodsAreTaken) {
    const int before = gems();
    game.tap("frame/watch");
    adverts.cancel();
    adverts.waitForVideo();
    EXPECT_TRUE(TestGame::isOpen("RewardVideoController"));
    EXPECT_EQ(gems(), before);

    game.tap("frame/watch");
    adverts.watch();
    island.waitFor("StoreCongratulationGet");
    game.advance(1);
    EXPECT_EQ(moves, 0);
    game.tap("confirm");
    game.advance(4);
    EXPECT_GT(moves, 0);
    EXPECT_FALSE(TestGame::isOpen("PopupDiamond"));
    EXPECT_EQ(gems(), before + 10) << "the first chest";
    EXPECT_EQ(GameDataManager::GetCoinNumber(CoinType::Diamond), gems());
}

TEST_F(RewardVideoControllerTest, WhatWasWatchedSurvivesTheEndOfPopupAndProcess) {
    const int before = gems();
    game.tap("frame/watch");
    engine::destroy(engine::findFirst<RewardVideoController>()->object());
    adverts.watch();
    game.kill();
    EXPECT_EQ(gems(), before + 10);
    const auto next = PopupWindowFactory::Create<RewardVideoController>();
    next->Show();
    EXPECT_EQ(next->mysteryChestFirst, 0);
}

TEST_F(RewardVideoControllerTest, TheBackKeyAfterABrokenOffVideoLeadsOnToCoinsOrGems) {
    game.tap("frame/watch");
    adverts.cancel();
    adverts.waitForVideo();
    game.back();
    island.waitFor("PopupDiamond");
}

}
