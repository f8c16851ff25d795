/*
 * Tours the island's market: its shelves, item popups, purchases and the way in from a lost level.
 * The tours set the purse, and where needed the item levels, through TestMarket before the market
 * opens, then step through items with look and take pictures. The purse and levels persist within
 * a tour, so a purchase or a refill affects the pictures that follow it.
 */
#include "game/tutorials/guide/guider_man.h"
#include "tests/playtest/tour.h"
#include "tests/support/island/test_island.h"
#include "tests/support/island/test_market.h"
#include "tests/support/level/test_level.h"
#include "tests/support/services/test_offers.h"

namespace playtest {

namespace {

// Starts on the main page with progress won up to the given slot, which decides how far the island
// has come when the market opens.
TestGame::Options after(int slots) { return {.page = "Main", .prepare = TestIsland::wonUpTo(slots)}; }

const Tour firstVisit("market-first-visit", after(4), [](TestGame& game, const Snap& snap) {
    TestIsland island(game);
    TestMarket market(game);
    market.have(340, 3);
    // Gives both items the same unlock level before the shelves are built, so the locked picture
    // does not depend on the configured unlock levels.
    market.item("cola").unlockLevelId = market.item("colamachine").unlockLevelId = 5081;
    market.enter();
    game.advance(1);
    snap("market-shelves");
    game.engine().tap(market.view("cola").object());
    game.advance(1);
    snap("market-locked-item");

    market.look("pan");
    snap("market-upgrade");
    game.tap("frame/buy");
    // Waits for the item's own level to reach 1, with a limit of 3, instead of assuming that the
    // tap buys at once. The extra 0.5 lets the display catch up.
    game.until([&] { return market.item("pan").CurrentLevel() == 1; }, 3);
    game.advance(0.5);
    snap("market-bought");
    game.advance(2);

    market.askForGems("pan");
    snap("market-too-few-gems");
    // The purse is refilled while the question is still open. Going to the store and back then
    // returns to that question, now with 12 gems in hand instead of too few.
    market.have(240, 12);
    game.tap("frame/store/btn");
    market.waitFor("StoreMainPopupView");
    game.back();
    game.advance(1);
    snap("market-pay-in-gems");
});

const Tour later("market-later", after(9), [](TestGame& game, const Snap& snap) {
    TestIsland island(game);
    TestMarket market(game);
    market.have(2480, 25);
    market.makeVideoReady();
    // Levels are set before entering so that the shelves show a mixture. colamachine at 2 gives
    // the finished item below, while bun at 1 still has an upgrade to show.
    for (const char* name : {"colamachine", "cola", "patty", "pan"}) market.item(name).CurrentLevel(2);
    for (const char* name : {"pan2", "lettuce", "bun"}) market.item(name).CurrentLevel(1);
    market.enter();
    game.advance(1);
    snap("market-upgraded-shelves");
    market.look("bun");
    snap("market-upgrade-food");
    game.back();
    // The shelves must be back before the next look, since the item popup has just been closed.
    market.waitForShelves();
    market.look("colamachine");
    snap("market-finished-item");
});

const Tour afterLoss("market-after-loss", {.level = "5061", .prepare = TestIsland::wonUpTo(5)},
                     [](TestGame& game, const Snap& snap) {
                         TestLevel level(game);
                         TestMarket market(game);
                         market.have(180, 3);
                         // The upgrade step and the offer lessons are recorded before the loss, so
                         // that the tap on the upgrade button is not met by a guide. The market is
                         // entered from the lost popup here, hence the wait instead of
                         // market.enter().
                         zr::GuiderMan::getInstance()->saveStep(zr::GuiderStep::UPGRADE_FOOD);
                         test_offers::finishOfferLessons();
                         level.lose();
                         game.advance(1);
                         game.tap("frame/upgrade");
                         market.waitFor("MarketUIView");
                         game.advance(2);
                         snap("market-after-loss");
                     });

}

}
