#pragma once
#include "game/state/save/save_part.h"

namespace zr {

struct TaskListItem {
    int id = 0, claim = 0, progress = 0;
    bool IsSendBM = false;  ///< its completion was reported
    FIELDS(id, claim, progress, IsSendBM)
};

/// The daily tasks and their chest.
struct Task {
    DictionaryEx<int, TaskListItem> taskListItems;  ///< by slot
    int progress = 0, refresh = 0, reward = 0, rewardCount = 0, bonusId = 0;
    bool view = false;
    int claim = 0;
    FIELDS(taskListItems, progress, refresh, reward, rewardCount, bonusId, view, claim)
};

/// The daily tasks.
class TaskSave : public SavePart {
public:
    Task task;

    void setTask(int slot, int taskId);
    void setTaskProgress(int slot, int progress);
    void setTaskTime(int time);
    void setTaskClaim(int slot);
    void setTaskClaimFinal();
    void setTaskReward(int reward, int count, int bonusId);
    void setTaskViewed();
    void clearAllTask();  ///< not written: the next change does that

    // Kept for saves of earlier versions
    int lastCreateDailyTaskTime = 0, lastCreateDailyTaskGroup = 0, lastClaimDailyTaskTime = 0;
    DictionaryEx<int, int> lastTaskSlotContent, lastTaskSlotProgress, lastDailyTaskProgress;
    DictionaryEx<int, bool> lastTaskSlotRewardFetched;

    void setLastTaskSlotContent(int slot, int taskId);
    void refreshLastTask(int slot, int progress, bool rewarded, int taskId);

    static SaveRows<TaskSave> rows();

private:
    TaskListItem& taskInSlot(int slot);
    void saveTask() const { save("NewDailyTaskTask"); }
};

}
