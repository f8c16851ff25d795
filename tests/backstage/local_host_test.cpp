/*
 * Checks how the local host plays the shop and answers native calls. Billing gives the host to a
 * test engine and puts a Shop on the object __IAP_MANAGER__; ask() calls the billing helper, steps
 * three frames and hands over what the Shop heard since. Purchases are kept in the profile folder,
 * which stays while begin() replaces engine and host, so a test can go on as after a new start of
 * the game.
 */
#include "backstage/local_host.h"

#include <unistd.h>

#include "engine/data/files.h"
#include "engine/data/json.h"
#include "engine/data/property_list.h"
#include "engine/net/request.h"
#include "engine/scene/scenes.h"
#include "tests/support/test_engine.h"

using namespace engine;
using backstage::LocalHost;

namespace {

/// The game's side of the shop: hears what the host says about purchases.
class Shop : public Component {
public:
    std::vector<std::string> heard;
    void Iap_Native_Callback(std::string message) { heard.push_back(std::move(message)); }
    void fields(Fields& f) override { f.message("Iap_Native_Callback", &Shop::Iap_Native_Callback); }
};

struct Billing : testing::Test {
    // The engine owns the host once begin() has run; this pointer is for the settings and is good
    // until the next begin().
    LocalHost* host = new LocalHost();
    std::unique_ptr<TestEngine> engine;
    Ref<Shop> shop;
    const std::string profile = "/tmp/local-billing-" + toText(getpid());

    Billing() {
        const Any products =
            Any::List{Any::Map{{"productID", "gems"}, {"productType", "1"}, {"productPrice", "$4.99"}},
                      Any::Map{{"productID", "no.adverts"}, {"productType", "2"}, {"productPrice", "￥30.00"}}};
        files::replace(profile + "/content/store/productInfo.plist", writePropertyList(products));
        begin(host);
    }
    ~Billing() override {
        // The engine uses the folder until it has ended.
        engine.reset();
        files::removeFolder(profile);
    }
    void begin(LocalHost* with) {
        // The old engine must end first: the assignment below would build the new one while the
        // old still lives and holds the profile.
        engine.reset();
        host = with;
        engine = std::make_unique<TestEngine>(TestEngine::Options{
            .content = {profile + "/content"}, .profile = profile, .host = std::unique_ptr<Host>(with)});
        shop = create("__IAP_MANAGER__")->add<Shop>();
    }
    std::vector<std::string> ask(const char* method, const std::string& sku = "") {
        engine::host().callObject("getIabHelper", method, {sku});
        // The answer has to come in a later frame. A message left over from before would fail here
        // too.
        EXPECT_TRUE(shop->heard.empty()) << "never inside the call";
        engine->steps(3);
        return std::exchange(shop->heard, {});
    }
    using Heard = std::vector<std::string>;
};

TEST_F(Billing, WhatWasPaidIsReportedUntilItIsDelivered) {
    EXPECT_EQ(ask("syncIabInfo"), Heard{"12100##@##NoEntitlement"});
    EXPECT_EQ(ask("purchaseItem", "gems"), Heard{"12110##@##0##@##gems"});
    // A new host remembers nothing, so what is owed must come from the profile.
    begin(new LocalHost());  // the game ended before it delivered
    EXPECT_EQ(ask("syncIabInfo"), Heard{"12100##@##gems"});
    ask("finishTransaction", "gems");
    begin(new LocalHost());
    EXPECT_EQ(ask("syncIabInfo"), Heard{"12100##@##NoEntitlement"});
}

TEST_F(Billing, EveryResultReachesTheGame) {
    auto& stage = dynamic_cast<backstage::ScriptedStage&>(host->stage());
    stage.saysYes = false;
    EXPECT_EQ(ask("purchaseItem", "gems"), Heard{"12110##@##100##@##gems"});
    ASSERT_EQ(stage.asked.size(), 1u);
    EXPECT_NE(stage.asked[0].text.find("No money is taken."), std::string::npos);
    EXPECT_NE(stage.asked[0].text.find("$4.99"), std::string::npos);
    stage.saysYes = true;
    // The player agrees, yet the payment fails with this result; a refusal gave 100.
    host->purchaseResult = 400;
    EXPECT_EQ(ask("purchaseItem", "gems"), Heard{"12110##@##400##@##gems"});
    EXPECT_EQ(ask("syncIabInfo"), Heard{"12100##@##NoEntitlement"}) << "a failed one is owed to nobody";

    host->purchaseResult = 0;
    ask("purchaseItem", "no.adverts");
    ask("finishTransaction", "no.adverts");
    EXPECT_EQ(ask("purchaseItem", "no.adverts"), Heard{"12110##@##1##@##no.adverts"}) << "bought once and for all";
}

TEST_F(Billing, MayBeSlowFailToSayThatItWasPaidAndHearOfOldPayments) {
    host->purchaseResult = 400;
    // The payment is taken although the result says 400, so the product is owed, unlike in the
    // test above.
    host->takesEveryPayment = true;
    host->finishTime = 0.5;
    EXPECT_EQ(ask("purchaseItem", "gems"), Heard{"12110##@##400##@##gems"});
    EXPECT_EQ(ask("syncIabInfo"), Heard{"12100##@##gems"});
    ask("finishTransaction", "gems");
    EXPECT_TRUE(host->unfinishedPurchases().empty());
    // finishTransaction took the purchase off the unfinished ones at once, but syncIabInfo names
    // it until finishTime is over.
    EXPECT_EQ(ask("syncIabInfo"), Heard{"12100##@##gems"}) << "it needs a moment";
    engine->advance(0.5);
    EXPECT_EQ(ask("syncIabInfo"), Heard{"12100##@##NoEntitlement"});
    host->completePayment("gems");
    engine->steps(3);
    EXPECT_EQ(shop->heard, Heard{"12100##@##gems"});
}

/// Or the same play could go two ways.
TEST(LocalHost, AnswersWithTheTimeAtWhichItWasAsked) {
    auto host = std::make_unique<LocalHost>();
    // Only the pointer moves into the engine, so the reference stays good.
    LocalHost& services = *host;
    TestEngine game({.host = std::move(host)});
    web().isSteady = true;
    services.serve("kitchen.test", {});
    const std::string now = toText(engine::clock().utcSeconds());
    const WebRequest request = engine::send({.url = "http://kitchen.test/tm"});
    // An hour passes between question and answer; the body must hold the time from before.
    engine::clock().utcMilliseconds += 3'600'000;
    game.step();
    EXPECT_EQ(request.answer().body, now);
}

TEST_F(Billing, TheProductListNamesPricesAndCurrencies) {
    ask("syncIabInfo");
    // The host writes its own list into the profile, with the shown price split: $4.99 gives 4.99
    // and USD.
    const Any list = parsePropertyList(files::read(profile + "/store/productInfo.plist").value_or(""));
    ASSERT_EQ(list.list().size(), 2u);
    EXPECT_EQ(list.list()[0]["productPriceNumber"], Any("4.99"));
    EXPECT_EQ(list.list()[0]["productCurrencyCode"], Any("USD"));
    EXPECT_EQ(list.list()[1]["productPriceNumber"], Any("30.00"));
    EXPECT_EQ(list.list()[1]["productCurrencyCode"], Any("CNY"));
}

TEST_F(Billing, ScriptsAnswerInPlaceOfTheHost) {
    // nullopt leaves the call to the host itself: 126 is answered here, 105 by the host. Calls are
    // recorded either way.
    host->script = [](const LocalHost::Call& call) -> std::optional<std::string> {
        return call.action() == 126 ? std::optional<std::string>("HUAWEI") : std::nullopt;
    };
    auto ask = [](int action) {
        return engine::host().callStatic("qv.utils.TSLibraryAndroidVesta", "android_callaction_retstring",
                                         {action, ""});
    };
    EXPECT_EQ(ask(126), "HUAWEI");
    EXPECT_EQ(ask(105), device().id);
    EXPECT_EQ(engine::host().callStatic("no.such.Class", "method", {}), "");
    EXPECT_EQ(host->calls().size(), 3u);
    EXPECT_EQ(host->calls()[0].action(), 126);
}

}
