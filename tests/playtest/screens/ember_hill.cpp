#include "game/level/customers/customer_man.h"
#include "tests/playtest/tour.h"
#include "tests/support/test_bakehouse.h"

namespace playtest {
namespace {

using enum TestBakehouse::Area;

/// Four guests, a dish on each plate, a pizza baked, a calzone in the other oven, and work on both boards.
void getBusy(TestBakehouse& bakehouse) {
    bakehouse.customers().pauseCustomerPatience();
    bakehouse.waitForOrders(4);
    bakehouse.play({kDough, kBoard, kSauce, kCheese, kBoard, kDough, kBoard, kOil, kBoard, kOven, kSecondOven, kBasil});
    bakehouse.play({kDough, kBoard, kSauce, kCheese, kMushrooms, kBoard, kDough, kBoard, kHam, kBoard, kBoard});
    bakehouse.play({kDough, kDough, kBoard, kSecondBoard, kSauce, kCheese, kMushrooms, kHam});
}

const Tour opening("ember-new", TestBakehouse::options(2021), [](TestGame& game, const Snap& snap) {
    TestBakehouse bakehouse(game);
    game.advance(0.9);
    snap("ember-new");
});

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

}
}
