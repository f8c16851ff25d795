#pragma once
#include <memory>
#include <string>

#include "game/config/level_config.h"

namespace zr {

class MapDataConfig;
class MapUpgradeData;
enum class UpgradeType;

/// Everything about the state of one level, worked out from the tables and the save at each call. A level id is
/// map * 1000 + slot * 10 + star: 5023 is the third star of the second slot of map 5. A slot's levels are passed star
/// by star; a round of slots opens when the box before it does.
class LevelHelper {
public:
    using Level = std::shared_ptr<LevelConfig>;

    static int levelIdToIndex(const std::string& levelId);     ///< of the slot in its map, from 0
    static int levelIdToSubIndex(const std::string& levelId);  ///< the star, 1 to 3
    static std::string toLevelId(int originMapId, int levelIndex, int subNum);
    static int Translate2BMLevelId(int levelId);  ///< the number of a level in reports

    static bool isLevelPass(const std::string& levelId);
    static bool isLevelOpen(const std::string& levelId);  ///< of ordinary maps; activities ask `MapHelper`
    static bool isFrontLevelPassed(const std::string& levelId);
    static int getFrontLevelId(const std::string& levelId);   ///< the level that opens this one
    static int getLevelProgress(const std::string& levelId);  ///< passed stars of the slot; -1 while it is closed
    static bool isRoundUnlocked(const std::string& levelId);
    static bool isRoundLocked(const std::string& levelId) { return !isRoundUnlocked(levelId); }
    static bool isNextRoundFirstLevel(const std::string& levelId);
    static bool isPassedFirstLevel();
    static bool canShowFind3StarTips(const std::string& levelId);

    // Replays
    static bool isLevelReopen(const std::string& levelId);
    static bool hasSiblingReopen(const LevelConfig& level);
    static Level GetlevelReopen();  ///< the newest one

    // A slot, given by any of its levels
    static int getUnlockStarCount(const LevelConfig& level);
    static Level getNearestLevelInfo(const LevelConfig& level);  ///< the first star that is still to be played
    static bool hasFragment(const LevelConfig& level);
    static bool isFragmentCollected(const LevelConfig& level);
    static bool needFetchFragment(const LevelConfig& level);  ///< also true for a slot without a fragment
    static bool isFragmentCollectingLevel(const LevelConfig& level);
    static bool checkAndCollectFragment(const LevelConfig& level) { return isFragmentCollectingLevel(level); }
    static bool canShowFragment(const LevelConfig& level);

    // The frontier of the game
    static Level GetMaxLevelConfig(const std::string& islandId = "");          ///< the level to play next
    static Level GetMaxUnlockedLevelConfig(const std::string& islandId = "");  ///< the slot that it belongs to
    static int getUnlockMaxLevel(const std::string& islandId);                 ///< the same for one island
    static Level GetLevelByPassType(ELevelPassType passType);  ///< the last open, unpassed level with such a target
};

/// The same for one map.
class MapHelper {
public:
    using Level = std::shared_ptr<LevelConfig>;

    static bool isLevelOpen(const std::string& levelId);
    static bool isActivityLevelOpen(const std::string& levelId, const std::string& activityInstance);
    static int getLevelEnterTime(const std::string& levelId);
    /// The highest passed level, or the one to play next; 0 when there is none.
    static int getNewestLevel(int mapId, bool passed);
    static int getNextNeighborLevel(int levelId, const MapDataConfig& map);
    static int getMaxUnlockLevel(const MapDataConfig& map);
    static Level SearchMinNotFinishLevel(const MapDataConfig* map);

    static int _getCurrentUpgradeLevel(const MapDataConfig& map, UpgradeType type, bool onlyUnlocked);
    static int getCurrentFoodUpgradeLevel(const MapDataConfig& map, bool onlyUnlocked);
    static int getCurrentKitchenUpgradeLevel(const MapDataConfig& map, bool onlyUnlocked);
    static int getTotalFoodUpgradeLevel(const MapDataConfig& map, bool onlyUnlocked);
};

}
