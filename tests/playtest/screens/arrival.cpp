/*
 * Shows the rewards that a player finds on arriving at the island, first a few and then many. The
 * rewards have to be added before arrive is called, as it runs the island's chain of actions,
 * waits for the reward popup, takes the picture and confirms.
 */
#include "game/state/economy/game_data_manager.h"
#include "game/state/save/storage_man.h"
#include "game/worldmap/island/island_item.h"
#include "game/worldmap/page/main_scene.h"
#include "tests/playtest/tour.h"

namespace playtest {

namespace {

using namespace zr;

const Tour arrival("arrival", {.page = "Main"}, [](TestGame& game, const Snap& snap) {
    const auto arrive = [&](const char* picture) {
        MainScene::current()->runChain(MainScene::current()->islandItem->GetActionList());
        game.until([&] { return game.isOpen("StoreCongratulationGet"); }, 2);
        game.advance(1.5);
        snap(picture);
        game.tap("confirm");
        // Lets the popup go away, so that the next round starts from a quiet island.
        game.advance(4);
    };
    game.advance(2);
    GameDataManager::addCoinActual(240);
    GameDataManager::addDiamondActual(5);
    arrive("arrival-unseen-rewards");

    GameDataManager::addCoinActual(1500);
    GameDataManager::addDiamondActual(50);
    GameDataManager::SetAddPowerUnlimitedTime(1800);
    storage().unlimitBoostData.set(BoostType::AUTO_SERVE, UnlimitBoostData(7200));
    for (const BoostType boost : {BoostType::SUPER_COOK, BoostType::DOUBLE_PROFIT, BoostType::INSTANT_COOK})
        storage().setBoostData(boost, 9, false);
    arrive("arrival-many-rewards");
});

}

}
