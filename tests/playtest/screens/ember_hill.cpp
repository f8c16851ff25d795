/*
 * Plays a kitchen of dough, boards and two ovens into chosen states and takes a named picture of
 * each. A Tour pairs a name and starting options with a function that receives the running game
 * and the snap callback. The crowded scene comes from one shared helper, so its pictures can be
 * compared across levels and upgrades. The market and the lessons have functions of their own, and
 * the lessons also check that guests can be served afterwards.
 */
#include "game/level/customers/customer_man.h"
#include "tests/playtest/tour.h"
#include "tests/support/island/test_island.h"
#include "tests/support/island/test_market.h"
#include "tests/support/level/test_guide.h"
#include "tests/support/level/test_restaurant.h"

namespace playtest {
namespace {

using enum TestBakehouse::Area;

/// Four guests, a dish on each plate, a pizza baked, a calzone in the other oven, and work on both boards.
void getBusy(TestBakehouse& bakehouse) {
    // The guests come first. The three lists then run in order, each going on from what the one
    // before left on the boards and plates, so a tap added or dropped here changes what the later
    // ones act on.
    bakehouse.fillSpots();
    bakehouse.play({kDough, kBoard, kSauce, kCheese, kBoard, kDough, kBoard, kOil, kBoard, kOven, kSecondOven, kBasil});
    bakehouse.play({kDough, kBoard, kSauce, kCheese, kMushrooms, kBoard, kDough, kBoard, kHam, kBoard, kBoard});
    // Ends on the toppings, without another tap on a board or an oven, which leaves the work lying
    // there for the picture.
    bakehouse.play({kDough, kDough, kBoard, kSecondBoard, kSauce, kCheese, kMushrooms, kHam});
}

const Tour opening("ember-new", TestBakehouse::options(2021), [](TestGame& game, const Snap& snap) {
    TestBakehouse bakehouse(game);
    game.advance(0.9);
    snap("ember-new");
});

// Nothing is tapped during the 9 seconds between the two pictures, so the food left in the ovens
// goes on to burn.
const Tour busy("ember-busy", TestBakehouse::options(), [](TestGame& game, const Snap& snap) {
    TestBakehouse bakehouse(game);
    getBusy(bakehouse);
    snap("ember-busy");
    game.advance(9);
    snap("ember-burning");
});

const Tour upgraded("ember-upgraded", TestBakehouse::options(2402, 2), [](TestGame& game, const Snap& snap) {
    TestBakehouse bakehouse(game);
    getBusy(bakehouse);
    snap("ember-upgraded");
});

const Tour superCook("ember-super-cook", TestBakehouse::options(2401, 1), [](TestGame& game, const Snap& snap) {
    TestBakehouse bakehouse(game);
    // The restart has to come before the taps, because the dishes are laid out in the restarted
    // level.
    bakehouse.restartWith({zr::BoostType::SUPER_COOK});
    bakehouse.play({kDough, kBoard, kSauce, kCheese, kBoard, kDough, kBoard, kOil, kDough});
    snap("ember-super-cook");
});

void shop(TestGame& game, const Snap& snap) {
    TestIsland island(game);
    TestMarket market(game, "2");
    // Funds and item levels are set before entering, so the market opens with them.
    market.have(2480, 25);
    market.mixLevels();
    market.enter();
    game.advance(1);
    snap("ember-market");
    market.look("oven");
    snap("ember-market-oven");
    game.back();
    // The shelves must be back before the next item can be looked at.
    market.waitForShelves();
    market.look("calzone");
    snap("ember-market-calzone");
}
const Tour shopping("ember-market", {.page = "Main", .prepare = TestIsland::wonUpTo(108)}, shop);

/// Each step of the lesson in which a dish arrives. Afterwards guests come, and are served.
Tour lesson(const std::string& dish, int level) {
    // The dish is captured by value, since the function is played long after the argument is gone.
    return Tour("ember-lesson-" + dish, TestRestaurant::withLessons(level), [dish](TestGame& game, const Snap& snap) {
        int step = 0;
        // Counting up before use makes the first picture of bread "ember-lesson-bread-1".
        TestGuide::followLesson(game, [&] { snap(engine::concat("ember-lesson-", dish, "-", ++step)); });
        TestLevel(game).cookUntil([] { return TestLevel::customers().getCustomerSuccessCount() >= 3; });
        // Fails the tour if the cooking ended before three guests were served.
        EXPECT_GE(TestLevel::customers().getCustomerSuccessCount(), 3);
    });
}

const Tour lessons[] = {lesson("bread", 2011),  lesson("pizza", 2041),   lesson("lemonade", 2081),
                        lesson("funghi", 2141), lesson("calzone", 2201), lesson("basil", 2271),
                        lesson("box", 2341)};

}
}
