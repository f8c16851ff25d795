/*
 * Collects the bonus levels and their customer timelines by map, and hands them to the manager
 * that answers questions about them. BonusLevelConfig reads the tables; BonusLevelMan copies the
 * result in loadLocalConfig, which must run before getLevelId can find anything.
 */
#include "game/config/bonus_level.h"

#include "game/config/config_man.h"
#include "game/config/level_config.h"
#include "game/config/tables/levels.h"
#include "game/config/tables/world_rows.h"

namespace zr {

void BonusLevelConfig::unmarshal() {
    // Sets the diamonds of three steps and leaves their scoreLimit at 0.
    for (const int gems : {3, 6, 10}) bonusList.emplace_back().unmarshal(gems);
    forEachRow<MapTimeLineTemplateByte>([this](const MapTimeLineTemplate& row) {
        auto timeline = std::make_shared<CustomerLevelConfig>();
        timeline->unmarshal(row);
        // The key is a level id: 5999 / 1000 files the timeline under map 5.
        customerLevelMap.set(intOf(row.key) / 1000, timeline);
    });
    forEachRow<MapLevelConfigTemplateByte>([this](const MapLevelConfigTemplate& row) {
        auto level = std::make_shared<LevelConfig>();
        level->unmarshal(row);
        levelConfigMap.set(level->mapId, level);
    });
}

bool BonusLevelMan::isBonusLevel(const std::string& levelId) const {
    // "5999" leaves 999 and is a bonus level. Text that is not a number counts as 0 and is not.
    return engine::tryParseInt(levelId).value_or(0) % 1000 == BONUS_LEVEL;
}

void BonusLevelMan::loadLocalConfig() {
    bonusLevelConfig = ConfigMan::getInstance()->getBonusLevelConfig();
    // Loading also clears the play record, even when no configuration is found; the limits then
    // keep their former values.
    bonusLevelData = {};
    if (!bonusLevelConfig) return;
    needCoins = bonusLevelConfig->needCoins;
    playerMinLevel = bonusLevelConfig->playerMinLevel;
    needCoinsOffset = bonusLevelConfig->needCoinsOffset;
    refreshInterval = bonusLevelConfig->refreshInterval;
    maxPlayTime = bonusLevelConfig->maxPlayTime;
    bonusList = bonusLevelConfig->bonusList;
    customerLevelMap = bonusLevelConfig->customerLevelMap;
    levelConfigMap = bonusLevelConfig->levelConfigMap;
}

int BonusLevelMan::getLevelId(const std::string& mapId) const {
    const std::shared_ptr<LevelConfig> level = levelConfigMap.get(mapId);
    return level ? intOf(level->levelId) : -1;
}

}
