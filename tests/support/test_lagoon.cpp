#include "tests/support/test_lagoon.h"

#include "game/kitchen/board/map.h"
#include "game/levelentry/market.h"

using namespace zr;

TestGame::Options TestLagoon::options(int levelId, int upgradeLevel) {
    const auto prepare = [=] {
        reach(levelId)();
        for (MapMarketItemData& item : MapmarketController::getInstance()->IslandMarket.GetConfig("3")->items)
            item.CurrentLevel(upgradeLevel);
    };
    return {.level = engine::toText(levelId), .prepare = prepare};
}

void TestLagoon::play(const std::vector<Area>& taps) {
    for (const Area area : taps) {
        if (area == kBlender || area == kSecondBlender) game_.until([&] { return foodOn(area) > 0; }, 10);
        tapArea(area);
        game_.advance(0.45);
    }
}

int TestLagoon::foodOn(Area area) {
    for (const BasicAreaComponent* component : fsm().map->findAreaById(area)->areaComponents)
        if (component->currentOutput() > 0) return component->currentOutput();
    return 0;
}
