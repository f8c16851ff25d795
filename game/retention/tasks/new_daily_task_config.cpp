#include "game/retention/tasks/new_daily_task_config.h"

#include "game/config/tables/tasks.h"

namespace zr {

void NewDailyTaskConfig::unmarshal(const Task2ConfigTemplate& row) {
    row.fill(*this);
    GOTO = row.Goto;
}

}
