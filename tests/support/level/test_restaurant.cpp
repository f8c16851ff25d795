/*
 * Lets a test name its own taps and look into single areas and cookers. `options` builds the save
 * and the market upgrades before the game starts; afterwards `play` waits for an area, taps it and
 * lets the food land. The waiting methods read the cookers of the running level, so they need one.
 */
#include "tests/support/level/test_restaurant.h"

#include "game/kitchen/areas/cook_area_component.h"
#include "game/kitchen/board/map.h"
#include "game/level/customers/customer_man.h"
#include "game/levelentry/market.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/game_man.h"

using namespace zr;

TestGame::Options TestRestaurant::options(int levelId, int upgradeLevel) {
    // `reach` goes first, as it sets up the save that the upgrades belong to. Items that unlock
    // after `levelId` keep the level they have.
    const auto prepare = [=] {
        reach(levelId)();
        const std::string map = engine::toText(levelId / 1000);
        for (MapMarketItemData& item : MapmarketController::getInstance()->IslandMarket.GetConfig(map)->items)
            if (item.unlockLevelId <= levelId) item.CurrentLevel(upgradeLevel);
    };
    return {.level = engine::toText(levelId), .prepare = prepare};
}

TestGame::Options TestRestaurant::withLessons(int levelId, int upgradeLevel) {
    TestGame::Options start = options(levelId, upgradeLevel);
    start.lessons = true;
    return start;
}

MapSupplyArea& TestRestaurant::area(int id) {
    MapSupplyArea* found = fsm().map->findAreaById(id);
    if (!found) throw std::runtime_error(engine::concat("area ", id, " is not open"));
    return *found;
}

int TestRestaurant::foodIn(int areaId) {
    // The first component with a positive output decides; the others are not asked.
    for (const BasicAreaComponent* component : area(areaId).areaComponents)
        if (const int food = component->currentOutput(); food > 0) return food;
    return 0;
}

void TestRestaurant::play(const std::vector<int>& taps) {
    for (const int areaId : taps) {
        // Waiting comes before the tap, so what the last tap sets cooking is still at work when
        // `play` returns.
        waitFor(areaId);
        tapArea(areaId);
        game_.advance(landing_);
    }
}

void TestRestaurant::waitFor(int cooker) {
    // Phase 0 means still cooking. An area without cookers passes at once, which lets `play` take
    // trays and ingredients too.
    const auto isAtWork = [](const CookAreaComponent* row) { return row->cookContent->currentPhaseId == 0; };
    game_.until([&] { return std::ranges::none_of(area(cooker).cookers(), isAtWork); }, 10);
}

void TestRestaurant::waitForPhase(int cooker, int phase) {
    // Watches the first cooker of the area only.
    const MapCookContent& content = *area(cooker).cookers().at(0)->cookContent;
    game_.until([&] { return content.currentPhaseId == phase; }, 30);
}

void TestRestaurant::throwAway(int areaId) {
    // No pause between the two, since a throw needs them in quick succession; `play` would put a
    // landing in between.
    tapArea(areaId);
    tapArea(areaId);
    game_.advance(landing_);
}

void TestRestaurant::restartWith(const std::vector<BoostType>& boosts) {
    const auto man = BoostsMan::getInstance();
    man->clearBoostInUse();
    for (const BoostType boost : boosts) {
        // One piece is added before it is put in use, so the boost does not depend on what the
        // player owns.
        man->addBoost(boost, 1);
        man->setBoostInUse(boost, true);
    }
    EXPECT_TRUE(GameMan::getInstance()->restartLevel());
    // `waitForPlay` is content with any level that plays, so a frame passes before it looks.
    game_.step();
    waitForPlay();
}

void TestRestaurant::fillSpots() {
    // Stopped first, so that early guests do not lose patience while the fourth is awaited.
    customers().pauseCustomerPatience();
    waitForOrders(4);
}

void TestWharf::strikeGong() {
    game_.engine().tap(engine::find("DecorationParent")->findDeep("gong"));
    game_.advance(0.6);
}
