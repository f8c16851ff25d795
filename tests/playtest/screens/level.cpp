/*
 * Pictures the events of a level outside its lessons: the target, orders, payment, impatience, the
 * end of the time and the boosts. The tours prepare progress and boosts before the level starts,
 * then wait for a condition in the game and add a short delay, so that the picture does not depend
 * on how long the guests take. Cooking is done by TestLevel where a picture needs served guests,
 * and left out where it needs waiting ones.
 */
#include "game/level/customers/customer_man.h"
#include "game/level/hud/checkout_controller.h"
#include "game/level/hud/popup_level_target.h"
#include "game/level/hud/timeup_panel_controller.h"
#include "game/state/economy/boosts_man.h"
#include "tests/playtest/tour.h"
#include "tests/support/level/test_level.h"

namespace playtest {

namespace {

using namespace zr;

TestGame::Options reached(int level) { return {.level = engine::toText(level), .prepare = TestLevel::reach(level)}; }

void snapTarget(TestGame& game, const Snap& snap, const char* picture) {
    // The target should appear within two seconds. One more second lets it settle.
    game.until([] { return bool(engine::findFirst<PopupLevelTarget>()); }, 2);
    game.advance(1);
    snap(picture);
}

const Tour first("level-first", {.level = "5011"}, [](TestGame& game, const Snap& snap) {
    TestLevel level(game);
    level.waitForOrders();
    game.advance(0.5);
    snap("level-first-order");
    // Stops at the first guest served, so that the payment is still on the screen 0.6 seconds
    // later.
    level.cookUntil([] { return TestLevel::score().getPassCount() > 0; });
    game.advance(0.6);
    snap("level-payment");
});

const Tour likes("level-likes", reached(5132), [](TestGame& game, const Snap& snap) {
    snapTarget(game, snap, "level-target");
    TestLevel level(game);
    level.waitForOrders(2);
    game.advance(1);
    snap("level-likes");
    // Nobody is served from here on, so guests fall to patience stage 0, and later the time runs
    // out without any further taps.
    game.until([] { return TestLevel::customers().getCustomerCountInPatienceStage(0) > 0; }, 60);
    game.advance(1);
    snap("level-impatience");
    game.until([] { return bool(engine::findFirst<TimeupPanelController>()); }, 90);
    game.advance(0.5);
    snap("level-time-up");
});

const Tour boosts(
    "level-boosts", {.level = "5153", .prepare = TestLevel::reachWithBoosts(5153)},
    [](TestGame& game, const Snap& snap) {
        const auto owned = BoostsMan::getInstance();
        owned->addBoost(BoostType::PUDDING, 3);
        // These boosts are marked as in use before the target is shown, while the pudding is only
        // stocked and is tapped during play.
        for (const BoostType kind : {BoostType::SUPER_COOK, BoostType::DOUBLE_PROFIT, BoostType::COMBO_DELAY})
            owned->setBoostInUse(kind, true);
        snapTarget(game, snap, "level-target-with-rule");
        TestLevel level(game);
        level.waitForOrders(3);
        // Cooks until the checkout display appears, then waits just 0.3 seconds, as it shows for a
        // short time.
        level.cookUntil([] { return bool(engine::findFirst<CheckoutController>()); });
        game.advance(0.3);
        snap("level-combo");
        game.advance(2);
        game.tap("pudding");
        game.advance(0.8);
        snap("level-pudding");
    });

}

}
