#include "game/retention/tasks/new_daily_task_man.h"

#include "game/config/auto_config_man.h"
#include "game/retention/new_daily_task_config.h"
#include "game/state/global_config.h"
#include "game/state/progress/level_helper.h"
#include "game/state/save/storage_man.h"

namespace zr {

bool NewDailyTaskMan::IsUnlock() const {
    return LevelHelper::isLevelPass(engine::toText(GlobalConfig::taskUnlockLevel));
}

int NewDailyTaskMan::getTaskIdBySlot(int slot) const {
    const TaskListItem* item = storage().task.taskListItems.find(slot);
    return item ? item->id : 0;
}

std::shared_ptr<NewDailyTaskConfig> NewDailyTaskMan::getTaskConfigBySlot(int slot) const {
    const std::string key = engine::toText(getTaskIdBySlot(slot));
    for (const auto& task : AutoConfigMan::getInstance()->newDailyTaskObj)
        if (task->key == key) return task;
    return nullptr;
}

// TODO: deal the tasks every twelve hours and count the progress of the slots of a kind.
void NewDailyTaskMan::Initialize() {}
void NewDailyTaskMan::incTaskProgress(NewDailyTaskType, int) {}
void NewDailyTaskMan::resetTaskProgress(NewDailyTaskType) {}

}
