#include "game/monetisation/billing/iap_manager.h"

#include <deque>

#include "engine/data/files.h"
#include "engine/data/property_list.h"
#include "game/game.h"
#include "game/monetisation/ads/ad_util.h"
#include "game/monetisation/store/purchase_failed_pop.h"
#include "game/monetisation/store/store_congratulation_get.h"
#include "game/services/account/network_manager.h"
#include "game/shell/loading_scene.h"
#include "game/shell/middle_loading_scene.h"
#include "game/state/economy/game_data_manager.h"
#include "game/tutorials/guide/guider_man.h"
#include "tests/support/services/test_store.h"

using namespace zr;
using engine::concat;
using Result = IapManager::IapResult;

namespace {

constexpr const char* kGems1 = "com.copperladle.gems1";  // 80 gems, and 20 more with the first purchase
constexpr const char* kGems2 = "com.copperladle.gems2";
constexpr const char* kOnce = "com.copperladle.pack1";

/// A buyer, and a billing service whose answers the test words.
class IapManagerTest : public testing::Test {
protected:
    IapManagerTest() {
        game.advance(0.2);
        game.host().script = [](const backstage::LocalHost::Call& call) -> std::optional<std::string> {
            if (call.method == "purchaseItem") return "";
            return std::nullopt;
        };
    }
    void buy(const std::string& sku, engine::Seconds after = 0.5) {
        game.advance(after);
        answers.clear();
        IapManager::Buy(
            sku, sku, IapType::Consumable, IapManager::IapFrom::Store, [this] { answers.push_back(Result::Success); },
            [this](Result result) { answers.push_back(result); });
    }
    void tell(const std::string& message) {
        TestStore::tell(message);
        game.step();
    }
    void answer(int result, const std::string& sku) { tell(concat("12110##@##", result, "##@##", sku)); }

    TestGame game{"Main"};
    TestStore store{game};
    std::vector<Result> answers;
};

TEST_F(IapManagerTest, AnswersItsBuyerOnceAndFinishesWhateverTheResult) {
    const struct {
        int code;
        Result heard;
        bool adsStay;
    } cases[] = {{100, Result::UserCancelled, true},
                 {400, Result::Other, true},
                 {1, Result::Success, false},
                 {0, Result::Success, false}};
    bool adsRemoved = false;
    AdUtil::getInstance()->OnAdRemove.add([&] { adsRemoved = true; });
    int finished = 0;
    for (const auto& c : cases) {
        buy(kOnce);
        answer(c.code, kOnce);
        EXPECT_EQ(answers, std::vector{c.heard}) << c.code;
        game.step();  // a failure first asks what is paid
        EXPECT_EQ(store.finished(kOnce), ++finished) << c.code;
        EXPECT_NE(adsRemoved, c.adsStay) << c.code;
        EXPECT_NE(IapManager::IsSkuPuchased(kOnce), c.adsStay) << c.code;
    }
}

/// A billing service that tells of one pack of gems what the test says, and says by itself only that it is finished.
class OnePack {
public:
    void play(const std::string& event) {
        if (event == "buy") return buy();
        if (event == "wait") return game.advance(15);
        if (event == "sleep") return engine::clock().advance(3600);
        if (event == "kill") return game.kill();
        if (event == "deaf") {
            isDeaf_ = true;
        } else {
            TestStore::tell(concat(event == "list" ? "12100##@##" : concat("12110##@##", event, "##@##"), kGems1));
        }
    }
    static int deliveries() { return int(StoreManager::getInstance()->storeSavedData.purchaseCount); }

private:
    void attend() {
        isDeaf_ = false;
        game.host().script = [this](const backstage::LocalHost::Call& call) -> std::optional<std::string> {
            if (call.method == "purchaseItem") isFinished_ = false;
            if (call.method == "finishTransaction") isFinished_ = !isDeaf_;
            const bool answers = call.method == "syncIabInfo" ? isFinished_ : call.method != "purchaseItem";
            return answers ? std::nullopt : std::optional<std::string>("");
        };
    }
    static void buy() {
        const auto store = StoreManager::getInstance();
        const auto pack = store->GetProduct(kGems1);
        store->BuyProduct(*pack, [pack] { StoreManager::getInstance()->HandleGemPurchase(*pack); }, {});
    }
    bool isDeaf_ = false, isFinished_ = true;

public:
    TestGame game{{.page = "Main", .attend = [this] { attend(); }}};
};

TEST(IapManager, DeliversEachPaymentOnceWhateverTheOrder) {
    const struct {
        const char* events;  // a number is the result of a purchase; a "list" names the pack as paid and not finished
        int deliveries;
    } cases[] = {
        {"buy, 0, 0", 1},
        {"buy, 1, 0", 1},
        {"buy, 0, 1", 1},
        {"buy, 200, 0, 0", 1},
        {"buy, 300, buy, 0", 1},
        {"buy, 100, 0", 1},
        {"buy, list, 0, 0", 1},
        {"buy, list, 200, 0", 1},
        {"buy, 200, list, 0", 1},
        {"buy, 0, buy, 0", 2},
        {"buy, wait, buy, 0, 0", 2},
        {"buy, wait, buy, 1, 0", 1},
        {"buy, wait, buy, 0, 1", 1},
        {"buy, wait, buy, 1, 1, buy, 0", 2},
        {"buy, wait, buy, 1, 100, buy, 0", 2},
        {"buy, deaf, 0, buy, 200, 0", 2},
        {"buy, sleep, list, buy, 0", 1},
        {"buy, kill, list, 0", 1},
        {"buy, kill, 0 list", 1},
        {"buy, deaf, 0, kill, 0, list", 1},
        {"buy, deaf, 0, kill, list, 0", 1},
        {"buy, deaf, 0, buy, 100, kill, list", 1},
        {"buy, deaf, 0, buy, 200, kill, list", 1},
        {"buy, deaf, 0, buy, list, 400, kill, list", 1},
        {"buy, 0, buy, kill, list", 2},
        {"buy, deaf, 0, buy, kill, list", 2},
        {"buy, 0, list", 2},  // paid on a second phone that was killed before the answer
        {"buy, deaf, 0, buy, 1", 1},
        {"buy, deaf, 0, buy, 1, kill, list", 1},
    };
    for (const auto& c : cases) {
        OnePack pack;
        for (const std::string& events : engine::split(c.events, ", ")) {
            for (const std::string& event : engine::split(events, " ")) pack.play(event);  // in the same frame
            pack.game.advance(0.2);
        }
        EXPECT_EQ(OnePack::deliveries(), c.deliveries) << c.events;
    }
}

/// The local billing service, but it is in no hurry, and may not say at once that something is paid.
class SlowService {
public:
    static constexpr engine::Seconds kFinish = 0.7;
    SlowService() {
        game.host().script = [this](const backstage::LocalHost::Call& call) -> std::optional<std::string> {
            if (call.method != "finishTransaction" || isFinishing_) return std::nullopt;
            engine::delay(kFinish, [this, sku = call.text()] {
                isFinishing_ = true;
                ask("finishTransaction", sku);
                isFinishing_ = false;
            });
            return "";
        };
        game.host().billingPost = [this](const std::string& message) {
            engine::delay(message.starts_with("12100") ? listTime : answerTime,
                          [told = engine::replaceAll(message, "##@##0##@##", answer)] { TestStore::tell(told); });
        };
        game.advance(0.2);
    }
    void ask(const char* method, const std::string& sku) { game.host().callObject("getIabHelper", method, {sku}); }
    static int deliveries() { return int(StoreManager::getInstance()->storeSavedData.purchaseCount); }
    static void buy() {
        const auto store = StoreManager::getInstance();
        const auto pack = store->GetProduct(kGems1);
        store->BuyProduct(
            *pack, [pack] { StoreManager::getInstance()->HandleGemPurchase(*pack); },
            [](auto) { StoreManager::getInstance()->ShowPurchaseFailed({}); });
    }

    const char* answer = "##@##0##@##";  // to what is paid
    engine::Seconds answerTime = 0, listTime = 0;
    TestGame game{"Main"};

private:
    bool isFinishing_ = false;
};

TEST(IapManager, TellsANewPaymentFromTheOneThatASlowServiceStillFinishes) {
    for (const bool isFromThisPhone : {true, false}) {
        SlowService service;
        service.buy();
        service.game.advance(isFromThisPhone ? 1 : 5);
        service.answer = "##@##200##@##";  // to be paid at a counter
        isFromThisPhone ? service.buy() : service.ask("purchaseItem", kGems1);
        service.game.advance(3600 / 60);
        IapManager::SyncIapInfo();
        service.game.advance(5);
        EXPECT_EQ(service.deliveries(), 2) << isFromThisPhone;
        EXPECT_TRUE(service.game.host().unfinishedPurchases().empty());
    }
}

TEST(IapManager, DeliversWhatWasPaidAlthoughTheAnswerIsAFailure) {
    for (const auto& [failure, isListedFirst] :
         {std::pair{"##@##400##@##", false}, {"##@##100##@##", false}, {"##@##400##@##", true}}) {
        SlowService service;
        service.answer = failure;
        service.answerTime = isListedFirst ? 0.5 : 0;
        service.game.host().script = {};  // it finishes at once, for good
        service.buy();
        service.game.advance(0.1);
        if (isListedFirst) IapManager::SyncIapInfo();
        service.game.until([] { return bool(engine::findFirst<PurchaseFailedPop>()); }, 1);
        service.game.advance(5);
        EXPECT_FALSE(engine::findFirst<PurchaseFailedPop>()) << "whoever tried again would pay again";
        EXPECT_EQ(service.deliveries(), 1) << failure;
        EXPECT_TRUE(service.game.host().unfinishedPurchases().empty());
    }
}

TEST(IapManager, AListSaysNothingOfWhatCameAfterTheQuestion) {
    for (const char* answer : {"##@##0##@##", "##@##400##@##"}) {
        SlowService service;
        service.answer = answer;
        service.listTime = 6;
        IapManager::SyncIapInfo();
        service.buy();
        service.game.advance(7.5);
        EXPECT_EQ(service.deliveries(), 1) << answer;
        service.buy();
        service.game.advance(1);
        service.buy();  // "already owned", when the second payment seemed to fail
        service.game.advance(30);
        EXPECT_EQ(service.deliveries(), answer == std::string("##@##0##@##") ? 3 : 2) << answer;
        EXPECT_TRUE(service.game.host().unfinishedPurchases().empty());
    }
}

TEST(IapManager, AnEarlierListFinishesNoLaterPayment) {
    SlowService service;
    auto& host = service.game.host();
    std::deque<std::string> lists;
    host.billingPost = [&](const std::string& message) {
        if (message.starts_with("12100")) return lists.push_back(message);
        TestStore::tell(engine::replaceAll(message, "##@##0##@##", "##@##400##@##"));
    };
    const auto hearList = [&] {
        TestStore::tell(lists.front());
        lists.pop_front();
        service.game.advance(0.1);
    };
    const auto buy = [&] {
        service.buy();
        service.game.advance(0.1);
    };
    buy();
    hearList();  // brings the goods, and asks for a list that still names them
    service.game.advance(1);
    buy();
    hearList();
    service.game.advance(1);
    EXPECT_EQ(host.unfinishedPurchases().size(), 1u) << "its goods are still to come";
    while (!lists.empty()) hearList();
    EXPECT_EQ(service.deliveries(), 2);
}

TEST(IapManager, DeliversWhatTheListNamesWhenNoAnswerComes) {
    for (const double paidAfter : {0, 20}) {
        SlowService service;
        TestStore(service.game).cashier().delay = paidAfter;
        service.game.host().billingPost = [](const std::string& message) {
            if (message.starts_with("12100")) TestStore::tell(message);
        };
        service.buy();
        service.game.advance(paidAfter + 12);
        EXPECT_EQ(service.deliveries(), 1) << paidAfter;
        EXPECT_TRUE(service.game.host().unfinishedPurchases().empty());
    }
}

TEST(IapManager, HearsTheListsThatAPhoneHasSleptThrough) {
    SlowService service;
    service.listTime = 6;
    IapManager::SyncIapInfo();
    service.buy();
    service.game.advance(1);
    engine::clock().advance(3600);
    service.game.advance(15);
    EXPECT_EQ(service.deliveries(), 1);
}

TEST_F(IapManagerTest, KeepsItsBuyerWaitingThroughMessagesThatItCannotRead) {
    buy(kGems1);
    for (const std::string& message :
         {std::string(), std::string("12110"), std::string("12110##@##0"), std::string("12900##@##1"),
          concat("oops##@##0##@##", kGems1), concat("12110##@##yes##@##", kGems1), concat("12110##@##200##@##", kGems1),
          concat("12900##@##0##@##", kGems1), std::string("12100##@##|||"), std::string("12100##@##NoEntitlement")})
        tell(message);
    EXPECT_TRUE(answers.empty());
    EXPECT_EQ(store.gems(), 0);
    EXPECT_EQ(store.finished(kGems1), 0);
    EXPECT_TRUE(game.engine().hasLogged("oops##@##0"));
    answer(0, kGems1);
    EXPECT_EQ(answers, std::vector{Result::Success});
}

TEST_F(IapManagerTest, NeverTakesAnotherProductForTheOneItWaitsFor) {
    buy(kGems2);
    tell(concat("12100##@##", kGems1, "|||unknown.sku"));
    answer(100, kGems1);
    EXPECT_TRUE(answers.empty());
    EXPECT_EQ(store.gems(), 100) << "the left-over purchase was granted";
    answer(0, kGems2);
    answer(0, kOnce);  // nobody asked for it, but it was paid
    EXPECT_EQ(answers, std::vector{Result::Success});
    EXPECT_EQ(store.finished(kGems2), 1);
    EXPECT_EQ(store.finished(kOnce), 1);
    EXPECT_GT(store.gems(), 100);
    EXPECT_EQ(store.finished("unknown.sku"), 0) << "it stays open until a version of the game knows it";
}

TEST_F(IapManagerTest, DeliversOnceWhatIsListedAsPaidBeforeItsAnswer) {
    buy(kGems1);
    tell(concat("12100##@##", kGems1));
    answer(0, kGems1);
    EXPECT_EQ(answers, std::vector{Result::Success});
    answer(1, kGems1);  // to a second tap on the button
    EXPECT_EQ(store.gems(), 0) << "the buyer delivers";

    buy(kGems1);
    tell(concat("12100##@##", kGems1));
    answer(400, kGems1);
    EXPECT_EQ(answers, std::vector{Result::Other});
    EXPECT_EQ(store.gems(), 100) << "left over from an earlier run, or it could not be bought again";
}

TEST_F(IapManagerTest, DeliversOnceWhatIsListedAfterItsBuyerHasTurnedToAnotherPack) {
    buy(kGems1);
    tell(concat("12100##@##", kGems1));
    game.advance(15);
    buy(kGems2);
    tell(concat("12100##@##", kGems1));
    answer(200, kGems1);
    answer(0, kGems1);
    EXPECT_EQ(store.gems(), 100);
    EXPECT_TRUE(answers.empty());
}

TEST_F(IapManagerTest, LeavesASuccessThatSeemsToldAgainToTheList) {
    buy(kGems1);
    answer(0, kGems1);
    game.step();
    answer(0, kGems1);
    EXPECT_EQ(store.finished(kGems1), 1) << "should it be another payment, its goods were lost";
    tell(concat("12100##@##", kGems1));
    EXPECT_EQ(store.gems(), 100);
    EXPECT_EQ(store.finished(kGems1), 2);
}

TEST_F(IapManagerTest, KeepsAnswersBackDuringAReloadBesideTheChoiceOfASaveAndUnderAGuide) {
    const auto askForSave = [](bool isOpen) { NetworkManager::getInstance()->IsShowChooseProfileWindows = isOpen; };
    const std::pair<Callback, Callback> holds[] = {
        {[=] { askForSave(true); }, [=] { askForSave(false); }},
        {[] { *MiddleLoadingScene::IsLoading = true; }, [] { *MiddleLoadingScene::IsLoading = false; }},
        {[] { GuiderMan::getInstance()->showDark(); }, [] { GuiderMan::getInstance()->hideAll(); }}};
    for (const auto& [hold, release] : holds) {
        buy(kGems1);
        hold();
        answer(0, kGems1);
        game.advance(2);
        EXPECT_TRUE(answers.empty());
        release();
        game.advance(1);
        EXPECT_EQ(answers, std::vector{Result::Success});
    }
}

TEST_F(IapManagerTest, APageThatEndsTakesNoPaidGoodsWithItAndTheNextOneShowsThemOnce) {
    const auto changePage = [&] {
        LoadingScene::GotoScene("Main");
        game.advance(0.5);
    };
    for (const bool isUnderAGuide : {false, true}) {
        const int before = store.gems();
        store.open(StorePageType::diamond);
        store.tapBuy("1");
        game.advance(0.2);
        if (isUnderAGuide)
            GuiderMan::getInstance()->showDark();
        else
            changePage();
        answer(0, kGems1);
        EXPECT_EQ(store.gems(), before);
        if (isUnderAGuide) changePage();
        game.until([] { return TestGame::isOpen("StoreCongratulationGet"); }, 10);
        game.advance(1);
        EXPECT_EQ(engine::findAll<StoreCongratulationGet>().size(), 1u);
        store.collect();
        EXPECT_GT(store.gems(), before);
        EXPECT_EQ(GameDataManager::GetCoinNumber(CoinType::Diamond), store.gems());
    }
}

TEST_F(IapManagerTest, AsksOnceForTwoTapsAndAgainAfterAnyAnswerOrNone) {
    const auto asked = [&] {
        return std::ranges::count(game.host().calls(), "purchaseItem", &backstage::LocalHost::Call::method);
    };
    buy(kGems1);
    buy(kGems1, 0.15);
    buy(kGems2);
    EXPECT_EQ(asked(), 1);
    int requests = 1;
    for (const int result : {200, 300, 400, 100, 1, 0}) {
        answer(result, kGems1);
        buy(kGems1);
        EXPECT_EQ(asked(), ++requests) << result;
    }
    buy(kGems1, 15);
    EXPECT_EQ(asked(), ++requests);
    answer(400, kGems1);  // comes late, to the request before
    buy(kGems1, 0.15);
    EXPECT_EQ(asked(), requests) << "the second of two taps";
}

TEST_F(IapManagerTest, FailsWhatNobodySells) {
    buy("unknown.sku");
    EXPECT_EQ(answers, std::vector{Result::InvalidSku});
    answers.clear();
    StoreManager::getInstance()->BuyProductById("404", {}, [&](Result result) { answers.push_back(result); });
    EXPECT_EQ(answers, std::vector{Result::InvalidSku});
}

TEST_F(IapManagerTest, ShowsThePricesOfTheServiceAndKeepsThePackagedOnes) {
    const auto sell = [this](const engine::Any& number, const char* price) {
        const engine::Any::List products{engine::Any::Map{{"productID", kOnce},
                                                          {"productPriceNumber", number},
                                                          {"productCurrencyCode", "CNY"},
                                                          {"productLocalizedPrice", price}}};
        engine::files::replace(engine::folders().persistent + "/store/productInfo.plist",
                               engine::writePropertyList(products));
        tell("12100##@##NoEntitlement");
    };
    sell(15, "￥15.00");
    EXPECT_EQ(IapManager::GetSkuLocalInfo(kOnce)->numericPrice, "1.99");
    EXPECT_FALSE(IapManager::GetSkuInfo(kGems1)->valid);

    SpecialOfferConfig offer;
    offer.iapid = kOnce;
    offer.curPrice = "7";
    offer.discountDisplay = "0.5";
    EXPECT_EQ(offer.GetCurrentPrice(), "￥15.00");
    EXPECT_EQ(offer.GetOriginalPrice(), "￥30.00");
    offer.discountDisplay = "1";
    EXPECT_EQ(offer.GetOriginalPrice(), "") << "a gift had no price to cross out";
    offer.discountDisplay = "0.3";
    for (const auto& [number, price, original] : {std::tuple{"2.99", "2,99 €", "4,27 €"},
                                                  {"14.9", "R$ 14,90", "R$ 21,29"},
                                                  {"2.99", "US$2.99", "US$4.27"},
                                                  {"1234.56", "1.234,56 €", "1763,66 €"}}) {
        sell(number, price);
        EXPECT_EQ(offer.GetOriginalPrice(), original);
    }
    offer.iapid = "unknown";
    EXPECT_EQ(offer.GetCurrentPrice(), "7");
    EXPECT_EQ(offer.GetOriginalPrice(), "");

    ShopProduct product;
    product.price = 4.5f;
    EXPECT_EQ(product.GetCurrentPrice(), "4.50");
    product.pid = kGems1;
    EXPECT_EQ(product.GetCurrentPrice(), "$0.99");
}

TEST(IapManager, FailsAPurchaseWithoutABillingService) {
    struct NoActivity : backstage::LocalHost {
        bool hasActivity() const override { return false; }
    };
    TestFolder profile;
    TestEngine bare({.classes = registerGame,
                     .content = {CONTENT_FOLDER},
                     .profile = profile,
                     .host = std::make_unique<NoActivity>()});
    IapManager::Init();
    std::vector<Result> failures;
    IapManager::Buy(kGems1, kGems1, IapType::Consumable, IapManager::IapFrom::Store, {},
                    [&](Result result) { failures.push_back(result); });
    EXPECT_EQ(failures, std::vector{Result::Other});
}

}
