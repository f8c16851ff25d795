#include <gtest/gtest.h>

#include "engine/net/request.h"
#include "game/retention/achievements/achievement_man.h"
#include "game/retention/dailybonus/daily_bonus.h"
#include "game/retention/dailybonus/daily_bonus_controller.h"
#include "game/services/time_setting_asset.h"
#include "game/state/economy/coin_man.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/game_world.h"
#include "game/state/progress/island_man.h"
#include "game/state/save/storage_man.h"
#include "game/ui/hud/common_ui.h"
#include "tests/support/island/test_gifts.h"
#include "tests/support/island/test_island.h"
#include "tests/support/services/test_adverts.h"
#include "tests/support/test_features.h"

namespace zr {
namespace {

constexpr int kMinute = 60, kHour = 3600, kDay = 24 * kHour;

int gems() { return GameDataManager::GetCoinNumberActual(CoinType::Diamond); }
int coins() { return GameDataManager::GetCoinNumberActual(CoinType::CoinType1); }
DailyBonusController& calendar() { return *engine::findFirst<DailyBonusController>(); }
ObjectRef tile(int day) { return calendar().dayItemsPos[day - 1]; }

/// It is eight in the morning in UTC+8.
struct OnMap : TestGame {
    TestIsland island{*this};
    TestGifts gifts{*this};
    /// No server tells the time, so the game believes the device.
    explicit OnMap(int day) : TestGame({.page = "Main", .prepare = TestIsland::wonUpTo(13), .online = false}) {
        gifts.setLoginDay(day);
    }

    void skip(int64_t seconds) {
        engine::clock().utcMilliseconds += seconds * 1000;
        advance(0.1);
    }
    int dayShown() {
        gifts.openCalendar();
        const int day = calendar().reward_index;
        return gifts.finishCalendar() ? day : 0;  // 0: nothing to claim
    }
};

TEST(DailyBonus, CountdownShowsHoursOnlyFromOneOn) {
    EXPECT_EQ(DailyBonus::countdownText(309), "05:09");
    EXPECT_EQ(DailyBonus::countdownText(3600), "01:00:00");
    EXPECT_EQ(DailyBonus::countdownText(86399), "23:59:59");
}

TEST(DailyBonusController, TheCycleFollowsTheDaysInARow) {
    OnMap game(6);
    const struct {
        const char* when;
        int later, day;
    } visits[] = {{"today", 0, 6},
                  {"again today", kHour, 0},
                  {"the next day", kDay, 7},
                  {"the eighth day", kDay, 1},
                  {"the ninth day", kDay, 2},
                  {"with the clock set back", -3 * kDay, 0},
                  {"after a week away", 10 * kDay, 1}};
    for (const auto& visit : visits) {
        game.skip(visit.later);
        EXPECT_EQ(game.dayShown(), visit.day) << visit.when;
    }
}

TEST(DailyBonusController, AVisitEveryDayGoesOverAMonthsEndAndBringsAllStarsForDays) {
    OnMap game(1);
    for (int day = 0; day < 43; ++day, game.skip(kDay)) ASSERT_EQ(game.dayShown(), day % 7 + 1) << day;
    game.gifts.claimAchievements();
    for (const auto type : {EAchievementType::PLAY_FOR_N_DAYS, EAchievementType::PLAY_FOR_N_TOTAL_DAYS})
        EXPECT_TRUE(AchievementMan::getInstance()->getAchievement(type)->isComplete());
}

TEST(DailyBonusController, AClaimJustBeforeMidnightRestsTenMinutesAlsoForTheTile) {
    OnMap game(1);
    game.skip(16 * kHour - kMinute - GameUtil::GetTimeStampL() % kDay);
    EXPECT_EQ(game.gifts.claimAll(), 1);
    game.skip(6 * kMinute);
    const int before = gems();
    game.gifts.openCalendar();
    game.engine().tap(tile(2));
    EXPECT_EQ(game.gifts.finishCalendar(), 0);
    EXPECT_EQ(gems(), before);
    game.skip(4 * kMinute);
    EXPECT_EQ(game.dayShown(), 2);
}

TEST(DailyBonusController, PaysOnceDespiteTwoTapsTheBackKeyAndAKill) {
    for (const bool byTile : {false, true}) {
        OnMap game(3);
        const int after = coins() + 400;
        game.gifts.openCalendar();
        const ObjectRef button = byTile ? tile(3)->findDeep("today") : calendar().ndClaim;
        game.engine().tap(button);
        engine::click(button);
        game.back();
        game.advance(3);
        EXPECT_EQ(GameDataManager::GetCoinNumber(CoinType::CoinType1), after);
        EXPECT_FALSE((*CurrencyUi::Instance)->isLeft);
        EXPECT_FALSE((*CommonUI::Instance)->spNewDailyBonus->activeSelf());
        game.kill();
        EXPECT_EQ(coins(), after);
        EXPECT_TRUE(DailyBonus::isClaimedToday());
    }
}

TEST(DailyBonusController, CoinsGoToTheLastIslandThatCanBeVisited) {
    TestGame game({.page = "Main", .prepare = TestIsland::wonUpTo(130)});
    TestIsland island(game);
    TestGifts gifts(game);
    island.openBox(131);
    island.closePopups();
    gifts.setLoginDay(1);
    const int before = GameDataManager::GetCoinNumberActual(CoinType::CoinType1, 2);
    EXPECT_EQ(gifts.claimDailyBonus(), 1);
    EXPECT_EQ(GameDataManager::GetCoinNumberActual(CoinType::CoinType1, 2), before + 100);
}

TEST(DailyBonusController, DoubledCoinsGoThereAlsoFromAnEarlierIslandWithTheCalendarClosed) {
    TestGame game({.page = "Main", .prepare = TestIsland::wonUpTo(124)});
    TestIsland island(game);
    TestGifts gifts(game);
    IslandMan::Move2OtherIsland(1, EnterMainSceneReason::islandChange);
    game.advance(5);
    island.closePopups();
    TestAdverts adverts(game);
    offerVideos({RewardAdPlace::DAILY_BONUS});
    gifts.setLoginDay(1);
    const int before = GameDataManager::GetCoinNumberActual(CoinType::CoinType1, 2);
    gifts.openCalendar();
    game.tap("frame/double");
    calendar().Hide(0);
    game.advance(1);
    adverts.watch();
    EXPECT_EQ(GameDataManager::GetCoinNumberActual(CoinType::CoinType1, 2), before + 200);
    game.advance(3);
    EXPECT_EQ(CoinMan::getInstance()->getShownIsland(), 1);
}

TEST(DailyBonusController, AFinishedVideoDoublesAlsoWhenTheCalendarHasClosed) {
    OnMap game(7);
    TestAdverts adverts(game);
    const int before = gems();
    offerVideos({RewardAdPlace::DAILY_BONUS});
    game.gifts.openCalendar();
    game.tap("frame/double");
    adverts.cancel();
    adverts.waitForVideo();
    EXPECT_EQ(gems(), before);

    game.tap("frame/double");
    calendar().Hide(0);
    game.advance(1);
    adverts.watch();
    game.advance(3);
    EXPECT_EQ(gems(), before + 40);
    EXPECT_TRUE(storage().getDailyBonusDouble().contains(7));
    EXPECT_EQ(game.dayShown(), 0);

    game.skip(kDay);
    EXPECT_EQ(game.dayShown(), 1);
    EXPECT_FALSE(storage().getDailyBonusDouble().contains(7));
}

TEST(DailyBonusController, AClockThatWasAheadPromisesTheNextGiftNoLaterThanTomorrow) {
    OnMap game(1);
    game.skip(40 * kDay);
    EXPECT_EQ(game.gifts.claimDailyBonus(), 1);
    game.skip(-40 * kDay);
    EXPECT_LE(DailyBonus::nextChange() - GameUtil::GetTimeStampL(), kDay);
}

TEST(DailyBonusController, OffersItsGiftAsSoonAsTheServerHasToldTheDay) {
    OnMap game(1);
    engine::web().script = [](const engine::WebQuery&) {
        const std::string time = engine::toText(GameUtil::GetTimeStampL());
        return engine::Web::Scripted{.answer = {.status = 200, .body = time}, .delay = 5};
    };
    TimeSettingAsset::InitLoader();
    game.gifts.openCalendar();
    EXPECT_FALSE(calendar().ndClaim->isActive());
    game.advance(5);
    EXPECT_TRUE(calendar().ndClaim->isActive());
}

TEST(DailyBonusController, LeftOpenItOffersTheNextDayWhenTheCountdownEnds) {
    OnMap game(1);
    game.gifts.openCalendar();
    game.tap("frame/claim");
    game.advance(2);
    EXPECT_TRUE(calendar().ndCountDown->isActive());
    const int64_t left = 16 * kHour - GameUtil::GetTimeStampL() % kDay;
    EXPECT_EQ(calendar().lbCountDown->text(), "Next gift in " + DailyBonus::countdownText(left));
    game.skip(left - 5);
    game.advance(2);
    EXPECT_FALSE(calendar().ndClaim->isActive());
    game.advance(5);
    EXPECT_TRUE(calendar().ndClaim->isActive());
    EXPECT_EQ(calendar().reward_index, 2);
}

}
}
