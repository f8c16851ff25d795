/*
 * Walks over the island map and pictures its slots, boxes, stands, restaurants and the ways to the
 * neighbouring islands. A tour starts with a given number of slots won and moves the view to a
 * slot before taking a picture. Popups that would cover the map are closed on the way. Shared
 * helpers walk a stretch screen by screen and show a restaurant at its highest level, while some
 * stands and tips are set up by hand instead of being waited for.
 */
#include "game/levelentry/market.h"
#include "game/levelentry/market_icon.h"
#include "game/ui/hud/common_ui.h"
#include "game/ui/popup/popup_window_factory.h"
#include "game/worldmap/island/reward_npc.h"
#include "game/worldmap/popups/extra_job_tip.h"
#include "tests/playtest/tour.h"
#include "tests/support/island/test_island.h"

namespace playtest {

namespace {

using namespace zr;
using PopupWindow::PopupWindowFactory;

// The slots up to the given number count as won before the island is entered.
TestGame::Options after(int slots) { return {.page = "Main", .prepare = TestIsland::wonUpTo(slots)}; }

const Tour firstRound("island-first-round", after(1), [](TestGame& game, const Snap& snap) {
    TestIsland island(game);
    snap("island-start");
    // With only one slot won the box in slot 3 cannot be opened yet, so the tap brings the tip
    // about the missing keys.
    island.tapSlot(3);
    island.waitFor("FragRoundTipController");
    game.advance(0.5);
    snap("island-keys-missing");
    island.closePopups();

    // The win of the next level supplies what was missing, and the same tap on slot 3 now opens
    // the box.
    island.returnFromWin("5021");
    game.advance(1.2);
    snap("island-after-win");
    island.closePopups();
    island.tapSlot(3);
    // Catches the box while it is opening, before the popup with the gems covers it.
    game.advance(1.6);
    snap("island-box-opens");
    island.waitFor("CongratulationGet");
    game.advance(0.6);
    snap("island-box-gems");
    game.tap("frame/confirm");
    game.advance(1.3);
    snap("island-new-round");
});

const Tour fullBox("island-full-box", {.page = "Main", .prepare = TestIsland::wonUpTo(15)},
                   [](TestGame& game, const Snap& snap) {
                       // The box is looked at but not tapped, so it stays full and closed.
                       TestIsland(game).lookAt(16);
                       game.advance(0.5);
                       snap("island-full-box");
                   });

const Tour later("island-later",
                 {.page = "Main",
                  .prepare =
                      [] {
                          TestIsland::wonUpTo(9)();
                          // Further wins are stored on top of the nine slots, which must be in
                          // place first.
                          for (const char* level : {"5012", "5013", "5022", "5052", "5053", "5072"})
                              TestIsland::storeWin(level);
                      }},
                 [](TestGame& game, const Snap& snap) {
                     TestIsland island(game);
                     game.engine().tap((*CommonUI::Instance)->boxBtn);
                     game.advance(0.5);
                     snap("island-menu-folded");
                     // The second tap on the same button unfolds the menu again, so that the
                     // pictures that follow show it as usual.
                     game.engine().tap((*CommonUI::Instance)->boxBtn);
                     game.advance(0.5);

                     island.lookAt(1);
                     snap("island-diner");
                     island.lookAt(9);
                     snap("island-middle");
                     island.lookAt(16);
                     snap("island-end");

                     const auto stand = TestIsland::island()._npc;
                     // Init hands back the object to tap, which saves looking it up on the stand.
                     const ObjectRef target = stand->Init(engine::find("PUDDING"), BoostType::PUDDING);
                     game.engine().tap(target);
                     game.advance(1);
                     snap("island-locked-boost");

                     MapmarketController::getInstance()->TryUnlockAndSetProgress(5, MapMarketItemData::kHighestLevel);
                     // The view was left at slot 16, so it has to go back to the diner, whose
                     // progress has just been raised.
                     island.lookAt(1);
                     snap("island-finished-diner");
                 });

// A stand beside the pin of the next slot.
void showStand(TestGame& game, const Snap& snap, BoostType boost, int slot) {
    TestIsland island(game);
    island.lookAt(slot);
    const auto stand = TestIsland::island()._npc;
    // The stand is switched on and given its boost by hand, so the picture does not depend on the
    // game choosing to show it.
    stand->object()->setActive(true);
    stand->Init(engine::find(nameOf(boost)), boost);
    game.advance(0.5);
    snap(engine::concat("island-stand-", slot));
}

// The 8 stands for the slots won and for the slot to look at, and it ends the name of the picture
// as well.
const Tour firstStand("island-stand-8", after(8),
                      [](TestGame& game, const Snap& snap) { showStand(game, snap, BoostType::SUPER_COOK, 8); });
const Tour secondStand("island-stand-13", after(13),
                       [](TestGame& game, const Snap& snap) { showStand(game, snap, BoostType::INSTANT_COOK, 13); });

// Each stretch, a screen at a time.
void walk(TestGame& game, const Snap& snap, const std::string& place, int firstSlot, int lastSlot) {
    TestIsland island(game);
    // The last slot is included only if it lies a multiple of eight after the first. From 17 to 41
    // the stops are 17, 25, 33 and 41.
    for (int slot = firstSlot; slot <= lastSlot; slot += 8) {
        island.lookAt(slot);
        snap(engine::concat("island-", place, "-", slot));
    }
}

void showFinest(TestGame& game, const Snap& snap, const std::string& place, int map, int firstSlot) {
    // This changes the progress of the map for the rest of the tour, so it is called after walk,
    // whose pictures show the restaurant as it was.
    MapmarketController::getInstance()->TryUnlockAndSetProgress(map, MapMarketItemData::kHighestLevel);
    TestIsland(game).lookAt(firstSlot);
    snap("island-" + place + "-finest");
}

// With 26 slots won, the walk from 17 to 41 shows slots on both sides of the player's progress.
// The three stretches below are chosen in the same way.
const Tour orchards("island-orchards", after(26), [](TestGame& game, const Snap& snap) {
    walk(game, snap, "orchards", 17, 41);
    showFinest(game, snap, "orchards", 1, 16);
});

const Tour delta("island-delta", after(59), [](TestGame& game, const Snap& snap) {
    walk(game, snap, "delta", 42, 82);
    showFinest(game, snap, "delta", 4, 41);
});

const Tour volcano("island-volcano", after(104), [](TestGame& game, const Snap& snap) {
    walk(game, snap, "volcano", 86, 118);
    showFinest(game, snap, "volcano", 2, 81);

    TestIsland island(game);
    // Brings the arrow to the next island into view before it is tapped. With 104 slots won that
    // island is still closed, so a popup answers instead of a crossing.
    island.lookAt(121);
    snap("island-next-arrow");
    game.engine().tap(TestIsland::island().nextIsland);
    island.waitFor("UnlockNewMapPop");
    snap("island-next-closed");
});

const Tour lagoon("island-lagoon", after(124), [](TestGame& game, const Snap& snap) {
    walk(game, snap, "lagoon", 121, 129);
    showFinest(game, snap, "lagoon", 3, 121);

    game.engine().tap(TestIsland::island().previouIsland);
    // The crossing takes its time, and only then is a new TestIsland made for the island that was
    // reached.
    game.advance(6);
    TestIsland(game).lookAt(121);
    snap("island-back-from-lagoon");
});

const Tour worldsEnd("island-worlds-end", after(130), [](TestGame& game, const Snap& snap) {
    TestIsland island(game);
    island.openBox(131);
    // Entering again shows the island as it is once the last box is open, and the popups are then
    // closed to uncover it.
    island.enterAgain();
    island.closePopups();
    snap("island-all-done");
    // Drags 1400 units to the left at constant height, which moves the view on to what lies beyond
    // the last slot. The two seconds let it come to rest.
    game.engine().drag(engine::Vec2(1500, 400), engine::Vec2(100, 400));
    game.advance(2);
    snap("island-next-place");
});

const Tour newRestaurant("island-new-restaurant", after(15), [](TestGame& game, const Snap& snap) {
    TestIsland island(game);
    island.lookAt(41);
    // The site of map 4 is tapped while box 16 is still closed, so the popup shows what the
    // restaurant will bring.
    game.engine().tap(TestIsland::island().GetMap("4")->wasteland);
    island.waitFor("MarketUnlockPop");
    game.advance(1);  // the rewards come one by one
    snap("island-restaurant-closed");
    island.closePopups();

    island.lookAt(16);
    snap("island-building-site");
    // Opening box 16 is what opens the restaurant. The same popup comes up again afterwards, this
    // time with the rewards.
    island.tapSlot(16);
    island.waitFor("CongratulationGet");
    game.advance(0.6);
    game.tap("frame/confirm");
    game.advance(3.4);
    snap("island-restaurant-opens");
    island.waitFor("MarketUnlockPop");
    game.advance(1);
    snap("island-restaurant-rewards");
    island.closePopups();

    // The tip is created directly, so no level has to be played to earn it.
    PopupWindowFactory::Create<ExtraJobTip>()->Show();
    island.waitFor("ExtraJobTip");
    snap("island-play-again");
});

}

}
