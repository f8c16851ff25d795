#include "game/config/tables/levels.h"

namespace zr {

template class Table<LevelConfigTemplate, "LevelConfigTemplateByte">;
template class Table<MapLevelConfigTemplate, "MapLevelConfigTemplateByte">;

}
