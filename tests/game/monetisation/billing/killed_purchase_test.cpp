// Money was paid: the goods arrive, once, whatever ends the game in between.
#include <filesystem>
#include <list>

#include "engine/data/files.h"
#include "game/monetisation/ads/ad_util.h"
#include "game/retention/piggybank/piggy_bank_man.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/save/player_prefs_ex.h"
#include "tests/support/island/test_dailies.h"
#include "tests/support/island/test_island.h"
#include "tests/support/services/test_offers.h"
#include "tests/support/services/test_store.h"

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

/// What is on the disk at one moment of a purchase: all that a game killed then leaves behind.
class Remains {
public:
    explicit Remains(std::string moment) : moment(std::move(moment)) { copy(engine::folders().persistent, folder_); }

    void startAgain(TestGame& game) const {
        std::filesystem::remove_all(engine::folders().persistent);
        copy(folder_, engine::folders().persistent);
        engine::clock().utcMilliseconds = time_;
        game.kill();
        game.advance(0.5);
    }

    const std::string moment;

private:
    static void copy(const std::string& from, const std::string& to) {
        std::filesystem::copy(from, to, std::filesystem::copy_options::recursive);
    }
    TestFolder folder_;
    int64_t time_ = engine::clock().utcMilliseconds;
};

class KilledPurchase : public testing::TestWithParam<Goods> {
protected:
    /// Buys the goods once, and keeps the remains of each moment.
    void buy() {
        const ObjectRef bridge = engine::find("__IAP_MANAGER__");
        store.cashier().delay = 1;
        GetParam().buy(game);
        game.advance(0.2);
        unpaid.emplace("before paying");

        bridge->setName("deaf");
        game.advance(1);
        paid.emplace_back("before the answer");
        bridge->setName("__IAP_MANAGER__");
        game.host().script = [this, seen = false](backstage::LocalHost::Call call) mutable {
            if (call.method != "finishTransaction" || std::exchange(seen, true)) return std::optional<std::string>();
            paid.emplace_back("before the finish");
            IapManager::FinishTransaction(call.text());
            paid.emplace_back("right after the finish");
            return std::optional<std::string>("");
        };
        ASSERT_EQ(game.host().unfinishedPurchases().size(), 1u);
        TestStore::tell("12110##@##0##@##" + game.host().unfinishedPurchases().front());
        store.waitFor(GetParam().rewardPopup);
        paid.emplace_back("in the reward popup");

        game.advance(1.5);
        game.tap(GetParam().confirm);
        for (const auto& [moment, seconds] : {std::pair{"in flight", 0.7}, {"after the landing", 3.3}}) {
            game.advance(seconds);
            PlayerPrefsEx::Save();
            paid.emplace_back(moment);
        }
    }

    void expectAfter(const Remains& remains, const Wealth& expected) {
        SCOPED_TRACE("killed " + remains.moment);
        remains.startAgain(game);
        EXPECT_EQ(Wealth::now(), expected);
        island.closePopups();
        EXPECT_EQ(Wealth::now(), expected) << "showing what has arrived meanwhile adds nothing";
        EXPECT_TRUE(game.host().unfinishedPurchases().empty());
    }

    TestGame game{TestDailies::regular()};
    TestIsland island{game};
    TestStore store{game};
    std::optional<Remains> unpaid;
    std::list<Remains> paid;
};

TEST_P(KilledPurchase, DeliversExactlyOnce) {
    GetParam().offer(game);
    PlayerPrefsEx::Save();
    const Wealth before = Wealth::now();
    buy();
    const Wealth delivered = Wealth::now();
    ASSERT_NE(delivered, before);
    ASSERT_EQ(paid.size(), 6u);
    EXPECT_FALSE(delivered.hasAds);
    expectAfter(*unpaid, before);
    for (const Remains& remains : paid) expectAfter(remains, delivered);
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

TEST(PurchaseOnAFullDisk, StaysOpenUntilItsGoodsAreSaved) {
    TestGame game(TestDailies::regular());
    TestIsland island(game);
    TestStore store(game);
    PlayerPrefsEx::Save();
    const std::string file = engine::folders().persistent + "/preferences.new";  // where each save is written first
    engine::files::makeFolders(file + "/full");
    store.open(StorePageType::diamond);
    store.tapBuy("2");
    store.collect();
    const int bought = TestStore::gems();
    engine::files::removeFolder(file);
    for (int start = 0; start < 2; ++start) {
        game.kill();
        game.advance(0.5);
        EXPECT_EQ(TestStore::gems(), bought) << start;
        EXPECT_TRUE(game.host().unfinishedPurchases().empty()) << start;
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
