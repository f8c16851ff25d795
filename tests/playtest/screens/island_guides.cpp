/*
 * Follows the guides that appear on the island after certain wins and pictures their spotlights. A
 * tour prepares the island as if a slot had just been won, then alternates between waiting for a
 * spotlight, taking a picture and doing what it asks, until the guide's step counts as finished.
 */
#include "game/state/economy/game_data_manager.h"
#include "game/tutorials/guide/guider_man.h"
#include "tests/playtest/tour.h"
#include "tests/support/island/test_island.h"
#include "tests/support/level/test_guide.h"

namespace playtest {

namespace {

using namespace zr;
using enum GuiderStep;

TestGame::Options after(int slot) {
    return {.page = "Main", .prepare = [slot] {
                TestIsland::justWon(slot)();
                // Both coin amounts are set to the same 480, so that they agree, and they are set
                // after the win has been prepared.
                GameDataManager::SetCoinNumber(480, CoinType::CoinType1);
                GameDataManager::SetCoinNumberActual(480, CoinType::CoinType1);
            }};
}

/// A picture of every spotlight until the step is finished.
void follow(TestGame& game, const Snap& snap, const std::string& name, GuiderStep step) {
    // Takes at most seven pictures, so a step that is never finished cannot keep the tour going. A
    // step finished beforehand gives none.
    for (int shown = 1; !GuiderMan::getInstance()->isFinished(step) && shown < 8; ++shown) {
        game.until([] { return bool(TestGuide::find()); }, 10);
        // Lets the spotlight settle before the picture.
        game.advance(1.2);
        snap(engine::concat("guide-", name, "-", shown));
        if (TestGame::isIdle())
            TestGuide::follow(game);
        else
            game.expectIdle();  // it is only there to be read
        game.advance(0.2);
    }
}

Tour lesson(const std::string& name, int slot, GuiderStep step) {
    // Captures by value, since the name and the step are needed when the tour is played, after
    // this function has returned.
    return Tour("guide-" + name, after(slot),
                [=](TestGame& game, const Snap& snap) { follow(game, snap, name, step); });
}

// Each entry joins the slot just won with the step its guide must finish. The name goes into the
// tour and its pictures.
const Tour lessons[] = {lesson("start", 1, CHOOSE_LEVEL),
                        lesson("box", 2, OPEN_FRAGMENT_1),
                        lesson("market", 4, UPGRADE_FOOD),
                        lesson("second-box", 7, OPEN_FRAGMENT_2),
                        lesson("super-cook", 8, SUPER_COOK_BOOST),
                        lesson("key", 11, LEVEL_KEY_GET),
                        lesson("instant-cook", 13, INSTANCE_COOK_BOOST),
                        lesson("double-profit", 17, DOUBLE_PROFIT_BOOST),
                        lesson("auto-serve", 20, AUTO_SERVE_BOOST),
                        lesson("tasks", 24, NEW_TASK_GUIDE),
                        lesson("combo-delay", 27, BOOSTS_COMBO_DELAY_GUIDE),
                        lesson("pudding", 32, PUDDING_BOOST)};

const Tour nextIsland("guide-island", after(120), [](TestGame& game, const Snap& snap) {
    TestIsland(game).openBox(121);
    follow(game, snap, "arrow", ISLAND_2);
    // The arrow's spotlight must be gone first, or the next call could picture it again under the
    // name "coin".
    game.until([] { return !TestGuide::find(); }, 10);
    follow(game, snap, "coin", NEW_ISLAND_COIN);
});

}

}
