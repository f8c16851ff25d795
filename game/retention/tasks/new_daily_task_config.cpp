#include "game/retention/tasks/new_daily_task_config.h"

#include "game/config/tables/tasks.h"

namespace zr {

void NewDailyTaskConfig::unmarshal(const Task2ConfigTemplate& row) {
    key = row.key;
    tasktype = row.tasktype;
    count = row.count;
    name = row.name;
    desc = row.desc;
    reward = row.reward;
    probability = row.probability;
    image = row.image;
    type = row.type;
    GOTO = row.Goto;
    valid = row.valid;
    condition = row.condition;
}

}
