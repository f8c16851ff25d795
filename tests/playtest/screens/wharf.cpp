#include "game/level/customers/customer_man.h"
#include "tests/playtest/tour.h"
#include "tests/support/test_island.h"
#include "tests/support/test_market.h"
#include "tests/support/test_wharf.h"

namespace playtest {
namespace {

using enum TestWharf::Area;

/// Four guests, a soup in each bowl, and every fire burning.
void getBusy(TestWharf& wharf) {
    wharf.customers().pauseCustomerPatience();
    wharf.waitForOrders(4);
    wharf.play({kPot, kWraps, kPot, kTureen, kPlatter, kPoacher, kTureen});
    wharf.waitFor(kPoacher);
    wharf.play({kPot, kPoacher, kBoiler});
}

const Tour opening("wharf-new", TestWharf::options(4021), [](TestGame& game, const Snap& snap) {
    TestWharf wharf(game);
    game.advance(0.5);
    snap("wharf-new");
    wharf.waitForOrders(2);
    wharf.play({kWraps});
    snap("wharf-steaming");
});

const Tour busy("wharf-busy", TestWharf::options(), [](TestGame& game, const Snap& snap) {
    TestWharf wharf(game);
    getBusy(wharf);
    game.advance(0.9);
    snap("wharf-busy");
    game.advance(5.5);
    snap("wharf-ready");
});

const Tour upgraded("wharf-upgraded", TestWharf::options(4381, 2), [](TestGame& game, const Snap& snap) {
    TestWharf wharf(game);
    getBusy(wharf);
    snap("wharf-upgraded");
    game.advance(14.5);
    snap("wharf-burnt");
});

const Tour shopping("wharf-market", {.page = "Main", .prepare = TestIsland::wonUpTo(62)},
                    [](TestGame& game, const Snap& snap) {
                        TestIsland island(game);
                        TestMarket market(game);
                        market.have(2480, 25);
                        for (const char* name : {"steamers", "dumpling"}) market.item(name).CurrentLevel(2);
                        for (const char* name : {"pot", "wok", "soup"}) market.item(name).CurrentLevel(1);
                        market.enter();
                        game.advance(1);
                        snap("wharf-market");
                        market.look("pot");
                        snap("wharf-market-pot");
                    });

}
}
