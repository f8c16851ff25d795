/*
 * Brings the game to a level of this map and taps through its areas by id. The options carry a
 * function that prepares level and market. play() calls waitFor() before each tap, so a list of
 * areas needs no times.
 */
#include "tests/support/test_porch.h"

#include "game/kitchen/areas/cook_area_component.h"
#include "game/kitchen/board/map.h"
#include "game/levelentry/market.h"

using namespace zr;

TestGame::Options TestPorch::options(int levelId, int upgradeLevel) {
    const auto prepare = [=] {
        reach(levelId)();
        MapmarketController::getInstance()->UnlockMap("1");
        for (MapMarketItemData& item : MapmarketController::getInstance()->IslandMarket.find("1")->items)
            item.CurrentLevel(upgradeLevel);
    };
    return {.level = engine::toText(levelId), .prepare = prepare};
}

void TestPorch::play(const std::vector<Area>& taps) {
    for (const Area area : taps) {
        waitFor(area);
        tapArea(area);
        game_.advance(0.45);  // too slow for a double tap
    }
}

// All cookers of the area must be out of phase 0 at the same moment; an area without cookers meets
// this from the start.
void TestPorch::waitFor(Area cooker) {
    const auto cookers = fsm().map->findAreaById(cooker)->cookers();
    const auto isAtWork = [](const CookAreaComponent* row) { return row->cookContent->currentPhaseId == 0; };
    game_.until([&] { return std::ranges::none_of(cookers, isAtWork); }, 10);
}

// The first component with an output above 0 decides, so further food in the same area goes
// unseen.
int TestPorch::foodIn(Area area) {
    for (const BasicAreaComponent* component : fsm().map->findAreaById(area)->areaComponents)
        if (const int food = component->currentOutput(); food > 0) return food;
    return 0;
}
