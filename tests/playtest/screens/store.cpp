/*
 * Tours the store: offer packages, gems, boosts and the gift, with purchases carried through to
 * their reward popups. TestStore opens pages, taps buy buttons and holds a cashier whose answer
 * decides whether a purchase succeeds. A reward must be collected and the game idle again before a
 * tour moves on, so the order of confirming, waiting and checking matters.
 */
#include "game/monetisation/store/buy_boost_tip.h"
#include "game/ui/popup/popup_window_factory.h"
#include "tests/playtest/tour.h"
#include "tests/support/island/test_island.h"
#include "tests/support/services/test_offers.h"
#include "tests/support/services/test_store.h"

namespace playtest {

namespace {

using zr::StorePageType;

TestGame::Options after(int slots) { return {.page = "Main", .prepare = TestIsland::wonUpTo(slots)}; }

const Tour packages("store-packages", after(16), [](TestGame& game, const Snap& snap) {
    TestIsland island(game);
    TestStore store(game);
    // Offers are restarted before the store opens so that the package page has them to show.
    test_offers::restartOfferChains();
    game.advance(1);
    store.open(StorePageType::package);
    snap("store-offers");
    // The cashier refuses first to bring up the failure popup. The answer is switched before retry
    // is tapped, so the same purchase then goes through.
    store.cashier().saysYes = false;
    store.tapBuy("15");
    store.waitFor("PurchaseFailedPop");
    snap("store-purchase-failed");
    store.cashier().saysYes = true;
    game.tap("frame/retry");
    store.waitFor("StoreCongratulationGet");
    game.advance(0.5);
    snap("store-purchase-received");
    game.tap("frame/confirm");
    // The short 0.7 wait catches the reward still in flight, and expectIdle then checks that it
    // has landed before the page is dragged.
    game.advance(0.7);
    snap("store-purchase-flies");
    game.expectIdle();
    // Drags 1400 units to the left at constant height (1500 to 100) to bring the later packages
    // into view, then gives the scrolling 3 seconds to settle.
    game.engine().drag(engine::Vec2(1500, 560), engine::Vec2(100, 560));
    game.advance(3);
    snap("store-packages");
});

const Tour smallCards("store-gems-and-boosts", after(16), [](TestGame& game, const Snap& snap) {
    TestIsland island(game);
    TestStore store(game);
    store.open(StorePageType::diamond);
    snap("store-gems");
    store.tapBuy("2");
    store.waitFor("StoreCongratulationGet");
    game.advance(0.5);
    snap("store-gems-received");
    store.collect();
    snap("store-gems-bought");
    store.turnTo("boosts");
    snap("store-boosts");
    store.tapBuy("SUPER_COOK");
    game.advance(0.6);
    snap("store-boost-flies");
    game.expectIdle();
    // Leaves the store first, so the boost tip appears over the island.
    game.back();
    game.advance(1);
    PopupWindow::PopupWindowFactory::Create<zr::BuyBoostTip>()->Init(zr::BoostType::INSTANT_COOK);
    game.advance(1);
    snap("buy-boost");
});

const Tour gift("store-gift", after(8), [](TestGame& game, const Snap& snap) {
    TestIsland island(game);
    // The store helper is a temporary that ends with this statement. Nothing is bought here, so
    // its cashier is not needed afterwards.
    TestStore(game).open(StorePageType::boosts, zr::BoostType::SUPER_COOK);
    snap("store-gift");
});

}

}
