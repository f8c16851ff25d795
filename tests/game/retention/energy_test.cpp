#include <gtest/gtest.h>

#include "game/config/config.h"
#include "game/monetisation/store/package_item_view.h"
#include "game/retention/energy/free_currency_popups.h"
#include "game/retention/energy/popup_power.h"
#include "game/state/economy/energy_man.h"
#include "game/state/economy/rewards_man.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/save/storage_man.h"
#include "game/ui/hud/currency_ui.h"
#include "game/ui/popup/popup_window_factory.h"
#include "tests/support/events/test_collection.h"
#include "tests/support/island/test_gifts.h"
#include "tests/support/island/test_island.h"
#include "tests/support/level/test_level.h"
#include "tests/support/services/test_adverts.h"
#include "tests/support/services/test_offers.h"
#include "tests/support/services/test_store.h"
#include "tests/support/test_features.h"

namespace zr {
namespace {

using PopupWindow::PopupWindowBase;
using PopupWindow::PopupWindowFactory;
using test_offers::setGems;
using Balances = std::pair<int, int>;  // displayed, actual

Balances both(int count) { return {count, count}; }
Balances have(CoinType type) {
    return {GameDataManager::GetCoinNumber(type), GameDataManager::GetCoinNumberActual(type)};
}
PopupPower& popup() { return *engine::findFirst<PopupPower>(); }

struct OnMap : TestGame {
    TestIsland island{*this};
    TestGifts gifts{*this};
    TestAdverts adverts{*this};
    OnMap() : TestGame({.page = "Main", .prepare = TestIsland::wonUpTo(7)}) {}

    void askForEnergy(int energy, int gems, const std::vector<RewardAdPlaceType>& videos = {}) {
        gifts.setEnergy(energy);
        setGems(gems);
        offerVideos(videos);
        gifts.openEnergy();
    }
    void expectNoPopup() {
        advance(2);
        EXPECT_EQ(PopupWindowBase::GetOpenedWindCount(), 0);
        EXPECT_TRUE(PBase::IsSceneTouchEable());
    }
};

TEST(PopupPower, OffersWhatThePlayerCanUse) {
    OnMap game;
    for (const auto& [gems, hasVideo] : {std::pair{30, true}, {30, false}, {29, true}, {29, false}}) {
        SCOPED_TRACE(engine::concat(gems, " gems, video: ", hasVideo));
        game.askForEnergy(2, gems, {hasVideo ? RewardAdPlace::ADS_POWER : RewardAdPlace::DAILY_BONUS});
        game.advance(1);
        EXPECT_EQ(popup().PowerText->text(), "2");
        EXPECT_EQ(popup().countTime->text().substr(0, 7), "00:14:5");
        EXPECT_EQ(popup().GetPowerButton->isActive(), gems == 30);
        EXPECT_EQ(popup().NotEnoughButton->isActive(), gems < 30);
        EXPECT_EQ(popup().AdButton->isActive(), hasVideo);
        EXPECT_EQ(popup().NotEnoughButton->localPosition().x == popup().pos->localPosition().x, !hasVideo);
        EXPECT_FALSE(*Config::enableInterstitial);
        game.back();
        game.expectNoPopup();
        EXPECT_TRUE(*Config::enableInterstitial);
    }
}

TEST(PopupPower, GemsBoughtMeanwhileBringTheRefillBack) {
    OnMap game;
    game.askForEnergy(0, 3);
    game.engine().tap(popup().NotEnoughButton);
    game.island.waitFor("StoreMainPopupView");
    setGems(50);
    dispatch<GiveOutRewardFinish>();
    EXPECT_TRUE(popup().GetPowerButton->isActive());
    EXPECT_FALSE(popup().NotEnoughButton->isActive());
}

TEST(PopupPower, UnlimitedEnergyFromTheStoreEndsItsOffers) {
    OnMap game;
    game.askForEnergy(0, 3);
    game.engine().tap(popup().NotEnoughButton);
    game.island.waitFor("StoreMainPopupView");
    EnergyMan::getInstance()->setUnlimitedEnergy(3600);
    game.advance(1);
    EXPECT_TRUE(game.isOpen("PopupPower"));
    game.back();
    game.expectNoPopup();
}

TEST(PopupPower, GemsRefillToTheCurrentCapOnce) {
    for (const auto& [cap, energy] : {std::pair{5, 2}, {8, 6}}) {
        OnMap game;
        EnergyMan::getInstance()->SetPowerNumUpperLimit(cap == 8);
        game.askForEnergy(energy, 70, {RewardAdPlace::LEAVE_SHOP});
        game.engine().tap(popup().GetPowerButton);
        engine::click(popup().GetPowerButton);
        game.back();
        game.island.waitFor("PopupGetPower");
        EXPECT_EQ(engine::findFirst<PopupGetPower>()->Num, cap - energy);
        game.back();
        game.expectNoPopup();  // nor an offer of free gems
        EXPECT_EQ(have(CoinType::Power), both(cap));
        EXPECT_EQ(have(CoinType::Diamond), both(40));
        game.askForEnergy(1, 0);  // the counter answers again
    }
}

TEST(PopupPower, OnlyAFinishedVideoGivesOneEnergy) {
    OnMap game;
    game.askForEnergy(0, 0, {RewardAdPlace::ADS_POWER});
    game.engine().tap(popup().AdButton);
    game.adverts.cancel();
    game.adverts.waitForVideo();
    EXPECT_EQ(have(CoinType::Power), both(0));
    game.engine().tap(popup().AdButton);
    game.adverts.watch();
    game.island.waitFor("PopupGetPower");
    game.tap("frame/continue");
    game.expectNoPopup();
    EXPECT_EQ(have(CoinType::Power), both(1));
}

TEST(PopupPower, AVideoThatPaysDuringTheNextLevelDoesNotEndIt) {
    OnMap game;
    game.askForEnergy(2, 0, {RewardAdPlace::ADS_POWER});
    game.engine().tap(popup().AdButton);
    ASSERT_TRUE(game.adverts.isRunning());
    game.back();
    game.expectNoPopup();
    TestCollection::enterLevel(game, 7);
    game.until(TestLevel::isPlaying, 5);
    game.adverts.watch();
    game.island.waitFor("PopupGetPower");
    game.tap("frame/continue");
    game.expectNoPopup();
    EXPECT_TRUE(TestLevel::isPlaying());
}

TEST(PopupPower, LeftWithoutARefillItOffersFreeGems) {
    OnMap game;
    game.askForEnergy(1, 0, {RewardAdPlace::LEAVE_SHOP});
    game.engine().tap(popup().CloseBut);
    game.island.waitFor("PopupDiamond");
}

TEST(PopupPower, APackageBoughtInTheKitchenLeadsBackToTheLevel) {
    TestGame game({.level = "5121", .prepare = TestLevel::reach(5121)});
    test_offers::finishOfferLessons();
    TestLevel(game).lose();
    TestGifts::setEnergy(0);
    test_offers::restartOfferChains();
    game.tap("frame/retry");
    game.advance(2);
    game.tap("frame/start");
    TestStore store(game);
    store.waitFor("PopupPower");
    ASSERT_TRUE(popup().store->isActive());
    game.engine().tap(popup().store->get<PackageItemView>()->ndBtn2);
    store.collect();
    game.advance(2);
    EXPECT_EQ(PopupWindowBase::GetOpenedWindCount(), 1);
    game.tap("frame/start");
    game.until(TestLevel::isPlaying, 15);
}

TEST(PopupPower, InTheKitchenEachRefillLeadsBackToTheLevelOnce) {
    enum class By { Gems, GemsWhileItFills, Video, Waiting };
    for (const By way : {By::Gems, By::GemsWhileItFills, By::Video, By::Waiting}) {
        SCOPED_TRACE(int(way));
        int events = 0;
        TestGame game({.level = "5011", .prepare = [] {
                           TestGifts::setEnergy(0);
                           setGems(30);
                       }});
        game.until([&] { return game.isOpen("PopupPower"); }, 5);
        subscribe({on<SHOW_LEVEL_TARGET_POPUP>([&] { ++events; })});
        if (way == By::Gems || way == By::GemsWhileItFills) game.engine().tap(popup().GetPowerButton);
        if (way == By::Waiting || way == By::GemsWhileItFills) TestGifts(game).waitForEnergy(5);
        if (way == By::Video) {
            TestAdverts adverts(game);
            offerVideos({RewardAdPlace::ADS_POWER});
            dispatch<GiveOutRewardFinish>();
            game.step();
            game.engine().tap(popup().AdButton);
            adverts.watch();
            game.until([&] { return game.isOpen("PopupGetPower"); }, 2);
            game.tap("frame/continue");
        }
        game.until([&] { return events > 0; }, 3);
        dispatch<ENERGY_CHANGED>(std::string());  // a tick of the energy while the popup hides
        game.advance(3);
        EXPECT_EQ(events, 1);
        EXPECT_EQ(PopupWindowBase::GetOpenedWindCount(), 1);
        ASSERT_TRUE(game.isOpen("LevelBeginController"));
        game.tap("frame/start");
        game.until(TestLevel::isPlaying, 15);
        EXPECT_EQ(have(CoinType::Power), both(way == By::Video ? 0 : 4));
    }
}

TEST(PopupPower, InTheKitchenTheBackKeyLeadsToTheMap) {
    TestGame game({.level = "5041", .prepare = TestLevel::reach(5041)});
    TestLevel(game).lose();
    TestGifts::setEnergy(0);
    game.tap("frame/retry");
    game.advance(2);
    game.tap("frame/start");
    game.until([&] { return game.isOpen("PopupPower"); }, 5);
    game.back();
    game.until([&] { return game.page() == "Main"; }, 15);
    game.expectIdle();
}

TEST(PopupPower, TheBackKeyAlsoLeavesAKitchenWhoseFirstStartWasRefused) {
    for (const bool isRefilled : {false, true}) {
        TestGame game({.level = "5041", .prepare = [] {
                           TestLevel::reach(5041)();
                           TestGifts::setEnergy(0);
                           setGems(30);
                       }});
        game.until([&] { return game.isOpen("PopupPower"); }, 5);
        if (isRefilled) game.engine().tap(popup().GetPowerButton);
        game.advance(3);
        game.back();
        game.until([&] { return game.page() == "Main"; }, 15);
        EXPECT_EQ(have(CoinType::Power), both(isRefilled ? 5 : 0));
    }
}

TEST(PopupDiamond, AnswersOnceAndPaysOnlyAFinishedVideo) {
    OnMap game;
    const int freeCoins = RewardsMan::getInstance()->GetNewReward("50002").front().count;
    const struct {
        ShowDiamondOrGold goods;
        CoinType currency;
        int paid;
    } cases[] = {{ShowDiamondOrGold::Diamond, CoinType::Diamond, 2},
                 {ShowDiamondOrGold::Gold, CoinType::CoinType1, freeCoins},
                 {ShowDiamondOrGold::Diamond, CoinType::Diamond, 0}};
    for (const auto& c : cases) {
        offerVideos({RewardAdPlace::LEAVE_SHOP, RewardAdPlace::LEAVE_UPGRADE_REWARD});
        const int before = have(c.currency).second;
        std::vector<bool> answers;
        const auto offer = PopupWindowFactory::Create<PopupDiamond>();
        offer->showDiamondOrGold = c.goods;
        offer->CloseCallBack.add([&](bool watched) { answers.push_back(watched); });
        offer->Show();
        game.island.waitFor("PopupDiamond");
        game.tap("frame/watch");
        c.paid > 0 ? game.adverts.watch() : game.adverts.cancel();
        game.advance(1);
        EXPECT_TRUE(answers.empty());
        game.back();
        game.back();
        game.island.closePopups();
        EXPECT_EQ(answers, std::vector{c.paid > 0});
        EXPECT_EQ(have(c.currency), both(before + c.paid));
    }
    for (const int place : {RewardAdPlace::LEAVE_SHOP, RewardAdPlace::LEAVE_UPGRADE_REWARD})
        EXPECT_EQ(storage().adVideoWatchCount.get(engine::toText(place)), 1) << "it counts towards the day's limit";
}

TEST(PopupGetPower, AddsItsRewardOnceAndKeepsWhatWasNotShownYet) {
    using enum PopupGetPower::AwardType;
    OnMap game;
    const struct {
        PopupGetPower::AwardType type;
        CoinType currency;
        Balances before, after;
    } cases[] = {{Diamond, CoinType::Diamond, {100, 500}, {102, 502}},
                 {DailyTaskDiamond, CoinType::Diamond, {100, 500}, {102, 502}},
                 {MainSceneDiamond, CoinType::Diamond, {100, 502}, {102, 502}},
                 {Coin, CoinType::CoinType1, {100, 500}, {102, 502}},
                 {upgradeCoin, CoinType::CoinType1, {100, 500}, {102, 502}},
                 {MainSceneCoin, CoinType::CoinType1, {100, 502}, {102, 502}},
                 {Power, CoinType::Power, {0, 2}, {2, 4}},
                 {Power, CoinType::Power, {5, 5}, {5, 5}}};
    for (const auto& c : cases) {
        SCOPED_TRACE(int(c.type));
        GameDataManager::SetCoinNumber(c.before.first, c.currency);
        GameDataManager::SetCoinNumberActual(c.before.second, c.currency, false);
        EnergyMan::getInstance()->CheckPowerState();
        int closes = 0;
        const auto reward = PopupWindowFactory::Create<PopupGetPower>();
        reward->Init(2, c.type, [&](auto&&) { ++closes; });
        reward->Show();
        game.island.waitFor("PopupGetPower");
        game.back();
        game.back();
        game.expectNoPopup();
        EXPECT_EQ(closes, 1);
        EXPECT_EQ(have(c.currency), c.after);
    }
}

}
}
