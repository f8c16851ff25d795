/*
 * Plays the wharf restaurant to set states and pictures them: new, busy, ready, burnt, the drawer,
 * boosts, its market and its lessons. TestWharf turns lists of areas into taps, and getBusy is the
 * shared sequence that lights the fires. What the later pictures show depends on the seconds let
 * pass after it, since nothing is tapped meanwhile. The lesson tours share one function that
 * returns the steps to play.
 */
#include "game/level/customers/customer_man.h"
#include "tests/playtest/tour.h"
#include "tests/support/island/test_island.h"
#include "tests/support/island/test_market.h"
#include "tests/support/level/test_guide.h"
#include "tests/support/level/test_restaurant.h"

namespace playtest {
namespace {

using enum TestWharf::Area;

/// Four guests, a soup in each bowl, and every fire burning.
void getBusy(TestWharf& wharf) {
    // Guests are seated before the cooking starts.
    wharf.fillSpots();
    wharf.play({kPot, kWraps, kPot, kTureen, kPlatter, kPoacher, kTureen});
    // Stands between two taps on kPoacher: the first load must be ready before the second tap
    // reaches it. The last list then leaves the stoves at work for the picture.
    wharf.waitFor(kPoacher);
    wharf.play({kPot, kPoacher, kBoiler});
}

const Tour opening("wharf-new", TestWharf::options(4021), [](TestGame& game, const Snap& snap) {
    TestWharf wharf(game);
    game.advance(0.5);
    snap("wharf-new");
    // Waits for two orders, unlike a plain waitForOrders().
    wharf.waitForOrders(2);
    wharf.play({kWraps});
    snap("wharf-steaming");
});

const Tour busy("wharf-busy", TestWharf::options(), [](TestGame& game, const Snap& snap) {
    TestWharf wharf(game);
    getBusy(wharf);
    game.advance(0.9);
    snap("wharf-busy");
    // Nothing is tapped for 0.9 + 5.5 = 6.4 seconds after getBusy, which is enough for the food to
    // be ready but not yet burnt. The upgraded tour waits 14.5 to picture it burnt.
    game.advance(5.5);
    snap("wharf-ready");
});

const Tour stocked("wharf-drawer", TestWharf::options(), [](TestGame& game, const Snap& snap) {
    TestWharf wharf(game);
    // Holds guests back so that the drawer is pictured without new arrivals.
    wharf.customers().pauseQueue();
    game.advance(0.5);
    wharf.play({kBoiler, kWok});
    snap("wharf-drawer");
    // No picture follows; the gong is struck and run for half a second as the tour's last step.
    wharf.strikeGong();
    game.advance(0.5);
});

const Tour upgraded("wharf-upgraded", TestWharf::options(4381, 2), [](TestGame& game, const Snap& snap) {
    TestWharf wharf(game);
    getBusy(wharf);
    snap("wharf-upgraded");
    game.advance(14.5);
    snap("wharf-burnt");
});

const Tour superCook("wharf-super-cook", TestWharf::options(4371, 1), [](TestGame& game, const Snap& snap) {
    TestWharf wharf(game);
    // Restarts before getBusy, so the cooking happens in the level that has the boost.
    wharf.restartWith({zr::BoostType::SUPER_COOK});
    getBusy(wharf);
    snap("wharf-super-cook");
});

const Tour shopping("wharf-market", {.page = "Main", .prepare = TestIsland::wonUpTo(62)},
                    [](TestGame& game, const Snap& snap) {
                        TestIsland island(game);
                        TestMarket market(game, "4");
                        market.have(2480, 25);
                        // Item levels are mixed before entering, so that the shelves show them
                        // from the start.
                        market.mixLevels();
                        market.enter();
                        game.advance(1);
                        snap("wharf-market");
                        market.look("wok");
                        snap("wharf-market-wok");
                    });

// Returns just the steps, so the tour's own name is written out separately below and has to match
// the name given here. The string is copied into the function, which runs after lesson has
// returned. step is local to a run, so numbering begins at 1: lesson("soup") yields
// wharf-lesson-soup-1, then -2.
Tour::Play lesson(std::string name) {
    return [name](TestGame& game, const Snap& snap) {
        int step = 0;
        TestGuide::followLesson(game, [&] { snap(engine::concat("wharf-lesson-", name, "-", ++step)); });
    };
}

// To add a lesson, give the tour name, the level that teaches it and the same short name again for
// its pictures.
const Tour dumplings("wharf-lesson-dumplings", TestWharf::withLessons(4011), lesson("dumplings"));
const Tour soup("wharf-lesson-soup", TestWharf::withLessons(4031), lesson("soup"));
const Tour noodles("wharf-lesson-noodles", TestWharf::withLessons(4081), lesson("noodles"));
const Tour egg("wharf-lesson-egg", TestWharf::withLessons(4131), lesson("egg"));
const Tour drawer("wharf-lesson-drawer", TestWharf::withLessons(4181), lesson("drawer"));
const Tour chicken("wharf-lesson-chicken", TestWharf::withLessons(4231), lesson("chicken"));
const Tour gong("wharf-lesson-gong", TestWharf::withLessons(4281), lesson("gong"));
const Tour feast("wharf-lesson-feast", TestWharf::withLessons(4331), lesson("feast"));

}
}
