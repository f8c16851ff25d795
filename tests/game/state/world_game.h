#pragma once
#include "game/config/auto_config_man.h"
#include "game/config/config_man.h"
#include "game/config/map_data_config.h"
#include "game/game.h"
#include "game/levelentry/market.h"
#include "game/state/game_data_manager.h"
#include "game/state/game_world.h"
#include "game/state/island_man.h"
#include "game/state/level_helper.h"
#include "game/state/player_prefs_ex.h"
#include "game/state/rewards_man.h"
#include "game/state/rounds_man.h"
#include "game/state/storage_man.h"
#include "game/state/util.h"
#include "tests/support/test_engine.h"

/// The packaged world without pages: what the launch prepares, and by hand what levels and the island's page do to it.
class WorldGame : public testing::Test {
protected:
    WorldGame() { enterPage(); }

    static void enterPage() {
        zr::ConfigMan::getInstance()->loadIslandLevelConfigsByIslands(zr::ConfigMan::getInstance()->isLandList);
        zr::storage().initFromJson();
        refresh();
    }
    static void refresh() {
        zr::FragmentMan::getInstance()->updateFragmentCount();
        zr::GameWorld::getInstance()->newestLevel = zr::LevelHelper::GetMaxLevelConfig();
        const auto current = rounds().getCurrentRoundConfig();
        if (!isBoxOpened()) zr::storage().setToClaimRoundId(current->id);
    }
    static zr::RoundsMan& rounds() { return *zr::RoundsMan::getInstance(); }
    static zr::MapmarketController& markets() { return *zr::MapmarketController::getInstance(); }
    static int gems() { return zr::GameDataManager::GetCoinNumberActual(zr::CoinType::Diamond); }

    static void win(const std::string& level) {
        const int map = zr::Util::convertToMapId(level);
        zr::storage().setLevelResultForMapUpgradeData(engine::toText(map), zr::Util::toId(level), true);
        const int next = zr::IslandMan::getInstance()->getNextLevelId(zr::Util::toId(level));
        if (next / 1000 == map) zr::storage().setLevelResultForMapUpgradeData(engine::toText(map), next, false);
        refresh();
    }

    static std::string boxKey() { return "round" + rounds().getCurrentRoundConfig()->id + "Unlock"; }
    static bool isBoxOpened() { return zr::PlayerPrefsEx::GetInt(boxKey()) == 1; }
    /// A tap on the box. Answers the map that it opened, 0 for none.
    static int openBox() {
        const int reward = rounds().getDiamondSum();
        rounds().claimBox();
        zr::GameDataManager::addDiamondActual(reward);
        const auto current = rounds().getCurrentRoundConfig(), next = rounds().getNextRoundConfig();
        zr::PlayerPrefsEx::SetInt(boxKey(), 1);
        if (!next || next->islandId != current->islandId) return 0;
        const int map = next->mapId != current->mapId ? openMap(next->mapId) : 0;
        zr::storage().setMaxUnlockRoundId(zr::Util::toId(next->id));
        refresh();
        return map;
    }
    static int openMap(const std::string& mapId) {
        markets().UnlockMap(mapId);
        zr::storage().updateMapUnlockOrderForUpgradeData(mapId);
        zr::storage().getMapUpgradeData(mapId, false);
        markets().IslandMarket.GetConfig(mapId)->GiveReward();
        return zr::Util::toId(mapId);
    }
    /// The way over to the next island and the tap on its coins there.
    static void enterNextIsland() {
        const auto next = rounds().getNextRoundConfig();
        zr::IslandMan::getInstance()->setCurrentIslandID(zr::Util::toId(next->islandId));
        openMap(next->mapId);
        zr::storage().setMaxUnlockRoundId(zr::Util::toId(next->id));
        refresh();
    }
    static zr::IslandMan::Recommendation recommended(bool optionalToo = false) {
        const auto round = rounds().getCurrentRoundConfig();
        const auto map = zr::IslandMan::getInstance()->getMapInfo(round->mapId);
        return zr::IslandMan::getInstance()->getRecommendedResult(*map, false, !optionalToo, false, false, false, true);
    }

    TestEngine game{{.classes = zr::registerGame, .content = {CONTENT_FOLDER}}};
};
