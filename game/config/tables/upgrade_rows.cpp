#include "game/config/tables/upgrade_rows.h"

namespace zr {

template class Table<UpgradeConfigTemplate, "UpgradeConfigTemplateByte">;
template class Table<RegionUnlockConfigTemplate, "RegionUnlockConfigTemplateByte">;
template class Table<LevelUnlockConfigTemplate, "LevelUnlockConfigTemplateByte">;

}
