#include "game/config/level_config.h"

#include "game/config/config_man.h"
#include "game/config/map_data_config.h"
#include "game/config/tables/levels.h"

namespace zr {

void LevelConfig::unmarshal(const LevelConfigTemplate& row) {
    levelId = row.key;
    originMapId = engine::toText(intOf(levelId) / 1000);
    mapId = row.mapId;
    unlockFragment = row.unlockFragment;
    shuffleTimeline = row.shuffleTimeline;
    overlappedDefaultPatience = row.overlappedDefaultPatience;
    levelPassType = row.levelPassType;
    levelPassValue = row.levelPassValue;
    newFoodId = row.newFoodId;
    bonusDiamond = row.bonusDiamond;
    levelFailType = row.levelFailType;
    timeout = row.timeout;
    isHard = row.isHard;
    customerCount = row.customerCount;
    maxDensity = row.maxDensity;
    maxSpawn = row.maxSpawn;
    minSpawn = row.minSpawn;
    handSpeed = row.handSpeed;
    foodWeightFix = row.foodWeightFix;
    minDensity = row.minDensity;
    chefChallenge = row.chefChallenge;
    partyCoins = row.partyCoins;
    localThreshold = row.localThreshold;
    localSize = row.localSize;
    subId = row.subId;
    cookerType = row.cookerType;
    cookerLevel = row.cookerLevel;
    lvNum = row.lvNum;
    lockedFoods = row.lockedFoods;
    vipProbability = row.vipProbability;
    shuffleCustomer = shuffleTimeline != 1;
    logLevelId = refLevelId;
    readPatience(row.overlappedRangePatience);
    addFailType();

    const std::vector<std::string> items = bracketList(cookerType), levels = bracketList(cookerLevel);
    if (items.size() == levels.size())
        for (size_t i = 0; i < items.size(); ++i) upgradeLevelMap.set(items[i], levels[i]);

    dynamicFoodweightTryTimes = bracketList(row.dynamicFoodweightTryTimes);
    const std::string* weights[] = {&row.dynamicFoodweightWeight1, &row.dynamicFoodweightWeight2,
                                    &row.dynamicFoodweightWeight3};
    for (size_t i = 0; i < std::min(dynamicFoodweightTryTimes.size(), std::size(weights)); ++i)
        dynamicFoodweightWeights.push_back(*weights[i]);
}

void LevelConfig::unmarshal(const MapLevelConfigTemplate& row) {
    levelId = row.key;
    originMapId = engine::toText(intOf(levelId) / 1000);
    mapId = row.mapId;
    unlockFragment = row.unlockFragment;
    shuffleTimeline = row.shuffleTimeline;
    levelPassType = row.levelPassType;
    levelPassValue = row.levelPassValue;
    bonusDiamond = row.bonusDiamond;
    timeout = row.timeout;
    customerCount = row.customerCount;
    maxDensity = float(row.maxDensity);
    maxSpawn = float(row.maxSpawn);
    minSpawn = float(row.minSpawn);
    minDensity = row.minDensity;
    shuffleCustomer = shuffleTimeline != 1;
    logLevelId = refLevelId;
    readPatience(row.overlappedRangePatience);
    if (row.levelFailTypes.empty())
        addFailType();
    else
        levelFailTypes = bracketList(row.levelFailTypes);
}

void LevelConfig::readPatience(const std::string& range) {
    minPatience = overlappedDefaultPatience;
    maxPatience = -1;
    const std::vector<std::string> ends = bracketList(range);
    if (ends.size() < 2) return;
    minPatience = intOf(ends[0]);
    maxPatience = intOf(ends[1]);
}

void LevelConfig::addFailType() {  // a level without a rule has the entry "0"
    const std::string type = engine::toText(levelFailType);
    if (std::ranges::find(levelFailTypes, type) != levelFailTypes.end()) return;
    if (levelFailType != 0 || levelFailTypes.empty()) levelFailTypes.push_back(type);
}

bool LevelConfig::isReferenceLevel() const {
    return engine::tryParseInt(mapId).value_or(0) > 0 && mapId != originMapId;
}

int LevelConfig::getPatience() const {
    return maxPatience == -1 ? minPatience : engine::random().range(minPatience, maxPatience + 1);
}

bool LevelConfig::hasLevelFailType(ELevelFailedType type) const {
    return std::ranges::find(levelFailTypes, engine::toText(int(type))) != levelFailTypes.end();
}

std::shared_ptr<MapDataConfig> LevelConfig::getMapDataConfig() const {
    return ConfigMan::getInstance()->getMapDataConfig(intOf(originMapId) < 1 ? mapId : originMapId);
}

std::vector<std::shared_ptr<LevelConfig>> LevelConfig::getSubLevels() const {
    const std::shared_ptr<MapDataConfig> map = getMapDataConfig();
    return map ? map->getSubLevels(intOf(levelId) / 10) : std::vector<std::shared_ptr<LevelConfig>>();
}

bool LevelConfig::isMustPlay() const {
    for (const std::shared_ptr<LevelConfig>& level : getSubLevels())
        if (level->unlockFragment > 0) return intOf(level->levelId) >= intOf(levelId);
    return false;
}

}
