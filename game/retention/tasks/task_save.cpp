/*
 * Holds the daily tasks as a part of the save. Most setters change the `task` record and then
 * write it whole under one key, while rows() ties each key to its field.
 */
#include "game/retention/tasks/task_save.h"

#include "game/retention/tasks/new_daily_task_config.h"
#include "game/retention/tasks/new_daily_task_man.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/state/save/save_row.h"

namespace zr {

// These strings must match the ones passed to save(). A key may differ from its field's name, as
// lastTaskSlotContentDirty does.
SaveRows<TaskSave> TaskSave::rows() {
    return {
        saveRow("lastCreateDailyTaskTime", &TaskSave::lastCreateDailyTaskTime),
        saveRow("lastTaskSlotContentDirty", &TaskSave::lastTaskSlotContent),
        saveRow("lastTaskSlotProgress", &TaskSave::lastTaskSlotProgress),
        saveRow("lastTaskSlotRewardFetched", &TaskSave::lastTaskSlotRewardFetched),
        saveRow("lastDailyTaskProgress", &TaskSave::lastDailyTaskProgress),
        saveRow("lastCreateDailyTaskGroup", &TaskSave::lastCreateDailyTaskGroup),
        saveRow("lastClaimDailyTaskTime", &TaskSave::lastClaimDailyTaskTime),
        saveRow("NewDailyTaskTask", &TaskSave::task),
    };
}

void TaskSave::setTask(int slot, int taskId) {
    // A fresh item replaces the old one, so progress, claim and IsSendBM start over with the new
    // task.
    task.taskListItems.set(slot, {.id = taskId});
    BrightmoorHelper::Track("task", {0, 1, taskId});
    saveTask();
}
void TaskSave::setTaskProgress(int slot, int progress) {
    TaskListItem& item = taskInSlot(slot);
    item.progress = progress;
    const auto config = NewDailyTaskMan::getInstance()->getTaskConfigBySlot(slot);
    if (!config) return engine::logError("can't getTaskConfigBySlot:", item.id);
    // IsSendBM is kept in the item, so setting the full count a second time sends no second
    // report.
    if (progress == config->count && !item.IsSendBM) {
        item.IsSendBM = true;
        BrightmoorHelper::Track("task", {1, 1, item.id});
    }
    saveTask();
}
void TaskSave::setTaskTime(int time) {
    task.refresh = time;
    saveTask();
}
void TaskSave::setTaskClaim(int slot) {
    taskInSlot(slot).claim = 1;
    saveTask();
}
void TaskSave::setTaskClaimFinal() {
    task.claim = 1;
    saveTask();
}
void TaskSave::setTaskReward(int reward, int count, int bonusId) {
    task.reward = reward;
    task.rewardCount = count;
    task.bonusId = bonusId;
    saveTask();
}
void TaskSave::setTaskViewed() {
    // Exchange returns the old flag, so a repeated view costs no write.
    if (std::exchange(task.view, true)) return;
    saveTask();
}
void TaskSave::clearAllTask() {
    engine::logError("clearAllTask");
    task = Task();
}
void TaskSave::setLastTaskSlotContent(int slot, int taskId) {
    lastTaskSlotContent.set(slot, taskId);
    save("lastTaskSlotContentDirty");
}
// Changes memory only, unlike setLastTaskSlotContent, which also saves.
void TaskSave::refreshLastTask(int slot, int progress, bool rewarded, int taskId) {
    lastTaskSlotContent.set(slot, taskId);
    lastTaskSlotProgress.set(slot, progress);
    lastTaskSlotRewardFetched.set(slot, rewarded);
}
// Hands out a reference, so that what the setters change is the stored item and not a copy.
TaskListItem& TaskSave::taskInSlot(int slot) { return task.taskListItems[slot]; }

}
