/*
 * Plays the porch restaurant to set states and pictures them: new, busy, burning, rinsing,
 * upgraded, its market and its lessons. TestPorch turns lists of areas into taps, and getBusy is
 * the shared sequence that brings a level to a full counter. Pictures after it depend on how much
 * time passes, because the food keeps cooking. The lessons differ only in name and level, so they
 * are built by a function.
 */
#include "game/level/customers/customer_man.h"
#include "tests/playtest/tour.h"
#include "tests/support/island/test_island.h"
#include "tests/support/island/test_market.h"
#include "tests/support/level/test_guide.h"
#include "tests/support/level/test_restaurant.h"

namespace playtest {
namespace {

using enum TestPorch::Area;

/// Four guests, a dish on each plate, one pancake that wants flipping and one that is done, an egg and a coffee.
void getBusy(TestPorch& porch) {
    // Guests are seated first, so that there are orders for the dishes made below.
    porch.fillSpots();
    // The first round fills both griddles and taps each twice, with cream or berries following the
    // second tap.
    porch.play(
        {kBatter, kBatter, kUrn, kSkillet, kGriddle, kSecondGriddle, kGriddle, kCream, kSecondGriddle, kBerries});
    // The second round leaves the griddles in different states. kGriddle is tapped twice, then
    // gets fresh batter, while kSecondGriddle is tapped once, so its pancake is turned but stays
    // on.
    porch.play({kBatter, kBatter, kGriddle, kSecondGriddle, kGriddle, kSyrup, kBatter});
    // Stops when the fresh pancake is ready to be turned and leaves it untapped, which is the
    // state the callers picture.
    porch.waitFor(kGriddle);
}

const Tour firstMorning("porch-new", TestPorch::options(1012), [](TestGame& game, const Snap& snap) {
    TestPorch porch(game);
    porch.waitForOrders();
    snap("porch-new");
    porch.play({kBatter});
    porch.waitFor(kGriddle);
    // This tap turns the pancake, and the short 0.3 wait catches it just afterwards.
    porch.tapArea(kGriddle);
    game.advance(0.3);
    snap("porch-flip");
});

const Tour busy("porch", TestPorch::options(), [](TestGame& game, const Snap& snap) {
    TestPorch porch(game);
    game.advance(0.9);
    snap("porch-idle");
    getBusy(porch);
    game.advance(0.5);
    snap("porch-busy");
    // The cheese goes onto the egg that getBusy left in the skillet, making the omelette. The 13
    // seconds that follow without a tap let the food burn.
    porch.play({kCheese});
    game.advance(1);
    snap("porch-omelette");
    game.advance(13);
    snap("porch-burning");
});

// The first guest there wants three cups, and then the urn must be rinsed.
const Tour rinsing("porch-rinse", TestPorch::options(1061), [](TestGame& game, const Snap& snap) {
    TestPorch porch(game);
    porch.waitForOrders();
    porch.play({kUrn, kUrn, kUrn, kUrn, kUrn, kUrn, kUrn});
    game.advance(0.5);
    snap("porch-rinse");
});

const Tour upgraded("porch-upgraded", TestPorch::options(1251, 1), [](TestGame& game, const Snap& snap) {
    TestPorch porch(game);
    // The restart precedes getBusy, so the cooking happens in the level that has the boost.
    porch.restartWith({zr::BoostType::SUPER_COOK});
    getBusy(porch);
    game.advance(0.5);
    snap("porch-upgraded-super-cook");
});

const Tour finest("porch-finest", TestPorch::options(1253, 2), [](TestGame& game, const Snap& snap) {
    TestPorch porch(game);
    getBusy(porch);
    porch.play({kCheese});
    // Waits until the skillet is ready, where the busy tour lets a fixed second pass.
    porch.waitFor(kSkillet);
    game.advance(0.5);
    snap("porch-finest");
});

const Tour market("porch-market", {.page = "Main", .prepare = TestIsland::wonUpTo(32)},
                  [](TestGame& game, const Snap& snap) {
                      TestIsland island(game);
                      TestMarket market(game, "1");
                      market.have(1480, 12);
                      market.enter();
                      game.advance(1);
                      snap("porch-market");
                      // The item name also ends the picture's name, giving porch-market-urn and
                      // porch-market-toppings. The shelves must return before the next item is
                      // looked up.
                      for (const char* item : {"urn", "toppings"}) {
                          market.look(item);
                          snap(engine::concat("porch-market-", item));
                          game.back();
                          market.waitForShelves();
                      }
                  });

/// Follows the hand through the level's lesson.
Tour lesson(const std::string& name, int level) {
    // The name is captured by value because the function is run long after lesson has returned,
    // when the string passed in is gone. step is increased before use, so lesson("egg", 1141)
    // yields porch-lesson-egg-1, then -2 and so on, and lastly porch-lesson-egg-done.
    return {"porch-lesson-" + name, TestPorch::withLessons(level), [name](TestGame& game, const Snap& snap) {
                int step = 0;
                TestGuide::followLesson(game, [&] { snap(engine::concat("porch-lesson-", name, "-", ++step)); });
                game.advance(1.5);
                snap("porch-lesson-" + name + "-done");
            }};
}

const Tour lessons[] = {lesson("pancake", 1011),  lesson("griddle", 1021), lesson("syrup", 1031),
                        lesson("coffee", 1061),   lesson("tower", 1101),   lesson("egg", 1141),
                        lesson("omelette", 1191), lesson("berries", 1221)};

}
}
