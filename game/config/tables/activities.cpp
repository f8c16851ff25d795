#include "game/config/tables/activities.h"

namespace zr {

template class Table<EventConfigTemlate, "EventConfigTemlateByte">;
template class Table<CollectionactivityConfigTemlate, "CollectionactivityConfigTemlateByte">;
template class Table<MarathonConfigTemplate, "MarathonConfigTemplateByte">;
template class Table<BoostsWinConfigTemplate, "BoostsWinConfigTemplateByte">;
template class Table<BeginnerActivity2ConfigTemlate, "BeginnerActivity2ConfigTemlateByte">;
template class Table<BattlePassBenefitConfigTemplate, "BattlePassBenefitConfigTemplateByte">;
template class Table<BattlepassRewardConfigTemplate, "BattlepassRewardConfigTemplateByte">;
template class Table<TruckGeneralConfigTemplate, "TruckGeneralConfigTemplateByte">;

}
