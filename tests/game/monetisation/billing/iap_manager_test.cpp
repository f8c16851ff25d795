// Money was paid: the goods arrive, once, whatever ends the game in between.
#include "game/monetisation/billing/store_manager.h"
#include "game/state/economy/game_data_manager.h"
#include "tests/support/test_game.h"

using namespace zr;

namespace {

constexpr const char* kGems1 = "com.copperladle.gems1";  // 80 gems, and 20 more with the first purchase
constexpr const char* kGems2 = "com.copperladle.gems2";
constexpr const char* kPack = "com.copperladle.pack1";

int gems() { return GameDataManager::GetCoinNumberActual(CoinType::Diamond); }
int finished(TestGame& game, const std::string& sku) {
    return int(std::ranges::count_if(game.host().calls(), [&](const auto& call) {
        return call.method == "finishTransaction" && call.text() == sku;
    }));
}
void tell(const std::string& message) { engine::sendFromHost("__IAP_MANAGER__", "Iap_Native_Callback", message); }

TEST(Purchases, LeftOverFromAKilledGameArriveExactlyOnce) {
    TestGame game("Main");
    const int before = gems();
    int delivered = 0;
    IapManager::Buy(kGems1, kGems1, IapType::Consumable, IapManager::IapFrom::Store,
                    [&] {
                        ++delivered;
                        StoreManager::getInstance()->HandleShuInfo(*IapManager::GetSkuInfo(kGems1));
                    },
                    {});
    game.host().script = [](const backstage::LocalHost::Call& call) -> std::optional<std::string> {
        if (call.method == "finishTransaction") return "";  // the process dies before the shop hears of it
        return std::nullopt;
    };
    game.until([&] { return delivered == 1; }, 2);
    game.kill();
    game.advance(1);
    EXPECT_EQ(gems(), before + 100);
    EXPECT_EQ(finished(game, kGems1), 1);
    game.restart();
    game.advance(1);
    EXPECT_EQ(gems(), before + 100) << "and never again";
}

TEST(Purchases, ShowThePricesOfTheShop) {
    TestGame game("Main");
    game.advance(1);
    SpecialOfferConfig offer;
    offer.iapid = kPack;
    offer.curPrice = "7";
    offer.discountDisplay = "0.5";
    EXPECT_EQ(offer.GetCurrentPrice(), "$1.99");
    EXPECT_EQ(offer.GetOriginalPrice(), "$3.98");
    offer.discountDisplay = "1";
    EXPECT_EQ(offer.GetOriginalPrice(), "") << "a gift had no price to cross out";
    offer.iapid = "unknown";
    EXPECT_EQ(offer.GetCurrentPrice(), "7");
    EXPECT_EQ(offer.GetOriginalPrice(), "");

    ShopProduct product;
    product.price = 4.5f;
    EXPECT_EQ(product.GetCurrentPrice(), "4.50");
    product.pid = kPack;
    EXPECT_EQ(product.GetCurrentPrice(), "$1.99");
}

TEST(Purchases, ReachTheOneWhoWaitsForThem) {
    TestGame game("Main");
    game.advance(1);
    game.host().script = [](const backstage::LocalHost::Call& call) -> std::optional<std::string> {
        if (call.method == "purchaseItem") return "";  // the test answers
        return std::nullopt;
    };
    const int before = gems();
    int bought = 0, failed = 0;
    const auto buy = [&](const char* sku) {
        IapManager::Buy(
            sku, sku, IapType::Consumable, IapManager::IapFrom::Store, [&] { ++bought; }, [&](auto) { ++failed; });
    };
    buy(kGems2);
    tell(std::string("12100##@##") + kGems1 + "|||unknown.sku");
    tell(std::string("12110##@##100##@##") + kGems1);  // a late failure of another product
    game.advance(0.1);
    EXPECT_EQ(bought + failed, 0) << "the buyer still waits";
    EXPECT_EQ(gems(), before + 100) << "the left-over purchase was granted";
    tell(std::string("12110##@##0##@##") + kGems2);
    tell(std::string("12110##@##0##@##") + kPack);  // nobody asked for it, but it was paid
    game.advance(0.1);
    EXPECT_EQ(bought, 1);
    EXPECT_EQ(finished(game, kGems2), 1);
    EXPECT_EQ(finished(game, kPack), 1);
    EXPECT_EQ(finished(game, "unknown.sku"), 0) << "it stays open until a version of the game knows it";

    buy("unknown.sku");
    EXPECT_EQ(failed, 1) << "who asks for what nobody sells gets an answer";
}

}
