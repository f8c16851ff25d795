/*
 * Lays out the rows of two level tables, one for ordinary levels and one for bonus levels. Each
 * row type ends with a COLUMNS list that names all its members in declaration order, and
 * GAME_TABLE then ties the row type to a table name. Numbers start at 0 and text starts empty, so
 * a row that has not been filled holds no stray values.
 */
#pragma once
#include "game/config/table.h"

namespace zr {

struct LevelConfigTemplate {
    // Map 12, slot 3, star 2 gives 12000 + 30 + 2 = 12032. A slot must stay below 100, since slot
    // 100 would carry into the keys of the next map.
    std::string key;    ///< map × 1000 + slot × 10 + star
    std::string mapId;  ///< whose kitchen is used
    int unlockFragment = 0, shuffleTimeline = 0, overlappedDefaultPatience = 0, levelPassType = 0, levelPassValue = 0;
    int timeout = 0;  ///< seconds; 0: the level ends with its last customer
    int newFoodId = 0, bonusDiamond = 0, levelFailType = 0, isHard = 0, customerCount = 0;
    float minDensity = 0, maxDensity = 0, maxSpawn = 0, minSpawn = 0, handSpeed = 0;
    std::string foodWeightFix;
    int chefChallenge = 0, partyCoins = 0, localThreshold = 0, localSize = 0, subId = 0;
    std::string cookerType, cookerLevel, dynamicFoodweightTryTimes, dynamicFoodweightWeight1, dynamicFoodweightWeight2,
        dynamicFoodweightWeight3;
    int lvNum = 0;
    std::string lockedFoods, overlappedRangePatience;
    int vipProbability = 0;
    // Max spawn stands before min spawn here, the reverse of the bonus row, so neither list can be
    // copied for the other.
    COLUMNS(key, mapId, unlockFragment, shuffleTimeline, overlappedDefaultPatience, levelPassType, levelPassValue,
            timeout, newFoodId, bonusDiamond, levelFailType, isHard, customerCount, minDensity, maxDensity, maxSpawn,
            minSpawn, handSpeed, foodWeightFix, chefChallenge, partyCoins, localThreshold, localSize, subId, cookerType,
            cookerLevel, dynamicFoodweightTryTimes, dynamicFoodweightWeight1, dynamicFoodweightWeight2,
            dynamicFoodweightWeight3, lvNum, lockedFoods, overlappedRangePatience, vipProbability)
};

/// The bonus level of a map, map × 1000 + 999.
struct MapLevelConfigTemplate {
    std::string key, mapId;
    int unlockFragment = 0, shuffleTimeline = 0;
    std::string overlappedRangePatience, levelFailTypes;
    int levelPassType = 0, levelPassValue = 0, timeout = 0, customerCount = 0;
    float minDensity = 0;
    int maxDensity = 0, minSpawn = 0, maxSpawn = 0, bonusDiamond = 0;
    COLUMNS(key, mapId, unlockFragment, shuffleTimeline, overlappedRangePatience, levelFailTypes, levelPassType,
            levelPassValue, timeout, customerCount, minDensity, maxDensity, minSpawn, maxSpawn, bonusDiamond)
};

GAME_TABLE(LevelConfigTemplateByte, LevelConfigTemplate, atLaunch(5))
GAME_TABLE(MapLevelConfigTemplateByte, MapLevelConfigTemplate)

}
