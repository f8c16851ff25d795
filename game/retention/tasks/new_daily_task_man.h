#pragma once
#include "game/config/tables/tasks.h"
#include "game/foundation/singletons.h"

namespace zr {

class NewDailyTaskConfig;

/// Kinds of the tasks in old saved games.
struct DailyTaskType {
    static constexpr const char* SERVE = "SERVE";
};

/// The four daily tasks and their chest.
class NewDailyTaskMan : public ZRMonoSingleton<NewDailyTaskMan> {
public:
    bool IsClickGift = false;  ///< the chest is being opened; the back key waits

    bool IsUnlock() const;
    bool hasWorked() const { return IsUnlock(); }
    int getTaskIdBySlot(int slot) const;  ///< 0 for an empty slot
    std::shared_ptr<NewDailyTaskConfig> getTaskConfigBySlot(int slot) const;
    void incTaskProgress(NewDailyTaskType type, int delta);
    void resetTaskProgress(NewDailyTaskType type);

protected:
    void Initialize() override;
};

}
