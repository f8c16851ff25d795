#pragma once
#include "game/levelentry/market.h"
#include "game/levelentry/market/market_ui_view.h"
#include "game/levelentry/market/market_ui_view_item.h"
#include "tests/support/test_game.h"

/// A player in a restaurant's market, the diner's unless said. Items go by their names in the upgrade table.
///
///     TestGame game({.page = "Main", .prepare = TestIsland::wonUpTo(7)});
///     TestMarket market(game);
///     market.enter();
///     market.buy("pan");
class TestMarket {
public:
    explicit TestMarket(TestGame& game, std::string map = "5") : game_(game), map_(std::move(map)) {}

    static void have(int coins, int gems);
    static void makeVideoReady();
    zr::MapMarketConfig& data() const { return *zr::MapmarketController::getInstance()->IslandMarket.find(map_); }
    zr::MapMarketItemData& item(const std::string& name) const;
    void mixLevels() const;  ///< items of all three levels stand side by side
    static Ref<zr::MarketUIView> page() { return engine::findFirst<zr::MarketUIView>(); }
    static zr::MarketUIViewItem& view(const std::string& name);

    void enter();  ///< by its building on the map
    void waitFor(const std::string& popup);
    void waitForShelves();                     ///< until no popup covers them and all crates that can open have
    void look(const std::string& name);        ///< until its upgrade popup is open
    void askForGems(const std::string& name);  ///< tries to buy it, until the shortfall popup is open
    void buy(const std::string& name);         ///< with coins

private:
    TestGame& game_;
    std::string map_;
};
