/*
 * Pictures the lagoon's kitchen of fruit, blender and shaver, its market and its lessons. The busy
 * scene is produced by a function that takes the upgrade level, so three tours repeat the same
 * taps with different equipment. The lessons number their pictures as they go and end with a check
 * that guests can be served.
 */
#include "game/level/customers/customer_man.h"
#include "tests/playtest/tour.h"
#include "tests/support/island/test_island.h"
#include "tests/support/island/test_market.h"
#include "tests/support/level/test_guide.h"
#include "tests/support/level/test_restaurant.h"

namespace playtest {
namespace {

using enum TestLagoon::Area;

const Tour opening("lagoon-new", TestLagoon::options(3021), [](TestGame& game, const Snap& snap) {
    TestLagoon lagoon(game);
    lagoon.play({kMango, kMango});
    snap("lagoon-new");
});

/// Four guests, a cone in the cup, a juice ready, another in the making, and the shaver at work.
Tour busy(const std::string& name, int upgradeLevel) {
    // The name is used for the tour and for its only picture, and is copied because the function
    // runs later.
    return Tour(name, TestLagoon::options(3101, upgradeLevel), [name](TestGame& game, const Snap& snap) {
        TestLagoon lagoon(game);
        lagoon.fillSpots();
        lagoon.play({kShaver, kCherry, kBlueberry, kMango, kBlueberry, kBlender});
        // Gives the blender time to finish the first juice before the fruit for the second goes
        // in.
        game.advance(2);
        lagoon.play({kMango, kCherry, kShaver});
        snap(name);
    });
}
const Tour busyTours[] = {busy("lagoon-busy", 0), busy("lagoon-pearl", 1), busy("lagoon-gold", 2)};

void shop(TestGame& game, const Snap& snap) {
    TestIsland island(game);
    TestMarket market(game, "3");
    // Funds and levels come before entering, so the shelves show them.
    market.have(1480, 25);
    market.mixLevels();
    market.enter();
    game.advance(1);
    snap("lagoon-market");
    // The literals become strings here so that they can be joined to the names of the pictures
    // with a plus.
    for (const std::string item : {"blender", "violet", "ice"}) {
        market.look(item);
        snap("lagoon-market-" + item);
        game.back();
        // Without this wait the next round could look for an item before the shelves are back.
        market.waitForShelves();
    }
}
const Tour shopping("lagoon-market", {.page = "Main", .prepare = TestIsland::wonUpTo(128)}, shop);

/// Each step of the lesson in which a dish arrives. Afterwards guests come, and are served.
Tour lesson(const std::string& dish, int level) {
    return Tour("lagoon-lesson-" + dish, TestRestaurant::withLessons(level), [dish](TestGame& game, const Snap& snap) {
        int step = 0;
        TestGuide::followLesson(game, [&] { snap(engine::concat("lagoon-lesson-", dish, "-", ++step)); });
        // Guests are served only after the lesson is over, and the check below fails if fewer than
        // three were.
        TestLevel(game).cookUntil([] { return TestLevel::customers().getCustomerSuccessCount() >= 3; });
        EXPECT_GE(TestLevel::customers().getCustomerSuccessCount(), 3);
    });
}

const Tour lessons[] = {lesson("juice", 3011), lesson("pour", 3021), lesson("snow", 3041), lesson("cone", 3071)};

}
}
