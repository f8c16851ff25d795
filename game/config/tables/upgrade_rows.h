#pragma once
#include "game/config/table.h"

namespace zr {

/// One upgrade level of one item of a map's market. Rows of an item share `id`; level 0 is what the player starts with.
struct UpgradeConfigTemplate {
    std::string key;
    int id = 0, level = 0, mapid = 0;
    std::string name, namekey, iamgePath, image, viewPosition;
    float Scale = 0;  ///< negative mirrors the picture
    std::string Station;
    float InsideScale = 0;
    std::string InsideStation;
    int type = 0;
    std::string foodIds;
    int cash = 0, diamond = 0;  ///< the price of reaching this level
    int recommendLevel = 0, recommendPriority = 0, showPriority = 0;
    std::string areaIds;
    int unlockLevelId = 0;  ///< of the level-1 row; 0: follows from the areas and foods
    COLUMNS(key, id, level, mapid, name, namekey, iamgePath, image, viewPosition, Scale, Station, InsideScale,
            InsideStation, type, foodIds, cash, diamond, recommendLevel, recommendPriority, showPriority, areaIds,
            unlockLevelId)
};

/// A kitchen area that is not open from the start.
struct RegionUnlockConfigTemplate {
    std::string key, mapId;
    mutable std::string level;  ///< an empty one is written out as "[0]" when the map is built
    std::string levelRange, levelId;
    COLUMNS(key, mapId, level, levelRange, levelId)
};

/// An upgrade level that every level from `levelId` on starts with, whatever was bought.
struct LevelUnlockConfigTemplate {
    std::string key;
    int upgradeId = 0, level = 0, levelId = 0;
    COLUMNS(key, upgradeId, level, levelId)
};

GAME_TABLE(UpgradeConfigTemplateByte, UpgradeConfigTemplate)
GAME_TABLE(RegionUnlockConfigTemplateByte, RegionUnlockConfigTemplate)
GAME_TABLE(LevelUnlockConfigTemplateByte, LevelUnlockConfigTemplate)

}
