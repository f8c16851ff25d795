/*
 * Sets up money and upgrade levels for a market and works its shelves by taps. Call enter() first:
 * view() and the methods that tap items look up the open MarketUIView. Buying goes through an
 * item's upgrade popup and returns to the shelves, while askForGems stops at the shortfall popup.
 */
#include "tests/support/island/test_market.h"

#include "game/levelentry/market_icon.h"
#include "game/state/economy/game_data_manager.h"
#include "tests/support/island/test_island.h"
#include "tests/support/services/test_offers.h"
#include "tests/support/test_features.h"

using namespace zr;

// Coins are kept in two numbers, and both are set so that they agree.
void TestMarket::have(int coins, int gems) {
    GameDataManager::SetCoinNumber(coins, CoinType::CoinType1);
    GameDataManager::SetCoinNumberActual(coins, CoinType::CoinType1);
    test_offers::setGems(gems);
}

void TestMarket::makeVideoReady() { offerVideos({RewardAdPlace::LEAVE_UPGRADE_REWARD}); }

// Throws on an unknown name, so a misspelt item fails here and not later.
MapMarketItemData& TestMarket::item(const std::string& name) const {
    for (MapMarketItemData& item : data().items)
        if (item.name == name) return item;
    throw std::runtime_error("the market does not sell " + name);
}

// The levels run 1, 2, 0, 1, 2, 0 along the items.
void TestMarket::mixLevels() const {
    int place = 0;
    for (MapMarketItemData& item : data().items) item.CurrentLevel(++place % 3);
}

MarketUIViewItem& TestMarket::view(const std::string& name) {
    return *page()->rowParent->findDeep(name)->get<MarketUIViewItem>();
}

void TestMarket::enter() {
    const auto building = TestIsland::island().GetMap(map_);
    TestIsland::page().Move2Target(building->object()->position(), 0);
    game_.advance(0.1);
    // The building is tapped on `maxLevel` when its `build` node is hidden.
    game_.engine().tap(building->build->activeSelf() ? building->build : building->maxLevel);
    waitForShelves();
}

void TestMarket::waitFor(const std::string& popup) {
    game_.until([&] { return TestGame::isOpen(popup); }, 5);
}

void TestMarket::waitForShelves() {
    game_.until([] { return TestGame::isOpen("MarketUIView") && MarketUIView::getTopWindow() == page(); }, 5);
    game_.advance(0.5);
}

void TestMarket::look(const std::string& name) {
    game_.engine().tap(view(name).object());
    waitFor("MarketItemUpgradeViewPopup");
}

void TestMarket::askForGems(const std::string& name) {
    look(name);
    game_.tap("frame/buy");
    waitFor("MarketNotEnoughCoin");
    game_.advance(0.1);
}

void TestMarket::buy(const std::string& name) {
    look(name);
    game_.tap("frame/buy");
    waitForShelves();
}
