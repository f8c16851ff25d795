#include "game/config/auto_config_man.h"
#include "game/shell/middle_loading_scene.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/save/player_prefs_ex.h"
#include "tests/support/island/test_island.h"
#include "tests/support/services/test_adverts.h"
#include "tests/support/services/test_offers.h"
#include "tests/support/services/test_store.h"
#include "tests/support/table_overlay.h"

using namespace zr;

namespace {

Ref<StoreManager> manager() { return StoreManager::getInstance(); }
StoreSavedData& record() { return manager()->storeSavedData; }
StoreManager::Grant redeliver(const std::string& sku) { return manager()->HandleShuInfo({.identifier = sku}); }

std::string textOf(const std::vector<RewardData>& rewards) {
    std::vector<std::string> pairs;
    for (const RewardData& reward : rewards) pairs.push_back(engine::concat(reward.config->id, ",", reward.count));
    return engine::joinTexts(pairs, ";");
}

TEST(StoreSavedData, CountsItsLevelsInCents) {
    const TableOverlay tables;
    tables.write<IapLevelMapTemplateByte>({{"0", 0}, {"1", 5000}, {"2", 20000}});
    TestGame game({.page = "Main", .prepare = [&] { tables.use(); }});
    for (const auto& [dollars, level] : {std::pair{0.f, 0}, {49.99f, 0}, {50.f, 1}, {200.f, 2}}) {
        record().accumulatedPaymentUS = dollars;
        EXPECT_EQ(record().GetCurrentIapLevel(), level) << dollars;
    }
}

TEST(StoreSavedData, TakesThePricePointOfTheAveragePurchaseAtEachLoadAndNeverLowersIt) {
    const struct {
        float paid, purchases, stored, expected;
    } cases[] = {{12, 3, 0, 1.99f},   {10, 1, 0, 9.99f},     {0.5f, 1, 0, 0},
                 {150, 1, 0, 99.99f}, {12, 3, 9.99f, 9.99f}, {14.969999f, 3, 0, 4.99f}};
    TestGame game("Main");
    for (const auto& c : cases) {
        record() = {.accumulatedPaymentUS = c.paid, .maxSinglePurchase = c.stored, .purchaseCount = c.purchases};
        manager()->SaveData();
        manager()->DestroySelf();
        game.step();
        EXPECT_EQ(record().maxSinglePurchase, c.expected) << c.paid;
    }
}

TEST(StoreSavedData, BeginsAnewWhenItsTextIsDamagedAndKeepsThatText) {
    TestGame game({.page = "Main", .prepare = [] { PlayerPrefsEx::SetString("StoreSavedData", "{\"purchaseCo"); }});
    EXPECT_EQ(record().purchaseCount, 0);
    EXPECT_EQ(PlayerPrefsEx::GetString("StoreSavedData_damaged"), "{\"purchaseCo");
    EXPECT_EQ(record().GetInfo(StorePageType::none, "1"), nullptr);
}

TEST(StoreManager, ReadsAndMergesRewards) {
    TestGame game("Main");
    const auto gems = StoreManager::Cast2RewardData("101,100;999,1");
    EXPECT_EQ(textOf(StoreManager::CombineReward(gems, StoreManager::Cast2RewardData("101,20;201,5"))),
              "101,120;201,5");
    EXPECT_EQ(textOf(gems), "101,100");
    EXPECT_TRUE(StoreManager::Cast2RewardData("").empty());
}

TEST(StoreManager, RedeliversWhatIsNoLongerOnSale) {
    TestGame game({.page = "Main", .prepare = TestIsland::wonUpTo(16)});
    const auto tables = AutoConfigMan::getInstance();
    const auto offer = [&](int id) { return tables->specialOfferConfigMap.get(id); };
    offer(6)->offerType = SpecialOfferType::Activity;
    offer(6)->endTime = 1;
    std::erase_if(tables->beginnerOfferConfig, [](const auto* step) { return step->specialOfferId == 3; });

    const std::pair<int, const char*> cases[] = {
        {6, "its window has closed"}, {2, "its chain has ended"}, {3, "no chain sells it any more"}};
    for (const auto& [id, why] : cases) {
        const int gems = TestStore::gems();
        const StoreManager::Grant grant = redeliver(offer(id)->iapid);
        EXPECT_TRUE(grant.recognised) << why;
        EXPECT_EQ(textOf(grant.rewards), textOf(offer(id)->rewards)) << why;
        EXPECT_EQ(TestStore::gems(), gems + StoreManager::GetReward(grant.rewards, "101")->count) << why;
    }
    const StoreManager::Grant again = redeliver(offer(2)->iapid);
    EXPECT_TRUE(again.recognised && again.rewards.empty()) << "a beginner's offer is granted once";
    EXPECT_EQ(record().purchaseCount, 3);
    EXPECT_FALSE(redeliver("unknown.sku").recognised);
}

TEST(StoreManager, RecognisesEverythingThatItSells) {
    TestGame game("Main");
    for (const auto& product : manager()->GetAllProductList())
        EXPECT_TRUE(redeliver(product->pid).recognised) << product->pid;
}

TEST(StoreManager, SellsAndRedeliversAfterAFullReload) {
    TestGame game({.page = "Main", .prepare = TestIsland::wonUpTo(16)});
    MiddleLoadingScene::GotoScene(2, true);
    game.step();
    game.waitForPage(20);
    TestIsland island(game);
    TestStore store(game);
    store.open(StorePageType::diamond);
    store.tapBuy("2");
    store.collect();
    TestStore::tell("12110##@##0##@##com.copperladle.gems1");
    game.step();
    EXPECT_EQ(store.gems(), 550 + 100);
}

TEST(StoreManager, RecommendsALimitedOfferBeforeABeginnersOneAndNeverAHiddenProduct) {
    TestGame game({.page = "Main", .prepare = TestIsland::wonUpTo(16)});
    EXPECT_FALSE(manager()->addpowerRecommendProduct());
    test_offers::restartOfferChains();
    EXPECT_EQ(manager()->addpowerRecommendProduct()->specialOfferConfig->id, 4);
    manager()->GetProductById("44")->showInShop = 0;
    EXPECT_EQ(manager()->addpowerRecommendProduct()->specialOfferConfig->id, 1);
}

TEST(StoreManager, DrawsTheRemoveAdsOfferOnceADay) {
    constexpr int kDay = 24 * 60 * 60;
    TestGame game("Main");
    const std::string first = manager()->LoadCurrentRemoveAdCommendItem()->iapid;
    game.restart();
    int draws = 0;
    manager()->OnNOAdsPackageResfreshed.add([&] { ++draws; });
    game.advance(3);
    EXPECT_EQ(manager()->LoadCurrentRemoveAdCommendItem()->iapid, first);
    EXPECT_EQ(draws, 0);
    TestAdverts::skip(31 * kDay);  // the same day of the next month
    game.advance(3);
    EXPECT_EQ(draws, 1);
}

TEST(StoreManager, CallsBackWhenAllRewardsHaveLanded) {
    for (const auto& [toHud, seconds] : {std::pair{true, 1.7}, {false, 1.6}}) {
        TestGame game("Main");
        const auto offer = AutoConfigMan::getInstance()->specialOfferConfigMap.get(1);
        manager()->grantOffer(*offer);
        int calls = 0, events = 0;
        subscribe({on<GiveOutRewardFinish>([&] { ++events; })});
        manager()->GiveOutRewards(
            offer->rewards, StorePageType::package, offer->iapid, [&] { ++calls; }, toHud);
        game.advance(seconds - 0.05);
        EXPECT_EQ(calls, 0) << toHud;
        game.advance(0.15);
        EXPECT_EQ(calls, 1) << toHud;
        EXPECT_EQ(events, 1) << toHud;
        EXPECT_EQ(BoostsMan::getInstance()->getBoostConfig(BoostType::ADD_TIME)->GetUICount(), 2) << toHud;
    }
}

}
