#include <gtest/gtest.h>

#include "engine/net/request.h"
#include "game/config/auto_config_man.h"
#include "game/monetisation/billing/store_manager.h"
#include "game/monetisation/offers/chain_offer_experts.h"
#include "game/monetisation/offers/new_special_offer_man.h"
#include "game/monetisation/offers/special_offer_man.h"
#include "game/services/server_config_manager.h"
#include "game/state/save/storage_man.h"
#include "tests/support/island/test_island.h"
#include "tests/support/services/test_offers.h"

using namespace zr;

namespace {

constexpr int kHour = 3600, kPackage = 6;

SpecialOfferConfig& row(int id) { return *AutoConfigMan::getInstance()->specialOfferConfigMap.get(id); }
int64_t now() { return GameUtil::GetTimeStampL(); }
void closeGiftBags() {
    const_cast<ServerSwitchConfig*>(ServerConfigManager::getInstance()->switchConfig())->giftBag = 1;
}

class SpecialOfferManTest : public testing::Test {
protected:
    TestGame game{{.page = "Main", .prepare = TestIsland::wonUpTo(7)}};

    /// What a new start would count down from, `later` seconds from now.
    int secondsLeftAfter(int later) {
        engine::clock().advance(later);
        SpecialOfferMan::getInstance()->DestroySelf();
        game.step();
        Initializer::ClearSingletonStatus();
        return SpecialOfferMan::getInstance()->getOpenSpecialOfferById(kPackage)->leastTime;
    }
};

TEST_F(SpecialOfferManTest, OpensAnOfferByItsKindTimesConditionsAndPurchases) {
    using Offer = SpecialOfferConfig;
    const auto needs = [](const char* kind, const char* parameter) {
        return [=](Offer& o) {
            o.openType = {"1", kind};
            o.openTypeParam = {"5011", parameter};
        };
    };
    const auto startedAgo = [](int seconds, int loop) {
        return [=](Offer& o) {
            o.startTime = now() - seconds;
            o.duration = 100;
            o.loop = loop;
            o.openTypeParam = {"5151"};  // not asked of an offer with a window
        };
    };
    const struct {
        const char* name;
        std::function<void(Offer&)> change;
        bool isOpen;
    } cases[] = {{"a package", [](Offer&) {}, true},
                 {"a daily offer", [](Offer& o) { o.offerType = SpecialOfferType::Daily; }, false},
                 {"not begun", [](Offer& o) { o.startTime = now() + 1; }, false},
                 {"in its last second", [](Offer& o) { o.endTime = now(); }, true},
                 {"ended", [](Offer& o) { o.endTime = now() - 1; }, false},
                 {"within its window", startedAgo(100, 0), true},
                 {"after its window", startedAgo(101, 0), false},
                 {"looping", startedAgo(101, 1), true},
                 {"sold out", [](Offer& o) { o.maxBuyCount = 0; }, false},
                 {"needs the server", [](Offer& o) { o.serverControlVisible = true; }, false},
                 {"level ahead", needs("1", "5151"), false},
                 {"for payers", needs("2", "1"), false},
                 {"for others", needs("2", "2"), true},
                 {"for old players", needs("3", "3600"), false},
                 {"for new players", needs("4", "3600"), true},
                 {"before an open level", needs("5", "5021"), false},
                 {"unknown condition", needs("9", "0"), true}};
    closeGiftBags();
    for (const auto& c : cases) {
        Offer offer = row(kPackage);
        c.change(offer);
        EXPECT_EQ(SpecialOfferMan::getInstance()->isOpen(offer), c.isOpen) << c.name;
    }
    engine::device().reachability = engine::Reachability::NotReachable;
    EXPECT_FALSE(SpecialOfferMan::getInstance()->isOpen(row(kPackage)));
}

TEST_F(SpecialOfferManTest, APackageThatMayBeBoughtOnceClosesWithItsPurchase) {
    row(kPackage).maxBuyCount = 1;
    ASSERT_TRUE(SpecialOfferMan::getInstance()->isOpen(row(kPackage)));
    StoreManager::getInstance()->HandleShuInfo(*IapManager::GetSkuInfo(row(kPackage).iapid));
    EXPECT_FALSE(SpecialOfferMan::getInstance()->isOpen(row(kPackage)));
}

TEST_F(SpecialOfferManTest, TheServersCalendarReplacesTheTimesOfAnOfferThatAsksForIt) {
    const int64_t start = now() - 50, end = now() + 500;
    const std::string entry =
        engine::format(R"("version":"{0}","platform":"all","specialOfferId":{1},"startTime":{2},"endTime":{3})",
                       engine::device().applicationVersion, kPackage, start, end);
    engine::web().script = [entry](const engine::WebQuery& query) {
        const std::string body = query.url == "http://cdn/dates"
                                     ? R"({"calendar":[{)" + entry + "}]}"
                                     : R"({"code":200,"data":{"cdnUrl":"http://cdn/dates"}})";
        return engine::Web::Scripted{.answer = {.status = 200, .body = body}};
    };
    game.advance(ServerConfigManager::RefreshTime + 1);
    const auto offers = SpecialOfferMan::getInstance();
    SpecialOfferConfig offer = row(kPackage);
    offer.endTime = start;
    EXPECT_FALSE(offers->isOpen(offer));
    offer.serverControlTime = true;
    EXPECT_TRUE(offers->isOpen(offer));
    EXPECT_EQ(std::tuple(offer.startTime, offer.endTime, offer.duration), std::tuple(start, end, 550));
    engine::clock().advance(500);
    EXPECT_FALSE(offers->isOpen(offer));
}

TEST_F(SpecialOfferManTest, ARepeatingOfferCountsItsWindowsFromItsFirstSighting) {
    row(kPackage).startTime = 0;
    row(kPackage).duration = 1000;
    EXPECT_EQ(secondsLeftAfter(123), 1000);
    EXPECT_NEAR(secondsLeftAfter(300), 700, 1);
    EXPECT_NEAR(secondsLeftAfter(900), 800, 1);
}

TEST_F(SpecialOfferManTest, AnActivityOfferRunsAgainAfterItsCoolDownAsOftenAsAllowed) {
    SpecialOfferConfig& offer = row(kPackage);
    offer.offerType = SpecialOfferType::Activity;
    offer.startTime = 0;
    offer.endTime = now() + 100 * kHour;
    offer.duration = offer.cdTime = 1000;
    offer.maxOfferCount = 2;
    secondsLeftAfter(0);
    EXPECT_NEAR(secondsLeftAfter(400), 600, 1);
    EXPECT_EQ(secondsLeftAfter(1000), 0);
    secondsLeftAfter(1000);
    EXPECT_NEAR(secondsLeftAfter(100), 900, 1) << "the second run";
    secondsLeftAfter(5000);
    EXPECT_EQ(secondsLeftAfter(100), 0) << "and no third";
}

class NewSpecialOfferManTest : public testing::Test {
protected:
    TestGame game{{.page = "Main", .prepare = TestIsland::wonUpTo(15)}};
    void SetUp() override { test_offers::restartOfferChains(); }

    static BaseOfferExpert& chain(NewSpecialOfferType type) {
        return *NewSpecialOfferMan::getInstance()->experts[type];
    }
    /// The offer that the chain sells after so many seconds more; 0 for none.
    static int offerAfter(NewSpecialOfferType type, int seconds) {
        engine::clock().advance(seconds);
        NewSpecialOfferMan::getInstance()->tryOpenOffers();
        const BeginnerSaveConfig* entry = chain(type).getOpeningOffer();
        return entry ? entry->offer : 0;
    }
};

TEST_F(NewSpecialOfferManTest, TheBeginnersChainCoolsDownFromPurchaseOrTimeOutAndEnds) {
    constexpr auto kChain = NewSpecialOfferType::Beginner;
    EXPECT_EQ(offerAfter(kChain, 24 * kHour), 1);
    EXPECT_EQ(offerAfter(kChain, 1), 0);
    EXPECT_EQ(offerAfter(kChain, 144 * kHour - 2), 0);
    EXPECT_EQ(offerAfter(kChain, 1), 2);
    game.restart();
    EXPECT_EQ(offerAfter(kChain, 10), 2);
    chain(kChain).getOpeningOffer()->buy = now();
    EXPECT_EQ(offerAfter(kChain, 144 * kHour - 1), 0);
    EXPECT_EQ(offerAfter(kChain, 1), 3);
    EXPECT_EQ(offerAfter(kChain, 168 * kHour), 0);
    EXPECT_TRUE(StoreManager::getInstance()->storeSavedData.offers.beginnerFinish);
}

TEST_F(NewSpecialOfferManTest, TheLimitedChainLoopsAndItsEndIsNotTheBeginners) {
    constexpr auto kChain = NewSpecialOfferType::Unpaid;
    const BeginnerSaveConfig first = *chain(kChain).getOpeningOffer();
    EXPECT_EQ(offerAfter(kChain, 324 * kHour), 5);
    EXPECT_EQ(offerAfter(kChain, 324 * kHour), 4);
    EXPECT_FALSE(chain(kChain).IsOfferOpen(first)) << "the same offer, but an earlier entry";

    auto& looping = dynamic_cast<LimitLoopOfferExpert&>(chain(kChain));
    auto& step = const_cast<BeginnerGiftPackConfigTemplate&>(*looping.getLocalConfig("1"));
    const int next = std::exchange(step.noPayNext, 99);
    engine::clock().advance(324 * kHour);
    EXPECT_FALSE(looping.tryOpen());
    EXPECT_FALSE(StoreManager::getInstance()->storeSavedData.offers.beginnerFinish);
    step.noPayNext = next;
}

TEST_F(NewSpecialOfferManTest, AStepThatBeganWithAWrongDateRunsFromTheRightOneOn) {
    constexpr auto kChain = NewSpecialOfferType::Unpaid;
    constexpr int kAhead = 40 * 24 * kHour;
    EXPECT_EQ(offerAfter(kChain, kAhead), 5);
    EXPECT_EQ(offerAfter(kChain, -kAhead), 5);
    EXPECT_EQ(offerAfter(kChain, 324 * kHour), 4);
}

TEST_F(NewSpecialOfferManTest, ListsOpenStepsForTheStoreWhileServerAndNetworkAllow) {
    const auto listedSteps = [] {
        std::vector<int> ids;
        for (const auto& offer : NewSpecialOfferMan::getInstance()->CompatibleSelectAllOpenSpecialOfferConfigForStore())
            if (offer->offerType == SpecialOfferType::NewSpecialOffer) ids.push_back(offer->id);
        return ids;
    };
    EXPECT_EQ(listedSteps(), (std::vector{1, 4}));
    EXPECT_EQ(NewSpecialOfferMan::getInstance()->findOpeningOfferByProduct(row(4).shopItemId)->data->offer, 4);
    row(1).serverControlVisible = true;
    closeGiftBags();
    EXPECT_EQ(listedSteps(), std::vector{4});
    EXPECT_FALSE(chain(NewSpecialOfferType::Beginner).isOpen(false));
    engine::device().reachability = engine::Reachability::NotReachable;
    EXPECT_TRUE(listedSteps().empty());
}

TEST(NewSpecialOfferMan, TheWinOfItsLevelBringsTheFirstPack) {
    TestGame game({.page = "Main", .prepare = TestIsland::wonUpTo(4)});
    TestIsland island(game);
    test_offers::restartOfferChains();
    game.advance(2);
    EXPECT_FALSE(engine::find("BeginnerPack"));
    island.returnFromWin("5051");
    island.waitFor("NewOfferController");
}

}
