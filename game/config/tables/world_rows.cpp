#include "game/config/tables/world_rows.h"

namespace zr {

template class Table<IslandConfigTemplate, "IslandConfigTemplateByte">;
template class Table<MapConfigTemplate, "MapConfigTemplateByte">;
template class Table<MapCommonConfigTemplate, "MapCommonConfigTemplateByte">;
template class Table<MapSupplyConfigTemplate, "MapSupplyConfigTemplateByte">;
template class Table<DecorationConfigTemplate, "DecorationConfigTemplateByte">;
template class Table<DecorationBindConfigTemplate, "DecorationBindConfigTemplateByte">;
template class Table<RoundConfigTemplate, "RoundConfigTemplateByte">;
template class Table<MapRewardConfigTemplate, "MapRewardConfigTemplateByte">;
template class Table<TimeLinesConfigTemplate, "TimeLinesConfigTemplateByte">;
template class Table<MapTimeLineTemplate, "MapTimeLineTemplateByte">;

}
