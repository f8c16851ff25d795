// Money was paid: the goods arrive, once, whatever ends the game in between.
#include "game/monetisation/ads/ad_util.h"
#include "game/retention/piggybank/piggy_bank_man.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/save/player_prefs_ex.h"
#include "tests/support/test_dailies.h"
#include "tests/support/test_island.h"
#include "tests/support/test_offers.h"
#include "tests/support/test_store.h"

using namespace zr;

namespace {

/// All that a purchase can bring.
struct Wealth {
    int gems = 0, boosts = 0, energyMinutes = 0, purchases = 0;
    bool hasAds = true;
    bool operator==(const Wealth&) const = default;

    static Wealth now() {
        Wealth wealth{.gems = TestStore::gems(),
                      .purchases = int(StoreManager::getInstance()->storeSavedData.purchaseCount),
                      .hasAds = AdUtil::getInstance()->CanShowAd()};
        for (const auto& [boost, count] : BoostsMan::getInstance()->getBoostsData()) wealth.boosts += count;
        const int64_t running = std::stoll(GameDataManager::GetPowerUnlimitedTime()) - GameUtil::GetTimeStampL();
        const int64_t seconds = GameDataManager::GetAddPowerUnlimitedTime() + std::max<int64_t>(running, 0);
        wealth.energyMinutes = int((seconds + 30) / 60);
        return wealth;
    }
};
void PrintTo(const Wealth& w, std::ostream* out) {
    *out << w.gems << " gems, " << w.boosts << " boosts, " << w.energyMinutes << " min, " << w.purchases
         << " purchases, " << (w.hasAds ? "ads" : "no ads");
}

struct Goods {
    const char* name;
    void (*offer)(TestGame&);  ///< brings it before the player
    void (*buy)(TestGame&);
    const char* rewardPopup = "StoreCongratulationGet";
    const char* confirm = "frame/confirm";
};
void PrintTo(const Goods& goods, std::ostream* out) { *out << goods.name; }

void openPackages(TestGame& game) {
    test_offers::restartOfferChains();
    TestStore(game).open(StorePageType::package);
}

void openFromHud(TestGame& game, const char* icon) {
    test_offers::restartOfferChains();
    game.advance(1);
    game.tap(icon);
    game.advance(1);
}

void openPiggyBank(TestGame& game) {
    PiggyBankMan::getInstance()->addGems(120);
    TestDailies(game).openPiggyBank();
}

const Goods kGoods[] = {
    {"GemPack", [](TestGame& game) { TestStore(game).open(StorePageType::diamond); },
     [](TestGame& game) { TestStore(game).tapBuy("2"); }},
    {"Package", openPackages, [](TestGame& game) { TestStore(game).tapBuy("12"); }},
    {"BeginnerOffer", openPackages, [](TestGame& game) { TestStore(game).tapBuy("41"); }},
    {"LimitedOffer", [](TestGame& game) { openFromHud(game, "LimitedPack"); },
     [](TestGame& game) { game.tap("frame/buy"); }},
    {"NoAds", [](TestGame& game) { openFromHud(game, "NoAdsIcon"); },
     [](TestGame& game) { game.tap("frame/product/buy"); }},
    {"NoAdsOffer", [](TestGame& game) { openFromHud(game, "NoAdsIcon"); },
     [](TestGame& game) { game.tap("frame/offer/buy"); }},
    {"PiggyBank", openPiggyBank, [](TestGame& game) { game.tap("frame/buy"); }, "PiggyBankRewardController",
     "frame/ok"},
};

enum class Moment { BeforePaying, BeforeTheAnswer, BeforeTheFinish, InTheRewardPopup, InFlight, Never };

class KilledPurchase : public testing::TestWithParam<Goods> {
protected:
    /// What the player owns before the purchase, and at the start after it.
    std::pair<Wealth, Wealth> play(Moment killed) {
        TestGame game(TestDailies::regular());
        TestIsland island(game);
        GetParam().offer(game);
        PlayerPrefsEx::Save();
        const Wealth before = Wealth::now();
        buyUntil(game, killed);
        if (killed == Moment::Never)
            game.restart();
        else
            game.kill();
        game.advance(0.5);
        const Wealth after = Wealth::now();
        island.closePopups();
        game.advance(3);
        EXPECT_EQ(Wealth::now(), after) << "showing what has arrived meanwhile adds nothing";
        EXPECT_TRUE(game.host().unfinishedPurchases().empty());
        return {before, after};
    }

    void buyUntil(TestGame& game, Moment killed) {
        TestStore store(game);
        if (killed == Moment::BeforePaying) store.cashier().delay = 60;
        if (killed == Moment::BeforeTheAnswer) engine::find("__IAP_MANAGER__")->setName("deaf");
        if (killed == Moment::BeforeTheFinish)
            game.host().script = [](const backstage::LocalHost::Call& call) -> std::optional<std::string> {
                if (call.method == "finishTransaction") return "";
                return std::nullopt;
            };
        GetParam().buy(game);
        game.advance(0.2);
        if (killed <= Moment::BeforeTheFinish) return;
        store.waitFor(GetParam().rewardPopup);
        if (killed == Moment::InTheRewardPopup) return;
        game.advance(1.5);
        game.tap(GetParam().confirm);
        game.advance(killed == Moment::InFlight ? 0.7 : 4);
        PlayerPrefsEx::Save();
    }
};

TEST_P(KilledPurchase, DeliversExactlyOnce) {
    const auto [before, delivered] = play(Moment::Never);
    ASSERT_NE(delivered, before);
    EXPECT_FALSE(delivered.hasAds);
    EXPECT_EQ(play(Moment::BeforePaying).second, before);
    for (const Moment killed :
         {Moment::BeforeTheAnswer, Moment::BeforeTheFinish, Moment::InTheRewardPopup, Moment::InFlight})
        EXPECT_EQ(play(killed).second, delivered) << "killed at moment " << int(killed);
}
INSTANTIATE_TEST_SUITE_P(Of, KilledPurchase, testing::ValuesIn(kGoods), testing::PrintToStringParamName());

TEST(KilledPiggyBankPurchase, PaysAlsoWhenTheBankIsOverByTheNextStart) {
    TestGame game(TestDailies::regular());
    TestIsland island(game);
    openPiggyBank(game);
    PlayerPrefsEx::Save();
    const int before = TestStore::gems();
    engine::find("__IAP_MANAGER__")->setName("deaf");
    game.tap("frame/buy");
    game.advance(0.2);
    engine::clock().advance(7 * 24 * 60 * 60 + 60);
    for (int start = 0; start < 2; ++start) {
        game.kill();
        game.advance(0.5);
        EXPECT_EQ(TestStore::gems(), before + 120) << start;
    }
}

TEST(KilledSecondPurchase, IsNotMistakenForTheEarlierOneOfTheSameProduct) {
    TestGame game("Main");
    TestStore store(game);
    store.open(StorePageType::diamond);
    store.tapBuy("2");
    store.collect();
    engine::find("__IAP_MANAGER__")->setName("deaf");
    store.tapBuy("2");
    game.advance(0.2);
    game.kill();
    game.advance(0.5);
    EXPECT_EQ(store.gems(), 550 + 500);
}

}
