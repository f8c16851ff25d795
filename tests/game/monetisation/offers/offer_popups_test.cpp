#include <gtest/gtest.h>

#include "game/config/config.h"
#include "game/monetisation/ads/no_ads_main_ui_controller.h"
#include "game/monetisation/billing/store_manager.h"
#include "game/monetisation/offers/new_offer_content_controller.h"
#include "game/monetisation/offers/new_offer_controller.h"
#include "game/monetisation/offers/special_offer_controller.h"
#include "game/monetisation/store/purchase_failed_pop.h"
#include "game/services/native/ts_native.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/economy/rewards_man.h"
#include "game/state/events/event_dispatcher.h"
#include "game/ui/hud/common_ui.h"
#include "game/ui/popup/popup_window_factory.h"
#include "tests/support/island/test_island.h"
#include "tests/support/services/test_offers.h"
#include "tests/support/services/test_store.h"

using namespace zr;
using PopupWindow::PopupWindowFactory;

namespace {

int gems() { return GameDataManager::GetCoinNumberActual(CoinType::Diamond); }
int gemsOf(const SpecialOfferConfig& offer) { return StoreManager::GetReward(offer.rewards, "101")->count; }
int purchases() { return int(StoreManager::getInstance()->storeSavedData.purchaseCount); }

/// A player with the beginner's pack and the removal of adverts in the HUD.
class OfferPopupTest : public testing::Test {
protected:
    TestGame game{{.page = "Main", .prepare = TestIsland::wonUpTo(7)}};
    TestIsland island{game};
    const int gemsBefore = gems();
    int moves = 0;  // of the arrival chain

    void SetUp() override {
        test_offers::restartOfferChains();
        game.advance(1);
        subscribe({on<ISLAND_CHECK_NEXT>([this] { ++moves; })});
    }
    backstage::ScriptedStage& shop() { return TestStore(game).cashier(); }

    template <class Popup>
    Ref<Popup> open(const char* icon) {
        game.tap(icon);
        game.advance(1);
        return engine::findFirst<Popup>();
    }
    void takeGoods() {
        island.waitFor("StoreCongratulationGet");
        game.advance(0.5);
        game.tap("confirm");
        game.advance(5);
        EXPECT_TRUE(TestGame::isIdle());
        EXPECT_FALSE(PopupWindow::PopupWindowBase::getTopWindow());
        EXPECT_EQ(GameDataManager::GetCoinNumber(CoinType::Diamond), gems());
    }
    void failOnce(const std::string& button) {
        game.host().purchaseResult = 400;
        game.tap(button);
        island.waitFor("PurchaseFailedPop");
        game.host().purchaseResult = 0;
        EXPECT_EQ(gems(), gemsBefore);
        EXPECT_FALSE(TSNative::Instance()->IsAdsRemoved());
    }
};
using NewOfferControllerTest = OfferPopupTest;
using NoAdsMainUIControllerTest = OfferPopupTest;

TEST_F(NewOfferControllerTest, SellsItsPackOnceAndTheIconsGo) {
    const auto popup = open<NewOfferController>("BeginnerPack");
    const int pack = gemsOf(popup->config);
    EXPECT_FALSE(*Config::enableInterstitial);
    shop().delay = 0.5;
    game.tap("frame/buy");
    game.advance(0.3);
    game.tap("frame/buy");
    game.advance(2);
    EXPECT_EQ(moves, 0);
    takeGoods();
    EXPECT_EQ(shop().asked.size(), 1u);
    EXPECT_EQ(gems(), gemsBefore + pack);
    EXPECT_EQ(moves, 1);
    EXPECT_TRUE(*Config::enableInterstitial);
    EXPECT_FALSE(engine::find("NoAdsIcon"));
    game.kill();
    game.advance(2);
    EXPECT_EQ(gems(), gemsBefore + pack);
    EXPECT_EQ(purchases(), 1);
    EXPECT_FALSE(engine::find("BeginnerPack"));
}

TEST_F(NewOfferControllerTest, ClosingAfterAFailedPurchaseMovesTheChainOn) {
    open<NewOfferController>("BeginnerPack");
    failOnce("frame/buy");
    game.back();
    game.advance(1);
    game.tap("frame/close");
    game.advance(1);
    EXPECT_EQ(moves, 1);
    EXPECT_EQ(purchases(), 0);
}

TEST_F(OfferPopupTest, TryAgainSellsAlsoAfterThePopupHasGone) {
    for (const auto& [icon, button] : {std::pair{"NoAdsIcon", "frame/offer/buy"}, {"BeginnerPack", "frame/buy"}}) {
        const int before = gems();
        game.tap(icon);
        game.advance(1);
        const auto popup = PopupWindow::PopupWindowBase::getTopWindow();
        game.host().purchaseResult = 400;
        game.tap(button);
        island.waitFor("PurchaseFailedPop");
        game.host().purchaseResult = 0;
        popup->Hide(0);
        game.until([&] { return !popup; }, 2);
        game.tap("frame/retry");
        takeGoods();
        EXPECT_GT(gems(), before) << icon;
    }
    EXPECT_EQ(purchases(), 2);
}

TEST_F(OfferPopupTest, GoodsThatComeWithAnArrivalAreShownOnce) {
    shop().delay = 11;  // longer than a purchase keeps its player
    for (const auto& [icon, button] : {std::pair{"NoAdsIcon", "frame/offer/buy"}, {"BeginnerPack", "frame/buy"}}) {
        const int before = gems();
        game.tap(icon);
        game.advance(1);
        game.tap(button);
        game.advance(10.1);
        game.back();
        game.advance(0.4);
        island.enterAgain();
        island.closePopups();
        EXPECT_GT(gems(), before) << icon;
        EXPECT_EQ(GameDataManager::GetCoinNumber(CoinType::Diamond), gems()) << icon;
    }
}

TEST_F(OfferPopupTest, ClosesWhenAnEarlierPaymentBringsWhatItSells) {
    for (const auto& [icon, sku] : {std::pair{"NoAdsIcon", "noads1"}, {"BeginnerPack", "pack1"}}) {
        SCOPED_TRACE(icon);
        game.tap(icon);
        game.advance(1);
        const auto popup = PopupWindow::PopupWindowBase::getTopWindow();
        if (const auto noAds = engine::as<NoAdsMainUIController>(popup))
            noAds->closeBtnAction = [] { dispatch<ISLAND_CHECK_NEXT>(); };
        moves = 0;
        TestStore::tell(engine::concat("12100##@##com.copperladle.", sku));
        game.advance(0.1);
        game.tap("frame");
        game.until([&] { return !popup; }, 1);
        EXPECT_EQ(moves, 1);
        takeGoods();
        EXPECT_FALSE(engine::find(icon));
    }
}

TEST_F(OfferPopupTest, ClosesAlsoWhenTheEarlierPaymentComesWhileItOpens) {
    game.tap("NoAdsIcon");
    game.advance(0.1);
    const auto popup = PopupWindow::PopupWindowBase::getTopWindow();
    TestStore::tell("12100##@##com.copperladle.noads1");
    game.until([&] { return !popup; }, 3);
    takeGoods();
}

TEST_F(NewOfferControllerTest, APackWhoseTimeRunsOutDuringThePaymentStillArrives) {
    const auto popup = open<NewOfferController>("BeginnerPack");
    const int pack = gemsOf(popup->config);
    shop().delay = 4;
    game.tap("frame/buy");
    engine::clock().advance(popup->config.duration);
    game.advance(2.5);
    EXPECT_FALSE(popup);
    EXPECT_FALSE(engine::find("BeginnerPack"));
    takeGoods();
    EXPECT_EQ(gems(), gemsBefore + pack);
    EXPECT_EQ(moves, 1);
}

TEST_F(NewOfferControllerTest, WrapsItsGoodsInEvenRowsAndExplainsABoost) {
    const auto popup = open<NewOfferController>("BeginnerPack");
    NewOfferContentController& content = *popup->ndContent;
    game.engine().tap(content.panel->child(0));
    island.waitFor("BoostStoreTipController");

    const struct {
        size_t goods, inFirstRow;
        int energy;
        const char* time;
    } cases[] = {{3, 3, 1800, "30m"}, {4, 2, 5400, "1h"}, {6, 3, 7200, "2h"}, {7, 4, 0, ""}};
    for (const auto& c : cases) {
        for (const auto& item : content.panel->children()) engine::destroy(item);
        game.step();
        content.init(50, c.energy, std::vector(c.goods, Reward(1, 2)));
        game.step();
        const float top = content.panel->child(0)->position().y;
        EXPECT_EQ(
            size_t(std::ranges::count(content.panel->children(), top, [](auto& item) { return item->position().y; })),
            c.inFirstRow)
            << c.goods;
        EXPECT_EQ(content.ndEnergy->isActive() ? content.lbEnergy->text() : "", c.time);
        EXPECT_NE(content.ndDiamond1->isActive(), content.ndDiamond2->isActive());
    }
}

TEST_F(NoAdsMainUIControllerTest, SellsTheProductAtTheSecondTryAndThenLetsTheArrivalGoOn) {
    int closed = 0;
    open<NoAdsMainUIController>("NoAdsIcon")->closeBtnAction = [&] { ++closed; };
    failOnce("frame/product/buy");
    game.tap("frame/retry");
    game.advance(2);
    EXPECT_EQ(closed, 0);
    takeGoods();
    EXPECT_EQ(closed, 1);
    EXPECT_TRUE(TSNative::Instance()->IsAdsRemoved());
    EXPECT_FALSE(engine::find("NoAdsIcon"));
    EXPECT_EQ(gems(), gemsBefore);
}

TEST_F(NoAdsMainUIControllerTest, NobodyIsAskedToPayAgainForWhatTheListNamesAsPaid) {
    open<NoAdsMainUIController>("NoAdsIcon");
    game.host().purchaseResult = 400;
    game.host().takesEveryPayment = true;
    game.tap("frame/product/buy");
    game.until([] { return bool(engine::findFirst<PurchaseFailedPop>()); }, 2);
    game.advance(2);
    EXPECT_FALSE(engine::findFirst<PurchaseFailedPop>());
    EXPECT_TRUE(TSNative::Instance()->IsAdsRemoved());
}

TEST_F(NoAdsMainUIControllerTest, SellsTheOfferOfANewDayAlsoWhenThePopupHasGone) {
    const auto popup = open<NoAdsMainUIController>("NoAdsIcon");
    const auto first = popup->currentRemoveAdOffer;
    for (int day = 0; day < 20 && popup->currentRemoveAdOffer == first; ++day) {
        engine::clock().advance(86400);
        game.advance(1.1);
    }
    const auto offer = popup->currentRemoveAdOffer;
    ASSERT_NE(offer, first);
    EXPECT_EQ(popup->diaAndPowerContent->children().size() + popup->boostsContent->children().size(),
              offer->rewards.size());
    shop().delay = 1.5;
    game.tap("frame/offer/buy");
    game.back();
    takeGoods();
    EXPECT_EQ(gems(), gemsBefore + gemsOf(*offer));
    EXPECT_EQ(purchases(), 1);
    EXPECT_TRUE(TSNative::Instance()->IsAdsRemoved());
}

TEST_F(NoAdsMainUIControllerTest, LargeItemsTellTimesAndSmallOnesCount) {
    const auto popup = open<NoAdsMainUIController>("NoAdsIcon");
    const struct {
        Ref<RewardDataView> item;
        const char *id, *text;
        bool isUnlimited;
    } cases[] = {{popup->rewarditemTempleteBig, "101", "3600", false},
                 {popup->rewarditemTempleteBig, "301", "1h", false},
                 {popup->rewarditemTempleteBig, "801", "1h", true},
                 {popup->rewarditemTemplete, "801", "X3600", true},
                 {popup->rewarditemTemplete, "1", "X3600", false}};
    for (const auto& c : cases) {
        c.item->InitData({RewardsMan::getInstance()->getRewardCfg(c.id), 3600});
        EXPECT_EQ(c.item->numbertext->text(), c.text) << c.id;
        EXPECT_EQ(c.item->infinite->activeSelf(), c.isUnlimited) << c.id;
    }
}

TEST_F(OfferPopupTest, ATableOfferDeliversWhatWasPaidAndItsIconLeavesThePayer) {
    const ObjectRef icon =
        GameUtil::InstantiateDump("Prefabs/CommonUI/SpecialOfferIcon", (*CommonUI::Instance)->nodeLeft);
    const auto entrance = icon->get<SpecialOfferEntranceController>();
    entrance->_specialOfferId = SpecialOfferId(6);
    entrance->refresh();
    game.advance(0.2);
    const int pack = gemsOf(*open<SpecialOfferController>("SpecialOfferIcon")->_config);
    game.tap("frame/buy");
    takeGoods();
    EXPECT_EQ(gems(), gemsBefore + pack);
    entrance->refresh();
    EXPECT_FALSE(entrance->rootNode->isActive());
}

}
