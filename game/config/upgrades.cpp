#include "game/config/upgrades.h"

#include "game/config/tables/upgrade_rows.h"

namespace zr {

void UpgradeConfig::unmarshal(const UpgradeConfigTemplate& row) {
    id = row.id;
    level = row.level;
    namekey = row.namekey;
    name = row.name;
    image = row.image;
    type = UpgradeType(row.type);
    areaIds = bracketList(row.areaIds);
    foodIds = bracketList(row.foodIds);
    cash = row.cash;
    diamond = row.diamond;
    unlockLevelId = row.unlockLevelId;
    recommendLevel = row.recommendLevel;
    recommendPriority = row.recommendPriority;
    showPriority = row.showPriority;
    mapId = row.mapid;
}

std::shared_ptr<UpgradeConfig> UpgradeConfigBundle::getConfig(int level) const {
    const auto found = std::ranges::find(upgradeConfigList, level, [](auto& config) { return config->level; });
    return found == upgradeConfigList.end() ? nullptr : *found;
}

void RegionUnlockConfig::unmarshal(const RegionUnlockConfigTemplate& row) {
    id = intOf(row.key);
    if (row.level.empty()) row.level = "[0]";
    level = bracketList(row.level);
    levelRange = bracketList(row.levelRange);
}

void LevelUnlockConfig::unmarshal(const LevelUnlockConfigTemplate& row) {
    upgradeId = row.upgradeId;
    level = row.level;
    levelId = row.levelId;
}

}
