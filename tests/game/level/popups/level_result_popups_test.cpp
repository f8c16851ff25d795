#include "game/level/customers/customer_man.h"
#include "game/level/popups/popup_bill_win.h"
#include "game/level/popups/popup_level_lost.h"
#include "game/levelentry/begin/boost_controller.h"
#include "game/levelentry/begin/level_begin_controller.h"
#include "game/retention/piggybank/piggy_bank_man.h"
#include "game/sound/sound_log.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/economy/coin_man.h"
#include "game/state/economy/energy_man.h"
#include "game/state/game_man.h"
#include "game/state/game_world.h"
#include "game/state/progress/island_man.h"
#include "game/tutorials/guide/guider_man.h"
#include "game/ui/popup/popup_window_factory.h"
#include "tests/support/level/test_level.h"
#include "tests/support/services/test_adverts.h"
#include "tests/support/services/test_offers.h"

using namespace zr;
using namespace test_offers;

namespace {

int coins() { return GameDataManager::GetCoinNumberActual(CoinType::CoinType1); }
int energy() { return EnergyMan::getInstance()->getEnergy(); }
EnterMainSceneReason reason() { return GameWorld::getInstance()->enterMainSceneReason; }

struct InLevel : TestGame {
    TestLevel level{*this};

    explicit InLevel(int id) : TestGame({.level = engine::toText(id), .prepare = TestLevel::reach(id)}) {
        finishOfferLessons();
    }
    Ref<PopupBillWin> showWin(int levelId, const LevelResult& result) {
        const auto popup = PopupWindow::PopupWindowFactory::Create<PopupBillWin>();
        popup->InitWith(IslandMan::getInstance()->getLevelConfig(levelId), result);
        popup->Show();
        until([] { return isOpen("PopupBillWin"); }, 1);
        return popup;
    }
    Ref<PopupLevelLost> lose() {
        level.lose();
        return engine::findFirst<PopupLevelLost>();
    }
    Ref<LevelBeginController> retry() {
        tap("frame/retry");
        until([] { return isOpen("LevelBeginController"); }, 1);
        advance(1);
        return engine::findFirst<LevelBeginController>();
    }
    void expectMainPage() {
        until([] { return page() == "Main"; }, 15);
        expectIdle();
    }
};

}

TEST(PopupBillWin, CountsUpToWhatWasWonAndShowsTheKeyOrTheGems) {
    InLevel game(5011);
    Timer::getInstance()->pause();
    const struct {
        int level;
        LevelResult result;
        bool doubleProfit;
        const char* first;
        bool key, gems;
    } cases[] = {{5011, {.rewardCoins = 90, .rewardFragment = 1}, false, "90", true, false},
                 {5011, {.comboScore = 35, .rewardCoins = 135, .rewardDiamond = 2}, false, "100", false, false},
                 {5012, {.rewardCoins = 100, .rewardDiamond = 1}, true, "50", false, true},
                 {5012, {.comboScore = 8, .rewardCoins = 100}, true, "46", false, false}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.first);
        BoostsMan::getInstance()->setBoostInUse(BoostType::DOUBLE_PROFIT, c.doubleProfit);
        const auto popup = game.showWin(c.level, c.result);
        EXPECT_EQ(popup->GoldText->text(), c.first);
        EXPECT_EQ(popup->Key->isActive(), c.key);
        EXPECT_EQ(popup->Diamond->isActive(), c.gems);
        EXPECT_FALSE(popup->doubleCoin->isActive()) << "no video is ready";
        game.advance(6);
        EXPECT_EQ(popup->GoldText->text(), engine::toText(c.result.rewardCoins));
        EXPECT_FALSE(popup->flyCoin->isActive() || popup->ComboText->object()->isActive());
        engine::destroy(popup->object());
        game.step();
    }
}

TEST(PopupBillWin, LeavesForTheMapOnce) {
    InLevel game(5011);
    game.level.win();
    const auto popup = engine::findFirst<PopupBillWin>();
    int leaves = 0;
    popup->CloseAction = [&, leave = popup->CloseAction] {
        ++leaves;
        leave();
    };
    game.advance(1);
    game.engine().tap(popup->CloseBut);
    game.back();
    EXPECT_EQ(leaves, 1);
    EXPECT_EQ(reason(), EnterMainSceneReason::success);
    game.expectMainPage();
}

TEST(PopupBillWin, AVideoDoublesTheCoinsEvenWhileTheComboStillCounts) {
    InLevel game(5011);
    Timer::getInstance()->pause();
    makeVideosReady();
    TestAdverts adverts(game);
    const auto popup = game.showWin(5011, {.comboScore = 30, .rewardCoins = 40});
    int leaves = 0;
    popup->CloseAction = [&] { ++leaves; };
    const int before = coins();
    game.advance(0.6);
    for (const bool watchedToTheEnd : {false, true}) {
        EXPECT_EQ(coins(), before);
        game.engine().tap(popup->doubleCoin);
        watchedToTheEnd ? adverts.watch() : adverts.cancel();
        makeVideosReady();
    }
    game.back();
    EXPECT_EQ(leaves, 0) << "the coins fly first";
    for (int shown = 0, frame = 0; frame < 300; ++frame) {
        game.step();
        ASSERT_GE(engine::parseInt(popup->GoldText->text()),
                  std::exchange(shown, engine::parseInt(popup->GoldText->text())));
    }
    EXPECT_EQ(popup->GoldText->text(), "80");
    EXPECT_EQ(coins(), before + 40);
    EXPECT_EQ(CoinMan::getInstance()->nCoinForLastLevel, 40);
    EXPECT_EQ(leaves, 1);
}

TEST(PopupBillWin, AVideoPaysAlsoWhenItEndsAfterThePlayerHasLeft) {
    InLevel game(5011);
    makeVideosReady();
    TestAdverts adverts(game);
    game.level.win();
    game.advance(1);
    const int won = CoinMan::getInstance()->nCoinForLastLevel;
    game.tap("frame/buttons/double");
    game.back();
    game.expectMainPage();
    const int before = coins();
    adverts.watch();
    EXPECT_EQ(coins(), before + won);
}

TEST(PopupLevelLost, SaysWhy) {
    const struct {
        int level;
        const char *score, *reason;
        bool rule;
    } cases[] = {{5011, "<color=#D52820>0</color>/90", "No customers left!\nWe were 90 short", false},
                 {5013, "<color=#D52820>0</color>/160", "Time ran out!\nWe were 160 short", false},
                 {5033, "<color=#D52820>0</color>/320", "A customer left!", true}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.level);
        InLevel game(c.level);
        const auto popup = game.lose();
        EXPECT_EQ(popup->needScoreText->text(), c.score);
        EXPECT_TRUE(popup->reasonText->text().starts_with(c.reason)) << popup->reasonText->text();
        EXPECT_EQ(popup->Target2->isActive(), c.rule);
        EXPECT_FALSE(popup->UpgradeButton->isActive());
        game.back();
        EXPECT_EQ(reason(), EnterMainSceneReason::fail);
        game.expectMainPage();
    }
}

TEST(PopupLevelLost, ARetryCostsOneEnergyAndItsBoostsOnce) {
    InLevel game(5121);
    setBoosts(BoostType::SUPER_COOK, 2);
    BoostsMan::getInstance()->setBoostInUse(BoostType::SUPER_COOK, true);  // ends with the lost run
    const auto lost = game.lose();
    const int before = energy();
    PiggyBankMan::getInstance()->lastStoredGems = -1;
    game.tap("frame/retry");
    engine::click(lost->Retry);
    engine::click(lost->CloseBut);
    game.advance(1.5);
    const auto begin = engine::findFirst<LevelBeginController>();
    game.engine().tap(begin->ndSuperCook->object());
    TSLibraryVestaSound::SoundGlobalSetting::Instance()->soundLog = true;
    game.tap("frame/start");
    engine::click(begin->StartBtn);
    begin->EscapeEvent();
    game.level.waitForPlay();
    EXPECT_TRUE(game.engine().hasLogged("BGM_Map5")) << "the sad tune plays on";
    EXPECT_EQ(energy(), before - 1);
    EXPECT_EQ(BoostsMan::getInstance()->getBoostCount(BoostType::SUPER_COOK), 1);
    EXPECT_TRUE(BoostsMan::getInstance()->isBoostInUse(BoostType::SUPER_COOK));
    EXPECT_EQ(PiggyBankMan::getInstance()->lastStoredGems, 0) << "piggy bank and events hear of the new try";
}

TEST(PopupLevelLost, ARetryThatIsCalledOffOrLacksEnergyLeadsToTheMapAndCostsNothing) {
    for (const bool hasEnergy : {true, false}) {
        SCOPED_TRACE(hasEnergy);
        InLevel game(5121);
        setBoosts(BoostType::SUPER_COOK, 2);
        game.lose();
        if (!hasEnergy) EnergyMan::getInstance()->decEnergy(energy());
        const int before = energy();
        game.engine().tap(game.retry()->ndSuperCook->object());
        if (hasEnergy) {
            game.back();
        } else {
            game.tap("frame/start");
            game.until([&] { return game.isOpen("PopupPower"); }, 1);
            game.tap("frame/energy/close");
        }
        EXPECT_EQ(reason(), EnterMainSceneReason::fail) << "the coins of the loss are still to be shown";
        game.expectMainPage();
        EXPECT_EQ(energy(), before);
        EXPECT_EQ(BoostsMan::getInstance()->getBoostCount(BoostType::SUPER_COOK), 2);
    }
}

TEST(PopupLevelLost, ItsCoinsShowAlsoWhenTheNextTryIsQuit) {
    InLevel game(5121);
    game.level.cookUntil([] { return TestLevel::customers().getCustomerSuccessCount() > 0; });
    game.lose();
    EXPECT_GT(coins(), 0);
    game.retry();
    game.tap("frame/start");
    game.level.waitForPlay();
    game.advance(1);
    game.back();
    game.until([&] { return game.isOpen("PopupPause"); }, 1);
    game.tap("frame/exit");
    game.until([&] { return game.isOpen("PopupLostPower"); }, 1);
    game.tap("frame/leave");
    game.expectMainPage();
    game.until([] { return GameDataManager::GetCoinNumber(CoinType::CoinType1) == coins(); }, 10);
}

TEST(PopupLevelLost, ClosingItsMarketLeadsToTheMap) {
    InLevel game(5051);
    GuiderMan::getInstance()->saveStep(GuiderStep::UPGRADE_FOOD);
    game.lose();
    game.tap("frame/upgrade");
    game.until([&] { return game.isOpen("MarketUIView"); }, 2);
    game.back();
    EXPECT_EQ(reason(), EnterMainSceneReason::upgrade);
    game.expectMainPage();
    EXPECT_EQ(GameMan::getInstance()->lastLevelId, "5051");
}
