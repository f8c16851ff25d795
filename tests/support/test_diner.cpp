/*
 * Prepares a diner level with its market items at a chosen upgrade level, and plays it by tapping
 * areas, restarting with boosts and waiting for cooking or guests.
 */
#include "tests/support/test_diner.h"

#include "game/kitchen/areas/cook_area_component.h"
#include "game/kitchen/board/map.h"
#include "game/level/customers/customer_man.h"
#include "game/levelentry/market.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/game_man.h"

using namespace zr;

TestGame::Options TestDiner::options(int upgradeLevel) {
    const auto prepare = [upgradeLevel] {
        reach(5141)();
        for (MapMarketItemData& item : MapmarketController::getInstance()->IslandMarket.GetConfig("5")->items)
            item.CurrentLevel(upgradeLevel);
    };
    return {.level = "5141", .prepare = prepare};
}

void TestDiner::play(std::initializer_list<Area> taps) {
    for (const Area area : taps) {
        tapArea(area);
        game_.advance(0.25);
    }
}

void TestDiner::restartWith(std::initializer_list<BoostType> boosts) {
    const auto man = BoostsMan::getInstance();
    // Boosts chosen earlier are dropped first, so the new run has just those of the list. One of
    // each is added before it is selected, so the player owns what is used.
    man->clearBoostInUse();
    for (const BoostType boost : boosts) {
        man->addBoost(boost, 1);
        man->setBoostInUse(boost, true);
    }
    EXPECT_TRUE(GameMan::getInstance()->restartLevel());
    game_.step();
    waitForPlay();
}

void TestDiner::waitForPhase(Area cooker, int phase) {
    // Only the first cooker of the area is watched; at throws if the area has none.
    const MapCookContent& content = *fsm().map->findAreaById(cooker)->cookers().at(0)->cookContent;
    game_.until([&] { return content.currentPhaseId == phase; }, 30);
}

void TestDiner::fillSpots() {
    // Patience is paused before the wait, otherwise the first guests could leave while the later
    // ones are still arriving.
    customers().pauseCustomerPatience();
    waitForOrders(4);
}
