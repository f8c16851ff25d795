/*
 * Explicitly instantiates the four reward tables, so that their member code is emitted in this
 * translation unit.
 */
#include "game/config/tables/rewards.h"

namespace zr {

template class Table<BoostsConfigTemplate, "BoostsConfigTemplateByte">;
template class Table<RewardConfigTemplate, "RewardConfigTemplateByte">;
template class Table<RewardMapConfigTemplate, "RewardMapConfigTemplateByte">;
template class Table<RewardAdConfigTemplate, "RewardAdConfigTemplateByte">;

}
