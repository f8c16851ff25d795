#include <gtest/gtest.h>

#include "game/levelentry/begin/level_begin_controller.h"
#include "game/levelentry/market_icon.h"
#include "game/state/economy/energy_man.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/progress/island_man.h"
#include "game/state/progress/rounds_man.h"
#include "tests/support/test_island.h"
#include "tests/support/test_level.h"
#include "tests/support/test_market.h"

using namespace zr;

namespace {

/// A new player, who has nothing but a finger and time.
class Journey : public testing::Test {
protected:
    static int coins() { return GameDataManager::GetCoinNumber(CoinType::CoinType1); }
    static int gems() { return GameDataManager::GetCoinNumber(CoinType::Diamond); }
    static int keys() { return FragmentMan::getInstance()->getFragmentCount(); }

    void enter(int slot) {
        TestIsland island(game);
        if (EnergyMan::getInstance()->isOutOfEnergy()) {
            engine::clock().utcMilliseconds += 3'600'000;
            game.advance(2);
        }
        island.tapSlot(slot);
        island.waitFor("LevelBeginController");
        game.advance(1.5);  // Start takes no tap at first
        game.tap("frame/start");
    }

    void cookAndReturn() {
        TestLevel{game}.win();
        game.advance(3);
        game.tap("frame/buttons/leave/continue");
        game.until([] { return TestGame::page() == "Main"; }, 15);
        game.waitForPage();
        game.advance(5);
        TestIsland{game}.closePopups();
    }

    void win(int slot, int newKeys = 1) {
        SCOPED_TRACE(slot);
        const int coinsBefore = coins(), keysBefore = keys();
        enter(slot);
        cookAndReturn();
        EXPECT_GT(coins(), coinsBefore);
        EXPECT_EQ(keys(), keysBefore + newKeys);
    }

    void openBox(int slot) {
        TestIsland island(game);
        const int before = gems();
        island.openBox(slot);
        island.closePopups();
        EXPECT_GT(gems(), before) << "box " << slot;
    }

    void upgrade(const std::string& name) {
        TestMarket market(game);
        const int before = coins(), level = market.item(name).CurrentLevel();
        market.enter();
        game.advance(3);  // new crates open
        market.buy(name);
        TestIsland{game}.closePopups();
        EXPECT_EQ(market.item(name).CurrentLevel(), level + 1);
        EXPECT_LT(coins(), before);
    }

    TestGame game;
};

TEST_F(Journey, ANewPlayerCooksAndShopsUpToTheDinersLastBox) {
    if (TestGame::page() == "Main") enter(1);
    cookAndReturn();
    ASSERT_EQ(keys(), 1);
    for (int slot = 2; slot <= 15 && !HasFailure(); ++slot) {
        if (slot == 3 || slot == 8) openBox(slot);
        ASSERT_EQ(TestMarket::data().IsUnlock(), slot > 4) << slot;
        if (slot == 5) upgrade("pan");
        if (slot == 11) win(slot, 0);  // its key lies on the second star
        win(slot);
    }
    openBox(16);
    EXPECT_TRUE(IslandMan::getInstance()->isAllFragLevelsCompleted());
    game.expectIdle();
}

}
