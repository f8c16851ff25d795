/*
 * Prepares a level of this map with the market's items at one upgrade level, then plays it by
 * tapping areas in order. play() calls waitFor() before each tap and lets the game run on for 0.6
 * after it.
 */
#include "tests/support/test_wharf.h"

#include "game/kitchen/areas/cook_area_component.h"
#include "game/kitchen/board/map.h"
#include "game/levelentry/market.h"

using namespace zr;

TestGame::Options TestWharf::options(int levelId, int upgradeLevel) {
    // Copies its arguments, as it runs after options() has returned.
    const auto prepare = [=] {
        reach(levelId)();
        for (MapMarketItemData& item : MapmarketController::getInstance()->IslandMarket.GetConfig("4")->items)
            item.CurrentLevel(upgradeLevel);
    };
    return {.level = engine::toText(levelId), .prepare = prepare};
}

void TestWharf::play(const std::vector<Area>& taps) {
    for (const Area area : taps) {
        waitFor(area);
        tapArea(area);
        game_.advance(0.6);
    }
}

void TestWharf::waitFor(Area cooker) {
    // Takes the cookers one after another, each with its own limit of 10.
    for (const CookAreaComponent* component : fsm().map->findAreaById(cooker)->cookers())
        game_.until([&] { return component->cookContent->currentPhaseId != 0; }, 10);
}

void TestWharf::strikeGong() {
    // The gong belongs to the decoration, so it is found by name and not by an area id.
    game_.engine().tap(engine::find("DecorationParent")->findDeep("gong"));
    game_.advance(0.6);
}

int TestWharf::foodIn(Area area) {
    for (const BasicAreaComponent* component : fsm().map->findAreaById(area)->areaComponents)
        if (const int food = component->currentOutput(); food > 0) return food;
    return 0;
}
