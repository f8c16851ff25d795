#include "game/monetisation/ads/ad_control_man.h"

#include <gtest/gtest.h>

#include "game/config/config.h"
#include "game/config/tables/reward_rows.h"
#include "game/devtools/autoplay/autoplay_levels_man.h"
#include "game/monetisation/ads/ad_util.h"
#include "game/monetisation/billing/store_manager.h"
#include "game/services/server_config_manager.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/save/storage_man.h"
#include "game/ui/hud/common_ui.h"
#include "tests/support/island/test_island.h"
#include "tests/support/level/test_level.h"
#include "tests/support/services/test_adverts.h"
#include "tests/support/services/test_offers.h"

using namespace zr;

namespace {

AdControlMan& rules() { return *AdControlMan::getInstance(); }
int gems() { return GameDataManager::GetCoinNumberActual(CoinType::Diamond); }
int coins() { return GameDataManager::GetCoinNumberActual(CoinType::CoinType1); }
ServerSwitchConfig& switches() {
    return const_cast<ServerSwitchConfig&>(*ServerConfigManager::getInstance()->switchConfig());
}

/// A player for whom every place of adverts is open.
class AdControlManTest : public testing::Test {
protected:
    TestGame game{{.page = "Main", .prepare = TestIsland::wonUpTo(7)}};
    TestIsland island{game};
    TestAdverts adverts{game};

    void wait(engine::Seconds seconds) {
        TestAdverts::skip(seconds - 1);
        game.advance(1.05);
    }
    bool showsInterstitial() {
        rules().choseSceneShowAd();
        if (!adverts.isRunning()) return false;
        adverts.watch();
        return true;
    }
};

TEST_F(AdControlManTest, AWinBringsAnInterstitialOnlyWhenItsPlaceHasRested) {
    island.returnFromWin("5071");
    adverts.watch();
    island.closePopups();
    island.returnFromWin("5071");
    island.closePopups();
    game.advance(5);
    EXPECT_FALSE(adverts.isRunning());
    wait(3600);
    island.returnFromWin("5071");
    adverts.watch();
    EXPECT_EQ(storage().adSettingWatchCount, 2);
    EXPECT_EQ(AdUtil::getInstance()->adSave.backMainScnenInterstitialVideoCount, 2);
}

TEST_F(AdControlManTest, RefusesInterstitialsForEachOfItsReasons) {
    float& purchases = StoreManager::getInstance()->storeSavedData.purchaseCount;
    const struct {
        const char* reason;
        std::function<void(bool)> apply;
    } cases[] = {{"a payer", [&](bool on) { purchases = on; }},
                 {"the server's switch", [](bool on) { switches().screenAds = on; }},
                 {"the consent question", [](bool on) { *Config::_GDPRPoping = on; }},
                 {"the robots", [](bool on) { AutoplayLevelsMan::getInstance()->bStarted = on; }},
                 {"the day's limit", [](bool on) { storage().setAdSettingWatchCount(on ? 100 : 0); }}};
    for (const auto& c : cases) {
        c.apply(true);
        EXPECT_FALSE(rules().choseSceneShowAd()) << c.reason;
        c.apply(false);
    }
    EXPECT_TRUE(showsInterstitial());
    wait(200);
    AdUtil::getInstance()->RemoveAd();
    EXPECT_FALSE(showsInterstitial());
    EXPECT_TRUE(rules().shouldShowRewardIcon(RewardAdPlace::MYSTERY_CHEST)) << "videos stay";
}

TEST_F(AdControlManTest, KeepsAdvertsApart) {
    int closed = 0;
    ASSERT_TRUE(rules().gameSceneShowAd(true, [&] { ++closed; }));
    wait(3);
    EXPECT_FALSE(rules().taskBonusShowAd()) << "the first is still on the screen";
    EXPECT_EQ(closed, 0);
    adverts.watch();
    EXPECT_EQ(closed, 1);
    wait(7);
    EXPECT_FALSE(showsInterstitial()) << "ten seconds after an interstitial";

    game.tap("rewardVideoBtn");
    adverts.cancel();
    wait(115);
    EXPECT_FALSE(showsInterstitial()) << "two minutes after a video";
    wait(6);
    EXPECT_TRUE(showsInterstitial());
}

TEST_F(AdControlManTest, EverySeventhInterstitialRaisesTheTipButOnlyOnceADay) {
    const auto watch = [&](int count) {
        while (count-- > 0) {
            wait(3610);
            ASSERT_TRUE(showsInterstitial());
        }
        game.advance(6.1);
    };
    watch(1);
    EXPECT_EQ(storage().adWatchCount, 0) << "a new player's first one raises it";
    storage().setAdWatchCount(6);
    watch(1);
    EXPECT_EQ(storage().adWatchCount, 7);
    wait(86400);
    watch(1);
    EXPECT_EQ(storage().adWatchCount, 0);
}

TEST_F(AdControlManTest, AVideoPlaceRestsOverARestartAndIsUsedUpUntilMidnight) {
    constexpr auto kPlace = RewardAdPlace::ADS_POWER, kOfActivity = RewardAdPlace::CARNIVAL_TICKET;
    rules().onRewardedVideoFinishedJsb(kPlace);
    rules().onRewardedVideoFinishedJsb(kOfActivity);
    wait(400);
    game.restart([] { const_cast<RewardAdConfigTemplate*>(RewardAdConfigTemplateByte::Tem({"16"}))->activity = 1; });
    TestAdverts restarted(game);
    EXPECT_NEAR(rules().GetRewardVideoCd(kPlace), 195, 6);
    EXPECT_EQ(rules().shouldShowRewardIcon2(kPlace), std::pair(false, true));
    wait(200);
    EXPECT_TRUE(rules().shouldShowRewardIcon(kPlace));

    for (int video = 2; video <= 4; ++video) rules().onRewardedVideoFinishedJsb(kPlace);
    wait(700);
    EXPECT_EQ(rules().shouldShowRewardIcon2(kPlace), std::pair(false, false));
    wait(86400);
    EXPECT_TRUE(rules().shouldShowRewardIcon(kPlace));
    EXPECT_EQ(storage().adVideoWatchCount.get(engine::toText(int(kOfActivity))), 1) << "an activity counts on";
    EXPECT_FALSE(rules().shouldShowRewardIcon(7)) << "no such place";
}

TEST_F(AdControlManTest, AVideoSeenWithAClockAheadRestsNoLongerThanAnyOther) {
    constexpr auto kPlace = RewardAdPlace::ADS_POWER;
    TestAdverts::skip(9 * 86400);
    rules().onRewardedVideoFinishedJsb(kPlace);
    TestAdverts::skip(-9 * 86400);
    game.restart();
    EXPECT_NEAR(rules().GetRewardVideoCd(kPlace), 600, 6);
}

TEST_F(AdControlManTest, NewPlayersRegularsAndPayersHaveTheirOwnLimits) {
    constexpr auto kPlace = RewardAdPlace::ADS_POWER;
    AdConfig& place = rules()._rewadAds[kPlace];
    place.limitPerDay = 3;
    place.limitPerDayLow = 2;
    place.limitPerDayPaid = 1;
    const struct {
        int loginDays, purchases, videos;
    } cases[] = {{6, 0, 3}, {7, 0, 2}, {7, 1, 1}, {1, 1, 1}};
    for (const auto& c : cases) {
        storage().totalLoginDays = c.loginDays;
        StoreManager::getInstance()->storeSavedData.purchaseCount = float(c.purchases);
        storage().resetAdVideoWatchCount({});
        int videos = 0;
        for (; videos < 9 && rules().IsMainShowDiamond(kPlace); ++videos) rules().onRewardedVideoFinishedJsb(kPlace);
        EXPECT_EQ(videos, c.videos) << c.loginDays << " days, " << c.purchases << " purchases";
    }
}

TEST_F(AdControlManTest, TheIslandsVideoPaysGemsThenCoinsExactlyOnce) {
    const auto payFor = [&](CoinType type) {
        game.until([] { return (*CommonUI::Instance)->rewardVideoBtn->isActive(); }, 4);
        const int before = GameDataManager::GetCoinNumberActual(type);
        game.tap("rewardVideoBtn");
        adverts.watch();
        const int paid = GameDataManager::GetCoinNumberActual(type) - before;
        island.waitFor("PopupGetPower");
        game.advance(1);
        game.back();
        game.advance(5);
        EXPECT_EQ(GameDataManager::GetCoinNumberActual(type), before + paid) << "the popup only shows it";
        EXPECT_EQ(GameDataManager::GetCoinNumber(type), before + paid) << "and the counter follows";
        return paid;
    };
    const int coinsBefore = coins();
    EXPECT_GE(payFor(CoinType::Diamond), 1);
    EXPECT_EQ(coins(), coinsBefore);
    while (rules().IsMainShowDiamond(RewardAdPlace::MAIN_SCENE_REWARD))
        storage().addAdVideoWatchCount(RewardAdPlace::MAIN_SCENE_REWARD);
    const int gemsBefore = gems();
    EXPECT_GE(payFor(CoinType::CoinType1), 100);
    EXPECT_EQ(gems(), gemsBefore);
}

TEST(AdControlMan, ANewPlayerSeesNoInterstitialAndALostLevelBringsOneLater) {
    for (const int id : {5041, 5061}) {
        TestGame game({.level = engine::toText(id), .prepare = TestLevel::reach(id)});
        TestLevel level(game);
        TestAdverts adverts(game);
        test_offers::finishOfferLessons();
        level.lose();
        EXPECT_EQ(adverts.isRunning(), id == 5061);
    }
}

}
