/*
 * Prepares a level on the second island with its market items at a chosen upgrade level, and plays
 * it by tapping areas in order.
 */
#include "tests/support/test_bakehouse.h"

#include "game/kitchen/board/map.h"
#include "game/levelentry/market.h"

using namespace zr;

TestGame::Options TestBakehouse::options(int levelId, int upgradeLevel) {
    const auto prepare = [=] {
        reach(levelId)();
        for (MapMarketItemData& item : MapmarketController::getInstance()->IslandMarket.GetConfig("2")->items)
            item.CurrentLevel(upgradeLevel);
    };
    return {.level = engine::toText(levelId), .prepare = prepare};
}

void TestBakehouse::play(const std::vector<Area>& taps) {
    for (const Area area : taps) {
        // A tap on an oven before its food is done would take nothing, so up to 10 seconds are
        // granted for it.
        if (area == kOven || area == kSecondOven) game_.until([&] { return foodOn(area) > 0; }, 10);
        tapArea(area);
        game_.advance(0.45);
    }
}

int TestBakehouse::foodOn(Area area) {
    // An area can have several components; the first with output decides the number.
    for (const BasicAreaComponent* component : fsm().map->findAreaById(area)->areaComponents)
        if (component->currentOutput() > 0) return component->currentOutput();
    return 0;
}
