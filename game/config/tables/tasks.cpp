#include "game/config/tables/tasks.h"

namespace zr {

template class Table<Task2ConfigTemplate, "Task2ConfigTemplateByte">;
template class Table<TaskBonus2ConfigTemplate, "TaskBonus2ConfigTemplateByte">;
template class Table<TaskConfigTemplate, "TaskConfigTemplateByte">;
template class Table<TaskBonusConfigTemplate, "TaskBonusConfigTemplateByte">;
template class Table<AchievementConfigTemplate, "AchievementConfigTemplateByte">;

}
