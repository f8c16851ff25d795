/*
 * Sets up a game world for tests and plays it forward through static steps that stand in for the
 * pages. enterPage loads tables and save, win records a level and opens the next, openBox claims a
 * round and moves on, and enterNextIsland crosses to another island. These steps share the live
 * save record and the preferences, and each ends with refresh where it changed levels or rounds,
 * because the derived counts are not brought up to date otherwise. SmallWorld runs the same steps
 * on tiny tables that it writes itself.
 */
#pragma once
#include <unistd.h>

#include "engine/data/files.h"
#include "engine/data/nrbf.h"
#include "game/config/auto_config_man.h"
#include "game/config/config_man.h"
#include "game/config/map_data_config.h"
#include "game/config/tables/levels.h"
#include "game/game.h"
#include "game/levelentry/market.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/economy/rewards_man.h"
#include "game/state/game_world.h"
#include "game/state/progress/island_man.h"
#include "game/state/progress/level_helper.h"
#include "game/state/progress/rounds_man.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/state/save/storage_man.h"
#include "game/state/util.h"
#include "tests/support/test_engine.h"

/// The packaged world without pages: what the launch prepares, and by hand what levels and the island's page do to it.
class WorldGame : public testing::Test {
protected:
    explicit WorldGame(std::vector<std::string> content = {CONTENT_FOLDER})
        : game({.classes = zr::registerGame, .content = std::move(content)}) {
        enterPage();
    }

    static void enterPage() {
        // Tables come first, then the save, then refresh, which needs both. A second call plays
        // the next start: the live record is replaced by what was stored.
        zr::ConfigMan::getInstance()->loadIslandLevelConfigsByIslands(zr::ConfigMan::getInstance()->isLandList);
        zr::storage().initFromJson();
        refresh();
    }
    static void refresh() {
        // Has to follow a change to levels or rounds. Once the box is opened, the round to claim
        // is left as it was.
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
        // Recording a failure opens the next level without a star, as 5021 after 5011. The
        // division leaves out a next level that belongs to another map.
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
        // Both are fetched before setMaxUnlockRoundId moves the current round on. boxKey is built
        // from the current round too, so the mark below must also be set before that.
        const auto current = rounds().getCurrentRoundConfig(), next = rounds().getNextRoundConfig();
        zr::PlayerPrefsEx::SetInt(boxKey(), 1);
        // At the end of an island the round does not move. The box stays marked as opened, and
        // enterNextIsland does the rest.
        if (!next || next->islandId != current->islandId) return 0;
        const int map = next->mapId != current->mapId ? openMap(next->mapId) : 0;
        zr::storage().setMaxUnlockRoundId(zr::Util::toId(next->id));
        refresh();
        return map;
    }
    static int openMap(const std::string& mapId) {
        markets().UnlockMap(mapId);
        zr::storage().updateMapUnlockOrderForUpgradeData(mapId);
        // With false a missing record is made, so the map has progress from here on.
        zr::storage().getMapUpgradeData(mapId, false);
        markets().IslandMarket.GetConfig(mapId)->GiveReward();
        return zr::Util::toId(mapId);
    }
    /// The way over to the next island and the tap on its coins there.
    static void enterNextIsland() {
        // Expects a next round to exist; Journey calls this on the tag new-world.
        const auto next = rounds().getNextRoundConfig();
        zr::IslandMan::getInstance()->setCurrentIslandID(zr::Util::toId(next->islandId));
        openMap(next->mapId);
        zr::storage().setMaxUnlockRoundId(zr::Util::toId(next->id));
        refresh();
    }
    static zr::IslandMan::Recommendation recommended(bool optionalToo = false) {
        const auto round = rounds().getCurrentRoundConfig();
        const auto map = zr::IslandMan::getInstance()->getMapInfo(round->mapId);
        return zr::IslandMan::getInstance()->getRecommendedResult(
            *map, {.ignoreOptionalLevel = !optionalToo, .IsPink = false, .IsNormalLevel = true});
    }

    TestEngine game;
};

/// Two islands in small: map 5 with two rounds, map 1 and over the water map 3 with one each. Two slots make a round,
/// and a closing row ends the world.
class SmallWorld : public WorldGame {
protected:
    // The tables are written while the argument for the base is made, before the engine starts,
    // which is why the helpers are static. Their folder stands before the packaged content so that
    // its tables are the ones in use.
    SmallWorld() : WorldGame({tables(), CONTENT_FOLDER}) {}

private:
    template <class T>
    static void write(const std::string& folder, std::string_view rowName, const std::vector<typename T::Row>& rows) {
        const auto& type = engine::fieldType<std::vector<typename T::Row>>();
        engine::files::write(engine::concat(folder, "/Config/", T::kName),
                             engine::writeTable(&rows, type, T::kName, rowName));
    }
    static std::string tables() {
        using namespace zr;
        // The process number keeps test runs side by side out of each other's folder.
        const std::string folder = testing::TempDir() + "/copper_ladle_small_world_" + engine::toText(int(getpid()));
        write<IslandConfigTemplateByte>(folder, "IslandConfigTemplate",
                                        {{.key = "1"}, {.key = "2"}, {.key = "3", .activity = 1}});
        write<MapCommonConfigTemplateByte>(folder, "MapCommonConfigTemplate",
                                           {{.key = "island1:5", .priority = 1},
                                            {.key = "island1:1", .priority = 2},
                                            {.key = "island2:3", .priority = 1},
                                            {.key = "island3:8", .priority = 1}});
        std::vector<RoundConfigTemplate> rounds;
        std::vector<LevelConfigTemplate> levels;
        const auto round = [&](int map, int firstSlot, const char* island) {
            // Two slots of three stars: map 5 from slot 3 spans 5031 to 5043, and the loop keeps
            // the last digits 1 to 3, which makes six levels. The first star of each slot carries
            // a fragment, so two wins meet unlockFragmentCount. count includes the round about to
            // be added: the second one gets id 1 and a running total of 4 slots.
            const int first = map * 1000 + firstSlot * 10 + 1, last = first + 12;
            const int count = int(rounds.size()) + 1;
            rounds.push_back({.key = engine::toText(count - 1),
                              .levelRegion = engine::concat("[", first, ",", last, "]"),
                              .unlockFragmentCount = 2,
                              .mapId = engine::toText(map),
                              .islandId = island,
                              .totalLevelCount = count * 2,
                              .roundboxReward = "[101,5]"});
            for (int level = first; level <= last; ++level)
                if (level % 10 >= 1 && level % 10 <= 3)
                    levels.push_back({.key = engine::toText(level),
                                      .mapId = engine::toText(map),
                                      .unlockFragment = level % 10 == 1});
        };
        // The order of these calls gives the round ids 0 to 4, and the row for map 8 closes the
        // world.
        round(5, 1, "1");
        round(5, 3, "1");
        round(1, 1, "1");
        round(3, 1, "2");
        round(8, 1, "3");
        write<RoundConfigTemplateByte>(folder, "RoundConfigTemplate", rounds);
        write<LevelConfigTemplateByte>(folder, "LevelConfigTemplate", levels);
        write<MapRewardConfigTemplateByte>(
            folder, "MapRewardConfigTemplate",
            {{.key = "1", .reward = "302,1", .coinMax = 50000}, {.key = "3", .reward = "302,1", .coinMax = 50000}});
        // Entries are parted by semicolons. Those with x for a count or with fields left out yield
        // nothing when the table is rolled.
        write<RewardConfigTemplateByte>(folder, "RewardConfigTemplate",
                                        {{.key = "pick", .rewardtype = 1, .parameter = "1,5,1;2,6,0;3,7,3;4,x,9;5"},
                                         {.key = "all", .rewardtype = 2, .parameter = "1,3;101,20;101"},
                                         {.key = "counts", .rewardtype = 3, .parameter = "301,60,120"},
                                         {.key = "pickCount", .rewardtype = 4, .parameter = "1,2,4,1;801,1,2,100"},
                                         {.key = "unknown", .rewardtype = 5, .parameter = "1,3"}});
        return folder;
    }
};
