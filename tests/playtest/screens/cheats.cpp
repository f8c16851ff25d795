/*
 * Takes pictures of the testers' tools, once on the map and once in a kitchen. Both tours wrap
 * their preparation in switchedOn, so the tools are there from the start. On the map the rows of
 * the panel are tapped one after the other, and each popup is closed again before the next row is
 * due.
 */
#include "game/devtools/cheats/level_input_popups.h"
#include "game/ui/popup/popup_window_factory.h"
#include "tests/playtest/tour.h"
#include "tests/support/island/test_island.h"
#include "tests/support/level/test_level.h"
#include "tests/support/test_cheats.h"

namespace playtest {

namespace {

const Tour onTheMap("cheats", {.page = "Main", .prepare = TestCheats::switchedOn(TestIsland::wonUpTo(20))},
                    [](TestGame& game, const Snap& snap) {
                        TestIsland island(game);
                        TestCheats cheats(game);
                        const auto look = [&](const char* name) {
                            game.advance(1);
                            snap(name);
                        };
                        // Leaves things as it found them: without the close and the second of
                        // rest, the popup would lie above the row that is tapped next.
                        const auto visit = [&](const char* row, const char* name) {
                            cheats.tap(row);
                            look(name);
                            game.tap("frame/close");
                            game.advance(1);
                        };
                        // These rows open nothing that needs closing, so they are tapped in one go
                        // and share a picture.
                        for (const char* row : {"Gems +200", "Coins +5000", "Energy -1"}) cheats.tap(row);
                        look("cheats-panel");
                        visit("free Jump", "cheats-free-jump");
                        visit("Go to level", "cheats-go-to-level");
                        visit("Device id", "cheats-device-id");
                        visit("Achievement progress", "cheats-achievement");
                        look("cheats-button");

                        // Opened by hand through the factory and not by a row of the panel.
                        PopupWindow::PopupWindowFactory::Create<zr::PopupAutoLevelInput>()->Show();
                        cheats.waitFor("PopupAutoLevelInput");
                        game.tap("frame/to/dropdown");
                        look("cheats-auto-play");
                    });

const Tour inAKitchen("cheats-kitchen", {.level = "5061", .prepare = TestCheats::switchedOn(TestIsland::wonUpTo(5))},
                      [](TestGame& game, const Snap& snap) {
                          TestLevel level(game);
                          // Taken before the first tap, while the panel is still closed.
                          snap("cheats-kitchen-button");
                          TestCheats(game).tap("Kitchen to level 1");
                          game.advance(1);
                          snap("cheats-kitchen-panel");
                      });

}

}
