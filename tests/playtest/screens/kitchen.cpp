/*
 * Pictures the diner's kitchen when idle, busy, burning, upgraded and with a boost. One helper
 * serves the busy scenes, so that they differ by their options and not by the taps.
 */
#include "tests/playtest/tour.h"
#include "tests/support/level/test_restaurant.h"

namespace playtest {
namespace {

using enum TestDiner::Area;

/// Four guests, a dish on each plate, one patty done and one frying.
void getBusy(TestDiner& diner) {
    diner.fillSpots();
    diner.play({kBuns, kBuns, kPatties, kLettuce});
    // A patty must be done before the pan is tapped, or there would be nothing to take.
    diner.waitForPhase(kPan, 1);
    diner.play({kPan, kPatties});
    // Waits for the second patty as well before adding a third, which leaves one done and one
    // still frying.
    diner.waitForPhase(kPan, 1);
    diner.play({kPatties});
}

const Tour plain("kitchen", TestDiner::options(), [](TestGame& game, const Snap& snap) {
    TestDiner diner(game);
    game.advance(0.9);
    snap("kitchen-idle");
    getBusy(diner);
    game.advance(1);
    snap("kitchen-busy");
    // Waits for the pan's next phase instead of a fixed time. The patty is left untouched for
    // another 3.5 seconds so that the burning shows.
    diner.waitForPhase(kPan, 2);
    game.advance(3.5);
    snap("kitchen-burning");
});

const Tour upgraded("kitchen-upgraded", TestDiner::options(TestDiner::kWholeMenu, 1),
                    [](TestGame& game, const Snap& snap) {
                        TestDiner diner(game);
                        getBusy(diner);
                        game.advance(1);
                        snap("kitchen-upgraded");
                    });

const Tour superCook("kitchen-super-cook", TestDiner::options(TestDiner::kWholeMenu, 2),
                     [](TestGame& game, const Snap& snap) {
                         TestDiner diner(game);
                         // Restarts before the scene is set, as the boost belongs to the new
                         // start.
                         diner.restartWith({zr::BoostType::SUPER_COOK});
                         getBusy(diner);
                         game.advance(1);
                         snap("kitchen-super-cook");
                     });

}
}
