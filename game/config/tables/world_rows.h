#pragma once
#include "game/config/table.h"

namespace zr {

struct IslandConfigTemplate {
    std::string key, islandName, imagePath, islandIcon;
    int initiallyUnlocked = 0;
    std::string unlockImage;
    int debug = 0, centerLocked = 0;
    int activity = 0;  ///< not 0: outside the ordinary chain of islands
    std::string islandMusic;
    int coinEffect = 0;
    COLUMNS(key, islandName, imagePath, islandIcon, initiallyUnlocked, unlockImage, debug, centerLocked, activity,
            islandMusic, coinEffect)
};

/// The display numbers of a map's slots on the island page, the end excluded.
struct MapConfigTemplate {
    std::string key, islandId;
    int levelCount = 0;
    std::string levelBegin, levelEnd;
    COLUMNS(key, islandId, levelCount, levelBegin, levelEnd)
};

/// Keyed by "island" + island id + ":" + map id.
struct MapCommonConfigTemplate {
    std::string key, mapMusic;
    int priority = 0;
    std::string upgradeImage;
    int dynamicTimeLine = 0, spawnMode = 0;
    COLUMNS(key, mapMusic, priority, upgradeImage, dynamicTimeLine, spawnMode)
};

/// One area of a kitchen, keyed by its id; the rows stand in board order.
struct MapSupplyConfigTemplate {
    std::string key, mapId, ccbName, areaName;
    int zorder = 0;
    COLUMNS(key, mapId, ccbName, areaName, zorder)
};

struct DecorationConfigTemplate {
    std::string key;
    int mapId = 0, decorationId = 0;
    std::string srcList;
    COLUMNS(key, mapId, decorationId, srcList)
};

/// When a decoration is there, and which of its pictures shows.
struct DecorationBindConfigTemplate {
    std::string key;
    int mapId = 0, decorationId = 0, limitType = 0, limitValue = 0, bindAreaVisible = 0, bindType = 0;
    std::string bindValue;
    COLUMNS(key, mapId, decorationId, limitType, limitValue, bindAreaVisible, bindType, bindValue)
};

struct RoundConfigTemplate {
    std::string key, levelRegion;
    int unlockFragmentCount = 0;
    std::string mapId, islandId;
    int totalLevelCount = 0;  ///< display numbers up to the end of this round
    std::string roundboxReward;
    COLUMNS(key, levelRegion, unlockFragmentCount, mapId, islandId, totalLevelCount, roundboxReward)
};

/// What opening a map's market pays.
struct MapRewardConfigTemplate {
    std::string key;
    int islandId = 0;
    std::string reward;
    int coinMax = 0;
    std::string imagePath, image, titleText;
    FIELDS(key, islandId, reward, coinMax, imagePath, image, titleText)
};

/// The authored customers of a level, as JSON.
struct TimeLinesConfigTemplate {
    std::string key, mapId, timeline, NotShowNPC;
    FIELDS(key, mapId, timeline, NotShowNPC)
};

/// The same for bonus levels.
struct MapTimeLineTemplate {
    std::string key, timeline;
    FIELDS(key, timeline)
};

GAME_TABLE(IslandConfigTemplateByte, IslandConfigTemplate)
GAME_TABLE(MapConfigTemplateByte, MapConfigTemplate, atLaunch(4))
GAME_TABLE(MapCommonConfigTemplateByte, MapCommonConfigTemplate)
GAME_TABLE(MapSupplyConfigTemplateByte, MapSupplyConfigTemplate)
GAME_TABLE(DecorationConfigTemplateByte, DecorationConfigTemplate)
GAME_TABLE(DecorationBindConfigTemplateByte, DecorationBindConfigTemplate)
GAME_TABLE(RoundConfigTemplateByte, RoundConfigTemplate)
GAME_TABLE(MapRewardConfigTemplateByte, MapRewardConfigTemplate)
GAME_TABLE(TimeLinesConfigTemplateByte, TimeLinesConfigTemplate, atLaunch(21))
GAME_TABLE(MapTimeLineTemplateByte, MapTimeLineTemplate)

}
