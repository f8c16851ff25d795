#include "game/config/tables/world_rows.h"
#include "game/levelentry/market.h"
#include "game/levelentry/market_icon.h"
#include "game/levelentry/market_unlock_pop.h"
#include "game/state/events/event_dispatcher.h"
#include "game/ui/popup/popup_window_factory.h"
#include "game/worldmap/island/reward_npc.h"
#include "game/worldmap/popups/extra_job_tip.h"
#include "game/worldmap/popups/unlock_new_map_pop.h"
#include "tests/playtest/tour.h"
#include "tests/support/table_overlay.h"
#include "tests/support/test_island.h"

namespace playtest {

namespace {

using namespace zr;
using PopupWindow::PopupWindowFactory;

TestGame::Options after(int slots) { return {.page = "Main", .prepare = TestIsland::wonUpTo(slots)}; }

const Tour firstRound("island-first-round", after(1), [](TestGame& game, const Snap& snap) {
    TestIsland island(game);
    snap("island-start");
    island.tapSlot(3);
    island.waitFor("FragRoundTipController");
    game.advance(0.5);
    snap("island-keys-missing");
    island.closePopups();

    island.returnFromWin("5021");
    game.advance(1.2);
    snap("island-after-win");
    island.closePopups();
    island.tapSlot(3);
    game.advance(1.6);
    snap("island-box-opens");
    island.waitFor("CongratulationGet");
    game.advance(0.6);
    snap("island-box-gems");
    game.tap("frame/confirm");
    game.advance(1.3);
    snap("island-new-round");
});

const Tour later("island-later",
                 {.page = "Main",
                  .prepare =
                      [] {
                          TestIsland::wonUpTo(9)();
                          for (const char* level : {"5012", "5013", "5022", "5052", "5053", "5072"})
                              TestIsland::storeWin(level);
                      }},
                 [](TestGame& game, const Snap& snap) {
                     TestIsland island(game);
                     island.lookAt(1);
                     snap("island-diner");
                     island.lookAt(9);
                     snap("island-middle");
                     island.lookAt(16);
                     snap("island-end");

                     const auto stand = TestIsland::island()._npc;
                     const ObjectRef target = stand->Init(engine::find("PUDDING"), BoostType::PUDDING);
                     game.engine().tap(target);
                     game.advance(1);
                     snap("island-locked-boost");

                     MapmarketController::getInstance()->TryUnlockAndSetProgress(5, MapMarketItemData::kHighestLevel);
                     island.lookAt(1);
                     snap("island-finished-diner");
                 });

void rewardRestaurants() {
    const TableOverlay tables;
    tables.write<MapRewardConfigTemplateByte>(
        {{"5", 1, "101,20#301,3600#1,2", 1000, "UI/Map", "market_5", "Ladle Diner"},
         {"8", 3, "101,20", 1000, "UI/Map", "market_5", "Ladle Diner"}});
    tables.use();
    MapRewardConfigTemplateByte::Lis();  // read now, while the folder is there
    TestIsland::wonUpTo(7)();
}

// The world ends with the diner, so it stands in for the next restaurant.
const Tour newPlaces("island-new-places", {.page = "Main", .prepare = rewardRestaurants},
                     [](TestGame& game, const Snap& snap) {
                         TestIsland island(game);
                         const auto icon = TestIsland::island().GetMap("5");
                         MapMarketConfig closed;
                         closed.mapID = "8";
                         PopupWindowFactory::Create<MarketUnlockPop>()->Init(&closed, icon, false);
                         island.waitFor("MarketUnlockPop");
                         snap("island-restaurant-closed");
                         island.closePopups();

                         icon->Data()->GiveReward();
                         icon->build->setActive(false);
                         dispatch(ROUND_REFRESHED, 5);
                         game.advance(2.6);
                         snap("island-restaurant-opens");
                         island.waitFor("MarketUnlockPop");
                         snap("island-restaurant-rewards");
                         island.closePopups();

                         TestIsland::island().nextIslandIndex = 3;
                         TestIsland::island().Move2NextIsland();
                         island.waitFor("UnlockNewMapPop");
                         snap("island-next-closed");
                         island.closePopups();

                         PopupWindowFactory::Create<ExtraJobTip>()->Show();
                         island.waitFor("ExtraJobTip");
                         snap("island-play-again");
                     });

}

}
