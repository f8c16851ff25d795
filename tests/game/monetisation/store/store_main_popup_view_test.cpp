#include "game/config/config.h"
#include "game/monetisation/store/gem_iten_view.h"
#include "game/monetisation/store/package_item_view.h"
#include "game/state/economy/energy_man.h"
#include "game/state/economy/game_data_manager.h"
#include "game/ui/hud/common_ui.h"
#include "tests/support/island/test_island.h"
#include "tests/support/services/test_adverts.h"
#include "tests/support/services/test_offers.h"
#include "tests/support/services/test_store.h"

using namespace zr;

namespace {

class StoreMainPopupViewTest : public testing::Test {
protected:
    static StoreSavedData& record() { return StoreManager::getInstance()->storeSavedData; }
    static Ref<GemItenView> gemCard(const std::string& id) { return TestStore::card(id)->get<GemItenView>(); }
    static Ref<PackageItemView> package(const std::string& id) { return TestStore::card(id)->get<PackageItemView>(); }
    static int shownGems() { return GameDataManager::GetCoinNumber(CoinType::Diamond); }
    static int gemsOf(const std::string& id) { return StoreManager::getInstance()->GetProductById(id)->amount; }

    TestGame game{{.page = "Main", .prepare = TestIsland::wonUpTo(16)}};
    TestIsland island{game};
    TestStore store{game};
};

TEST_F(StoreMainPopupViewTest, OpensFromTheHudOnceAndHoldsInterstitialsBack) {
    game.engine().tap((*CommonUI::Instance)->storeBtn);
    store.waitFor("StoreMainPopupView");
    EXPECT_FALSE(StoreManager::getInstance()->OpenStore(EnterStoreWay::diamondClickAdd, StorePageType::diamond));
    EXPECT_FALSE(*Config::enableInterstitial);
    EXPECT_TRUE(store.card("11") && !store.card("1"));
    for (const char* tab : {"gems", "boosts", "gems", "boosts", "gems"}) {
        game.tap(engine::concat("frame/tabs/", tab));
        game.advance(0.1);
    }
    game.advance(1);
    EXPECT_TRUE(!store.card("11") && store.card("1"));
    EXPECT_FLOAT_EQ(store.card("1")->parent()->localScale().x, 1) << "however quickly the pages were changed";
    game.tap("frame/close");
    game.until([&] { return !store.view(); }, 1);
    EXPECT_TRUE(*Config::enableInterstitial);
}

TEST_F(StoreMainPopupViewTest, RecommendsTwoGemPacks) {
    const std::pair<std::string, std::string> boughtAndMarked[] = {{"", "24"},     {"23", "14"},    {"2345", "16"},
                                                                   {"12345", "6"}, {"23456", "16"}, {"123456", "56"}};
    store.open(StorePageType::diamond);
    for (const auto& [bought, expected] : boughtAndMarked) {
        for (const char id : std::string("123456"))
            record().GetInfo(StorePageType::diamond, {id})->buyCount = bought.find(id) != std::string::npos;
        store.view()->CaculateReCommend();
        std::string marked;
        for (const char id : std::string("123456"))
            if (gemCard({id})->recommend->isActive()) marked += id;
        EXPECT_EQ(marked, expected) << "bought: " << bought;
    }
}

TEST_F(StoreMainPopupViewTest, SellsGemsWithTheFirstPurchaseBonusOnce) {
    store.open(StorePageType::diamond);
    EXPECT_TRUE(store.view()->adTip->isActive());
    EXPECT_EQ(gemCard("3")->rewardNum->text(), "1,000");
    EXPECT_EQ(gemCard("3")->addDiamondNum->text(), "250");
    store.tapBuy("3");
    store.collect();
    EXPECT_EQ(shownGems(), 1250);
    EXPECT_FALSE(store.view()->adTip->isActive());
    EXPECT_EQ(gemCard("3")->timerNum->text(), "Extra");
    store.tapBuy("3");
    store.collect();
    EXPECT_EQ(shownGems(), 1250 + 1120);
    EXPECT_EQ(store.gems(), shownGems());
    EXPECT_FLOAT_EQ(record().accumulatedPaymentUS, 2 * 9.99f);
    store.tapBuy("1");
    store.collect();
    EXPECT_FALSE(gemCard("1")->firstBuy->isActive()) << "the smallest pack has no later bonus";
}

TEST_F(StoreMainPopupViewTest, TakesNothingForACancelledOrOfflinePurchaseSaysSoAndTriesAgain) {
    store.open(StorePageType::package);
    for (const auto& [tab, id] : {std::pair{"packages", "11"}, {"gems", "1"}}) {
        store.turnTo(tab);
        const int gems = store.gems();
        const float purchases = record().purchaseCount;
        store.cashier().saysYes = false;
        store.tapBuy(id);
        store.waitFor("PurchaseFailedPop");
        store.cashier().saysYes = true;
        const auto online = std::exchange(engine::device().reachability, engine::Reachability::NotReachable);
        game.tap("frame/retry");
        game.advance(0.1);
        store.waitFor("PurchaseFailedPop");
        EXPECT_EQ(store.gems(), gems) << tab;
        EXPECT_EQ(record().purchaseCount, purchases) << tab;
        engine::device().reachability = online;
        game.tap("frame/retry");
        store.collect();
        EXPECT_GE(store.gems(), gems + gemsOf(id)) << tab;
        EXPECT_EQ(record().purchaseCount, purchases + 1) << tab;
    }
}

TEST_F(StoreMainPopupViewTest, ThatIsGoneBeforeTheAnswerLeavesTheGoodsToTheHud) {
    store.cashier().delay = 2;
    for (const auto& [page, id] : {std::pair{StorePageType::package, "11"}, {StorePageType::diamond, "1"}}) {
        const int gems = store.gems();
        store.open(page);
        store.tapBuy(id);
        game.back();
        game.until([&] { return !store.view(); }, 1);
        store.collect();
        EXPECT_GE(store.gems(), gems + gemsOf(id));
        EXPECT_EQ(shownGems(), store.gems());
        const auto bar = *CurrencyUi::Instance;
        EXPECT_TRUE(!bar->isLeft && bar->coinUiCanvas->object()->isActive()) << "the HUD has all its counters";
    }
    EXPECT_EQ(record().purchaseCount, 2);
}

TEST_F(StoreMainPopupViewTest, APaymentWithoutAnAnswerUsesUpTheFirstPurchasesBonus) {
    game.host().billingPost = [](const std::string& message) {
        if (message.starts_with("12100")) TestStore::tell(message);
    };
    store.open(StorePageType::diamond);
    const std::string bonus = gemCard("1")->timerNum->text();
    store.tapBuy("1");
    game.advance(12);
    EXPECT_GT(store.gems(), 0);
    EXPECT_NE(gemCard("1")->timerNum->text(), bonus);
}

TEST_F(StoreMainPopupViewTest, GoodsThatComeWithAnArrivalAreShownOnce) {
    store.cashier().delay = 11;  // longer than the store keeps its player
    store.open(StorePageType::diamond);
    store.tapBuy("1");
    game.advance(10.1);
    game.back();
    game.advance(0.4);
    island.enterAgain();
    island.closePopups();
    EXPECT_GE(store.gems(), gemsOf("1"));
    EXPECT_EQ(shownGems(), store.gems());
}

TEST_F(StoreMainPopupViewTest, ShowsOffersFirstAndTakesABoughtOneAway) {
    test_offers::restartOfferChains();
    store.open(StorePageType::package);
    const auto offer = package("41"), plain = package("13");
    EXPECT_EQ(offer->object()->siblingIndex(), 0);
    EXPECT_EQ(offer->package_label->text(), "Welcome pack");
    EXPECT_EQ(offer->_label_discount->text(), "60%");
    EXPECT_TRUE(offer->ndTime->isActive() && offer->ndBtn2->isActive() && !offer->ndBtn1->isActive());
    EXPECT_EQ(plain->package_label->text(), "Kitchen pack");
    EXPECT_EQ(plain->lbPrice->text(), "$12.99");
    EXPECT_TRUE(plain->spPopularFlag->isActive() && !plain->ndTime->isActive() && !plain->ndBtn2->isActive());
    std::vector<int> lines;
    for (const ObjectRef& line : plain->itemNode->children()) lines.push_back(line->childCount());
    EXPECT_EQ(lines, (std::vector{2, 2, 1})) << "gems and energy, then three boosts";

    store.tapBuy("41");
    store.collect();
    EXPECT_EQ(shownGems(), gemsOf("41"));
    EXPECT_TRUE(EnergyMan::getInstance()->isUnlimitedEnergy());
    EXPECT_TRUE(!store.card("41") && store.card("44"));
}

TEST_F(StoreMainPopupViewTest, DeliversAnOfferThatRanOutWhileItWasPaid) {
    test_offers::restartOfferChains();
    store.open(StorePageType::package);
    store.cashier().delay = 4;
    const Ref<PackageItemView> card = package("44");
    store.tapBuy("44");
    TestAdverts::skip(13 * 60 * 60);
    game.until([&] { return !card; }, 2);
    EXPECT_TRUE(!store.card("44") && store.card("41"));
    store.collect();
    EXPECT_EQ(store.gems(), gemsOf("44"));
    EXPECT_EQ(store.finished("com.copperladle.pack4"), 1);
}

TEST_F(StoreMainPopupViewTest, OffersFreeGemsToWhoLeavesWithoutPaying) {
    TestAdverts adverts(game);
    store.open(StorePageType::diamond);
    store.tapBuy("1");
    store.collect();
    game.back();
    game.advance(2);
    EXPECT_EQ(StoreMainPopupView::GetOpenedWindCount(), 0);

    StoreManager::getInstance()->OpenStore(EnterStoreWay::diamondClickAdd, StorePageType::diamond);
    game.step();
    store.view()->EscapeEvent();
    game.advance(1);
    EXPECT_EQ(StoreMainPopupView::GetOpenedWindCount(), 1) << "a store that still opens does not leave";
    game.back();
    store.waitFor("PopupDiamond");
    game.back();
    store.waitFor("RewardVideoController");
    game.back();
    game.advance(1);
    EXPECT_TRUE(StoreMainPopupView::windowCurrencyStates->empty());
    EXPECT_FALSE((*CurrencyUi::Instance)->isLeft);
}

}
