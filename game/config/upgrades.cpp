/*
 * Fills upgrade and unlock settings from their rows and finds an item's upgrade by level.
 */
#include "game/config/upgrades.h"

#include "game/config/tables/upgrade_rows.h"

namespace zr {

void UpgradeConfig::unmarshal(const UpgradeConfigTemplate& row) {
    row.fill(*this);
    mapId = row.mapid;
}

// Matches the `level` field, not the list position; null if no entry has it.
std::shared_ptr<UpgradeConfig> UpgradeConfigBundle::getConfig(int level) const {
    const auto found = std::ranges::find(upgradeConfigList, level, [](auto& config) { return config->level; });
    return found == upgradeConfigList.end() ? nullptr : *found;
}

void RegionUnlockConfig::unmarshal(const RegionUnlockConfigTemplate& row) {
    id = intOf(row.key);
    // Must precede `fill`, which reads the row.
    if (row.level.empty()) row.level = "[0]";
    row.fill(*this);
}

void LevelUnlockConfig::unmarshal(const LevelUnlockConfigTemplate& row) { row.fill(*this); }

}
