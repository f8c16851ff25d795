/*
 * Emits the member code of the upgrade and unlock tables through explicit instantiation
 * definitions.
 */
#include "game/config/tables/upgrades.h"

namespace zr {

template class Table<UpgradeConfigTemplate, "UpgradeConfigTemplateByte">;
template class Table<RegionUnlockConfigTemplate, "RegionUnlockConfigTemplateByte">;
template class Table<LevelUnlockConfigTemplate, "LevelUnlockConfigTemplateByte">;

}
