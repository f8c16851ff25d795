#include <gtest/gtest.h>

#include "game/config/config.h"
#include "game/monetisation/billing/store_manager.h"
#include "game/retention/piggybank/piggy_bank_entrance_controller.h"
#include "game/retention/piggybank/piggy_bank_main_ui_controller.h"
#include "game/retention/piggybank/piggy_bank_man.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/progress/island_man.h"
#include "game/state/save/storage_man.h"
#include "game/ui/hud/common_ui.h"
#include "tests/support/island/test_dailies.h"
#include "tests/support/island/test_island.h"
#include "tests/support/services/test_adverts.h"
#include "tests/support/test_features.h"

using namespace zr;

namespace {

constexpr int kDay = 24 * 60 * 60;

PiggyBankMan& bank() { return *PiggyBankMan::getInstance(); }
Ref<PiggyBankEntranceController> icon() { return (*CommonUI::Instance)->piggyControl; }
int gems() { return GameDataManager::GetCoinNumberActual(CoinType::Diamond); }

void win(int levelId) {
    bank().onLevelStart(nullptr);
    bank().onLevelSuccess(nullptr, *IslandMan::getInstance()->getLevelConfig(levelId));
}

/// The first bank has just started: 10 gems a win, for sale from 100, full at 300.
struct PiggyBankManTest : testing::Test {
    TestGame game{TestDailies::regular()};
    TestIsland island{game};
    TestDailies dailies{game};
    backstage::ScriptedStage& cashier() { return static_cast<backstage::ScriptedStage&>(game.host().stage()); }

    void restart() {
        game.restart();
        island.closePopups();
    }
    void buy() {
        dailies.openPiggyBank();
        game.tap("frame/buy");
        island.waitFor("PiggyBankRewardController");
        game.advance(1.5);
    }
};

TEST(PiggyBankConfig, AWinStopsJustBehindTheBaseAndAtTheCeiling) {
    const piggyBankConfig config{.baseFactor = 3, .limitFactor = 2};
    for (const auto& [before, after] : {std::pair(0, 15), {85, 100}, {95, 101}, {101, 111}, {295, 300}, {300, 300}})
        EXPECT_EQ(before + config.gemsForWin(5, before, 100, 300), after);
}

TEST(PiggyBankConfig, AMalformedListIsAbsent) {
    EXPECT_EQ(piggyBankConfig::parseList("[1, 20]"), (piggyBankConfig::List{"1", "20"}));
    for (const char* text : {"", "[", "[]", "1,2", "[1,x]"})
        EXPECT_TRUE(piggyBankConfig::parseList(text).empty()) << text;
}

TEST(PiggyBankMainUIController, TheBaseStandsAtSixTenthsOfTheBar) {
    for (const auto& [stored, fill] : {std::pair(0, 0.f), {50, 0.3f}, {100, 0.6f}, {200, 0.8f}, {300, 1.f}})
        EXPECT_FLOAT_EQ(PiggyBankMainUIController::fillOf(stored, 100, 300), fill);
}

TEST(PiggyBankMan, OpensWithItsLevelAndShowsItselfOnArrival) {
    TestGame game({.page = "Main", .prepare = TestIsland::wonUpTo(19)});
    TestIsland island(game);
    TestAdverts::skip(3 * kDay);  // its week has not begun yet
    win(1041);
    EXPECT_FALSE(icon());
    TestIsland::finishMapLessons(21);
    TestIsland::storeWin("1051");
    win(1051);
    island.returnFromWin("1051");
    island.waitFor("PiggyBankMainUIController");
    EXPECT_FALSE(*Config::enableInterstitial);
    EXPECT_EQ(bank().storedGems, 0);
    EXPECT_NEAR(bank().getProgressingTimeLeft(), 7 * kDay, 60);

    game.tap("frame/go");
    island.waitFor("LevelBeginController");
    EXPECT_TRUE(*Config::enableInterstitial);
    EXPECT_TRUE(icon());
}

TEST_F(PiggyBankManTest, ItsPopupClosesWhenItsTimeIsOver) {
    dailies.openPiggyBank();
    const Ref<PiggyBankMainUIController> popup = engine::findFirst<PiggyBankMainUIController>();
    TestAdverts::skip(7 * kDay);
    game.advance(2);
    EXPECT_FALSE(popup);
}

TEST_F(PiggyBankManTest, OnlySomeWinsCount) {
    win(1092);
    EXPECT_EQ(bank().storedGems, 10);

    storage().reunlockLevelIds.push_back("5013");
    win(5013);
    EXPECT_EQ(bank().storedGems, 10) << "a replay";
    bank()._config->pinkLevelValid = 1;
    win(5013);
    EXPECT_EQ(bank().storedGems, 20);

    bank().addGems(1000);
    win(1092);
    EXPECT_EQ(bank().getCrushStateString(), "full");
    EXPECT_EQ(bank().storedGems, 300);
    EXPECT_EQ(bank().gemsGotThisLevel, 0);
}

TEST_F(PiggyBankManTest, FillsAndShowsItselfOnlyBesideActivitiesThatItGoesWith) {
    struct WithALevel : ActivityBase {
        bool isActivityLevelEx(const std::string& levelId) const override { return levelId == "1092"; }
    };
    const auto activity = TestActivity<WithALevel>::add(ActivityId::MARATHON);
    activity->_islandId = "100";
    for (const auto& [id, goesWith] :
         {std::pair<int, bool>(ActivityId::MARATHON, false), {ActivityId::BOOSTS_WIN, true}}) {
        activity->_activityId = id;
        win(1092);
        EXPECT_EQ(bank().gemsGotThisLevel, goesWith ? 10 : 0) << id;
        EXPECT_EQ(bank().canPopInIsland("100"), goesWith) << id;
        win(1093);
        EXPECT_EQ(bank().gemsGotThisLevel, 10) << id;
        EXPECT_TRUE(bank().canPopInIsland("1")) << id;
    }
}

TEST_F(PiggyBankManTest, TheGemsOfAWinFlyIntoTheIcon) {
    engine::destroy(icon()->object());  // as when the map is left for the kitchen
    game.step();
    win(1092);
    island.returnFromWin("1092");
    game.until([] { return bank().gemsGotThisLevel == 0; }, 10);
    EXPECT_EQ(icon()->_label_stored_gems->text(), "0");
    game.advance(3);
    EXPECT_EQ(icon()->_label_stored_gems->text(), "10");
}

TEST_F(PiggyBankManTest, TheBankLevelFollowsWhatWasPaid) {
    StoreSavedData& paid = StoreManager::getInstance()->storeSavedData;
    for (const auto& [dollars, level] : {std::pair(0.f, 0), {0.99f, 1}, {10.f, 1}, {10.5f, 2}, {500.f, 2}}) {
        paid.accumulatedPaymentUS = dollars;
        EXPECT_EQ(bank().getBankLevel(), level) << dollars;
    }
    bank().needDecreaseLevel = true;
    EXPECT_EQ(bank().getBankLevel(), 1);
    bank()._config->iapLevel = {"0", "1", "2"};
    EXPECT_EQ(bank().getBankLevel(), 0) << "above every entry";

    bank()._config->pushStrategy = 1;
    for (const auto& [dollars, level] : {std::pair(0.f, 0), {1.99f, 0}, {2.f, 1}, {50.f, 2}}) {
        paid.maxSinglePurchase = dollars;
        EXPECT_EQ(bank().getBankLevel(), level) << dollars;
    }
    paid.maxSinglePurchase = 1;
    bank()._config->shopItemId = {"22", "22", "22"};
    EXPECT_EQ(bank().getBankLevel(), 0) << "equal prices";
    bank()._config->shopItemId.clear();
    EXPECT_EQ(bank().getBankLevel(), -1);
}

TEST_F(PiggyBankManTest, AFullBankThatWasSeenAndNotBoughtMakesTheNextOneSmaller) {
    StoreManager::getInstance()->storeSavedData.accumulatedPaymentUS = 10;
    bank().addGems(1000);
    bank().setHasPopped();
    for (const int level : {0, 1}) {  // that one is not filled
        TestAdverts::skip(14 * kDay + 60);
        game.advance(2);
        EXPECT_EQ(bank().bankLevel, level);
    }
}

TEST_F(PiggyBankManTest, NewsFromBeforeItsNoticesOpenAreToldLater) {
    bank().addGems(100);
    EXPECT_TRUE(bank().buyStateChanged);
    bank().addGems(10);
    EXPECT_FALSE(bank().buyStateChanged);
    TestIsland::storeWin("1151");
    bank().addGems(10);
    EXPECT_TRUE(bank().buyStateChanged);
    bank().addGems(10);
    EXPECT_FALSE(bank().buyStateChanged);
}

TEST_F(PiggyBankManTest, APurchasePaysOnceAndTheBankRestsForADay) {
    const int before = gems();
    bank().addGems(99);
    bank().crushPiggyBank();
    game.advance(1);
    EXPECT_TRUE(cashier().asked.empty()) << "below its base";

    bank().addGems(21);
    buy();
    game.tap("frame/ok");
    game.tap("frame/ok");
    game.advance(4);
    EXPECT_EQ(gems(), before + 120);
    EXPECT_EQ(GameDataManager::GetCoinNumber(CoinType::Diamond), gems());
    EXPECT_FLOAT_EQ(StoreManager::getInstance()->storeSavedData.accumulatedPaymentUS, 1.99f);
    EXPECT_FALSE(PopupWindow::PopupWindowBase::getTopWindow());
    EXPECT_FALSE(icon());

    game.kill();
    island.closePopups();
    EXPECT_EQ(gems(), before + 120);
    EXPECT_EQ(bank().storedGems, 0);
    EXPECT_FALSE(icon());
    TestAdverts::skip(kDay);
    game.advance(2);
    EXPECT_TRUE(icon());
}

TEST_F(PiggyBankManTest, TwoQuickTapsAskForOnePayment) {
    bank().addGems(120);
    cashier().delay = 1;
    dailies.openPiggyBank();
    game.tap("frame/buy");
    game.tap("frame/buy");
    island.waitFor("PiggyBankRewardController");
    EXPECT_EQ(cashier().asked.size(), 1u);
}

TEST_F(PiggyBankManTest, AFailedPurchaseLeavesTheBankAsItIs) {
    const int before = gems();
    bank().addGems(120);
    game.host().purchaseResult = 400;
    dailies.openPiggyBank();
    game.tap("frame/buy");
    game.advance(3);
    EXPECT_NE(PopupWindow::PopupWindowBase::getTopWindow()->Name(), "PiggyBankMainUIController") << "offers a retry";
    EXPECT_EQ(bank().storedGems, 120);
    EXPECT_EQ(gems(), before);
}

TEST_F(PiggyBankManTest, RunsForAWeekOverRestartsRestsAnotherAndStartsEmpty) {
    bank().addGems(30);
    TestAdverts::skip(7 * kDay - 100);
    restart();
    EXPECT_EQ(icon()->_label_stored_gems->text(), "30");
    TestAdverts::skip(100);
    game.advance(2);
    win(1092);
    EXPECT_FALSE(icon());
    EXPECT_TRUE(bank().isInFinishCD);
    EXPECT_EQ(bank().storedGems, 30);

    restart();
    EXPECT_FALSE(icon());
    TestAdverts::skip(7 * kDay);
    game.advance(2);
    ASSERT_TRUE(icon());
    EXPECT_EQ(icon()->_label_stored_gems->text(), "0");
}

TEST_F(PiggyBankManTest, ABankThatEndedDuringALevelIsNotOffered) {
    TestIsland::storeWin("1151");
    engine::destroy(icon()->object());  // as when the map is left for the kitchen
    game.step();
    bank().addGems(100);
    TestAdverts::skip(7 * kDay + 1);
    TestIsland::island().checkPiggybankActivity();
    game.advance(1);
    EXPECT_FALSE(TestGame::isOpen("PiggyBankMainUIController"));
}

TEST_F(PiggyBankManTest, AClockSetBackTakesNoGemsAway) {
    bank().addGems(30);
    for (const int days : {-9, 9}) {
        TestAdverts::skip(days * kDay);
        restart();
        EXPECT_EQ(icon()->_label_stored_gems->text(), "30");
        EXPECT_NEAR(bank().getProgressingTimeLeft(), 7 * kDay, 60);
    }
}

TEST_F(PiggyBankManTest, APurchaseConfirmedAfterTheNextBankBeganPaysTheOldOneAndLeavesTheNew) {
    const std::string sku = bank().getPiggyBankShopProductId();
    bank().addGems(120);
    TestAdverts::skip(14 * kDay + 60);
    restart();
    win(1092);
    restart();
    const int before = gems();
    (*IapManager::redelivery)(sku);
    EXPECT_EQ(std::pair(gems(), bank().storedGems), std::pair(before + 120, 10));
    EXPECT_EQ(storage().piggyBankDataPatch, -1);
}

TEST_F(PiggyBankManTest, APurchaseAnsweredWhenTheNextBankIsForSalePaysTheOneThatWasAskedFor) {
    const std::string sku = bank().getPiggyBankShopProductId();
    bank().addGems(120);
    cashier().delay = 1000;
    bank().crushPiggyBank();
    TestAdverts::skip(14 * kDay + 60);
    restart();
    bank().addGems(150);
    const int before = gems();
    (*IapManager::redelivery)(sku);
    EXPECT_EQ(std::pair(gems(), bank().storedGems), std::pair(before + 120, 150));
}

TEST_F(PiggyBankManTest, ALatePurchaseClosesThePopupAndTheArrivalGoesOn) {
    bank().addGems(120);
    bool goesOn = false;
    island.page().runChain({{"bank", [](auto&) {}}, {"next", [&](auto&) { goesOn = true; }}});
    dailies.openPiggyBank();
    (*IapManager::redelivery)(bank().getPiggyBankShopProductId());
    game.advance(1);
    EXPECT_TRUE(goesOn);
}

TEST_F(PiggyBankManTest, ALatePurchasePaysTheBankThatIsOverOnce) {
    bank().addGems(120);
    TestAdverts::skip(7 * kDay + 1);
    restart();
    ASSERT_FALSE(bank()._config);
    const int before = gems();
    for (int again = 0; again < 2; ++again) {
        bank().cliaimed(false);
        bank().claimGems();
        EXPECT_EQ(gems(), before + 120);
    }
}

TEST_F(PiggyBankManTest, ALatePurchasePaysWhatARemovedBankHeldOnce) {
    storage().updatePiggyBankData("old", {.storedGems = 30, .hasPopped = true, .reachedMax = true});
    restart();
    EXPECT_TRUE(bank().needDecreaseLevel);
    const int before = gems();
    for (int again = 0; again < 2; ++again) {
        island.enterAgain();
        bank().cliaimed(false);
        bank().claimGems();
        EXPECT_EQ(gems(), before + 30);
    }
}

}
