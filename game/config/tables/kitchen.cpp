#include "game/config/tables/kitchen.h"

namespace zr {

template class Table<FoodConfigTemplate, "FoodConfigTemplateByte">;
template class Table<FormulaConfigTemplate, "FormulaConfigTemplateByte">;
template class Table<CombineNameConfigTemplate, "CombineNameConfigTemplateByte">;
template class Table<FoodGroupConfigTemplate, "FoodGroupConfigTemplateByte">;
template class Table<CookAreaConfigTemplate, "CookAreaConfigTemplateByte">;
template class Table<DishAreaConfigTemplate, "DishAreaConfigTemplateByte">;
template class Table<TrayAreaConfigTemplate, "TrayAreaConfigTemplateByte">;
template class Table<SpareAreaConfigTemplate, "SpareAreaConfigTemplateByte">;
template class Table<AnimAreaConfigTemplate, "AnimAreaConfigTemplateByte">;

}
