#include <gtest/gtest.h>

#include "game/config/tables/shop.h"
#include "game/monetisation/billing/store_manager.h"
#include "game/retention/wheel/turn_table_control.h"
#include "game/sound/sound_log.h"
#include "game/state/economy/energy_man.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/progress/island_man.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/state/save/storage_man.h"
#include "game/ui/hud/common_ui.h"
#include "tests/support/island/test_dailies.h"
#include "tests/support/island/test_island.h"
#include "tests/support/island/test_market.h"
#include "tests/support/services/test_adverts.h"
#include "tests/support/table_overlay.h"

using namespace zr;

namespace {

constexpr int kDay = 24 * 60 * 60;
const char *kThreeGems = "50501", *kCoins = "50502", *kEnergy = "50503", *kTwentyGems = "50506";

TurnTableSaveData today() { return StorageMan::getInstance()->getTurnTableData(); }
int gems() { return GameDataManager::GetCoinNumberActual(CoinType::Diamond); }
int coins() { return GameDataManager::GetCoinNumberActual(CoinType::CoinType1); }

/// A wheel on which only `prize`, a row of the reward table, can be won.
struct RiggedWheel {
    explicit RiggedWheel(const std::string& prize, int rows = 6)
        : game(TestDailies::regular([=, this] { rig(prize, rows); })) {
        TestMarket::have(2000, 0);
    }
    void rig(const std::string& prize, int count) const {
        std::vector<TurnTableConfigTemplate> rows(count, {.zoom = 1, .reward = kThreeGems});
        rows[3] = {"", 1, prize, 1, 1, 1, 1};
        for (int i = 0; i < count; ++i) rows[i].key = engine::toText(i + 1);
        tables.write<TurnTableConfigTemplateByte>(rows);
        tables.use();
    }
    TableOverlay tables;
    TestGame game;
    TestIsland island{game};
    TestDailies dailies{game};
};

struct TurnTableUIViewTest : testing::Test, RiggedWheel {
    TurnTableUIViewTest() : RiggedWheel(kTwentyGems) {}
};

TEST_F(TurnTableUIViewTest, StopsOnWhatItPaysAndTheLastPriceRepeatsUntilTheSpinsAreUsed) {
    TurnTableUIView& wheel = dailies.openWheel();
    int spins = 0;
    for (const auto& [button, coinsLeft] :
         {std::pair("free", 2000), {"coinBtn", 1700}, {"coinBtn", 1100}, {"coinBtn", 200}}) {
        game.tap(engine::concat("frame/", button));
        dailies.waitForPrize();
        const auto below = std::ranges::min(wheel.items, {}, [&](const auto& item) {
            return (item.icon->position() - wheel.pointer->position()).length();
        });
        EXPECT_EQ(below.count->text(), "20");
        dailies.takePrize();
        EXPECT_EQ(gems(), 20 * ++spins);
        EXPECT_EQ(GameDataManager::GetCoinNumber(CoinType::Diamond), gems());
        EXPECT_EQ(coins(), coinsLeft);
    }
    EXPECT_FALSE(wheel.coinBtn->isActive() || wheel.freePlayBtn->isActive());
    EXPECT_EQ(LuckyWheel::coinPrice({.coinToPlayInOneDay = 7}), 900);
}

TEST_F(TurnTableUIViewTest, ClicksWhileItTurns) {
    dailies.openWheel();
    TSLibraryVestaSound::SoundGlobalSetting::Instance()->soundLog = true;
    game.tap("frame/free");
    dailies.waitForPrize();
    const auto isClick = [](const auto& line) { return line.text.find("Common_TurnTable_Run") != line.text.npos; };
    EXPECT_GE(std::ranges::count_if(game.engine().log(), isClick), 10);
}

TEST_F(TurnTableUIViewTest, TakesNoInputFromPayingUntilThePrizeIsTaken) {
    dailies.openWheel();
    for (const char* button : {"frame/coinBtn", "frame/coinBtn", "frame/free", "frame/close"}) game.tap(button);
    game.back();
    game.advance(4);
    game.back();
    game.tap("frame/close");
    dailies.waitForPrize();
    game.back();
    game.advance(4);
    EXPECT_TRUE(TestGame::isOpen("TurnTableUIView"));
    EXPECT_EQ(today().totalPlaycoutInOneDay, 1);
    EXPECT_EQ(std::pair(coins(), gems()), std::pair(1700, 20));
    game.back();
    game.advance(1);
    EXPECT_FALSE(TestGame::isOpen("TurnTableUIView"));
}

TEST_F(TurnTableUIViewTest, ASpinThatIsCutOffKeepsItsPrize) {
    dailies.openWheel();
    game.tap("frame/free");
    game.advance(2);
    PlayerPrefsEx::Save();  // as on the way into the background
    game.kill();
    island.closePopups();
    EXPECT_EQ(gems(), 20);
    EXPECT_FALSE(dailies.spinFreeWheel());
}

TEST_F(TurnTableUIViewTest, VideosSpinAfterTheFreeSpinAndRestBetween) {
    TestAdverts adverts(game);
    TurnTableUIView& wheel = dailies.openWheel();
    EXPECT_FALSE(wheel.ad2PlayBtn->isActive());
    game.tap("frame/free");
    dailies.takePrize();
    game.tap("frame/video");
    adverts.cancel();
    game.advance(3);
    EXPECT_EQ(gems(), 20);

    StorageMan::getInstance()->getTurnTableData().coinToPlayInOneDay = 3;
    for (int video = 1; video <= 4; ++video) {
        EXPECT_TRUE(TurnTableControl::IsOpen());
        game.tap("frame/video");
        adverts.watch();
        dailies.takePrize();
        EXPECT_EQ(gems(), 20 + 20 * video);
        EXPECT_FALSE(wheel.ad2PlayBtn->isActive());
        EXPECT_EQ(wheel.timeCountBtn->isActive(), video < 4);
        game.advance(61);
    }
    EXPECT_TRUE(wheel.tipMask->isActive());
    dailies.close();
    EXPECT_FALSE((*CommonUI::Instance)->turnTableBtn->activeSelf());
}

TEST_F(TurnTableUIViewTest, TooFewCoinsLeadToTheOfferOfFreeOnes) {
    TestAdverts adverts(game);
    TestMarket::have(299, 0);
    dailies.openWheel();
    game.tap("frame/coinBtn");
    EXPECT_EQ(today().totalPlaycoutInOneDay, 0);
    dailies.close();
    EXPECT_TRUE(TestGame::isOpen("PopupDiamond"));
}

TEST_F(TurnTableUIViewTest, AnotherDateBringsTheFreeSpinBack) {
    TurnTableUIView& wheel = dailies.openWheel();
    const int toMidnight = int(engine::clock().nextLocalMidnight() - engine::clock().utcSeconds());
    for (const auto& [seconds, isNewDay] : {std::pair(toMidnight - 300, false),
                                            {600, true},
                                            {31 * kDay, true},
                                            {-120, false},
                                            {-600, false},  // the clock was set back
                                            {7 * kDay, true}}) {
        if (wheel.freePlayBtn->isActive()) {
            game.tap("frame/free");
            dailies.takePrize();
        }
        TestAdverts::skip(seconds);
        game.advance(1.1);
        EXPECT_EQ(wheel.freePlayBtn->isActive(), isNewDay) << seconds;
    }
}

TEST(TurnTableUIView, TakesAndPaysTheCoinsOfTheHighestIsland) {
    RiggedWheel wheel(kCoins);
    storage().updateMapUnlockOrderForUpgradeData("3");
    ASSERT_EQ(IslandMan::getInstance()->getMaxIslandId(), 2);
    GameDataManager::SetCoinNumber(500, CoinType::CoinType1, 2);
    GameDataManager::SetCoinNumberActual(500, CoinType::CoinType1, 2);
    wheel.dailies.openWheel();
    wheel.game.tap("frame/coinBtn");
    wheel.dailies.takePrize();
    for (const auto& [island, count] : {std::pair(1, 2000), {2, 600}}) {
        EXPECT_EQ(GameDataManager::GetCoinNumber(CoinType::CoinType1, island), count);
        EXPECT_EQ(GameDataManager::GetCoinNumberActual(CoinType::CoinType1, island), count);
    }
}

TEST(TurnTableUIView, UsesTheFirstSixRowsAndDoesNotSpinWithFewer) {
    {
        RiggedWheel seven(kEnergy, 7);
        EXPECT_TRUE(seven.dailies.spinFreeWheel());
        EXPECT_TRUE(EnergyMan::getInstance()->isUnlimitedEnergy());
    }
    RiggedWheel five(kEnergy, 5);
    const TurnTableUIView& wheel = five.dailies.openWheel();
    EXPECT_FALSE(wheel.freePlayBtn->isActive() || wheel.coinBtn->isActive());
    EXPECT_TRUE(five.game.engine().hasLogged("奖励结果的数量不为6"));
}

TEST(LuckyWheel, KeepsItsPrizesUntilASpinAndWeighsThemByThePlayer) {
    TestGame game(TestDailies::regular());
    const auto order = LuckyWheel::GenerateRewards().keys();
    game.restart();
    EXPECT_EQ(LuckyWheel::GenerateRewards().keys(), order);
    LuckyWheel::spin(LuckyWheel::Payment::Free);
    EXPECT_NE(LuckyWheel::GenerateRewards().keys(), order);
    PlayerPrefsEx::SetString("Turntable_DicSave", "");
    EXPECT_EQ(LuckyWheel::GenerateRewards().size(), 6u) << "a lost set is drawn anew";

    LuckyWheel::Prizes inTableOrder;
    for (int kind = 0; kind < 6; ++kind) inTableOrder.set(kind, {});
    const struct {
        bool isFirst;
        float dollars;
        double chance;
        int slot, firstSum;
    } cases[] = {{true, 0, 0, 2, 0},       {true, 0, 1, 5, 0},       {false, 0, 0.295, 0, 30},
                 {false, 0, 0.305, 1, 30}, {false, 5, 0.295, 1, 28}, {false, 200, 0, 0, 26}};
    for (const auto& c : cases) {
        StoreManager::getInstance()->storeSavedData.accumulatedPaymentUS = c.dollars;
        game.engine().chance({c.chance});
        const LuckyWheel::Draw draw = LuckyWheel::GetRandomByWeight(inTableOrder, c.isFirst);
        EXPECT_EQ(std::pair(draw.slot, draw.sums[0]), std::pair(c.slot, c.firstSum)) << c.dollars << " " << c.chance;
    }
}

}
