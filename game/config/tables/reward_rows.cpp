#include "game/config/tables/reward_rows.h"

namespace zr {

template class Table<BoostsConfigTemplate, "BoostsConfigTemplateByte">;
template class Table<RewardConfigTemplate, "RewardConfigTemplateByte">;
template class Table<RewardMapConfigTemplate, "RewardMapConfigTemplateByte">;
template class Table<RewardAdConfigTemplate, "RewardAdConfigTemplateByte">;

}
