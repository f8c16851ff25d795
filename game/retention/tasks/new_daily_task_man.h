#pragma once
#include "game/config/rewards.h"
#include "game/config/tables/tasks.h"
#include "game/foundation/singletons.h"

namespace zr {

class NewDailyTaskConfig;

/// Kinds of the tasks in old saved games.
struct DailyTaskType {
    static constexpr const char* SERVE = "SERVE";
};

/// The four daily tasks and their chest. Every twelve hours each slot draws a task from its own group; play anywhere
/// counts for them. Their state is `StorageData::task`.
class NewDailyTaskMan : public ZRMonoSingleton<NewDailyTaskMan, endsWithSave(33)> {
public:
    using Config = std::shared_ptr<NewDailyTaskConfig>;
    static constexpr int slotCount = 4;
    static constexpr int REFRESH_SECOND = 12 * 60 * 60;
    static constexpr int REWARD_MIN_UNLOCK_COUNT = 3;  ///< claimed tasks that open the chest

    bool IsInitTaskData = false;  ///< tasks were dealt in this run
    bool IsClickGift = false;     ///< the chest is being opened; the back key waits

    bool IsUnlock() const;
    bool hasWorked() const { return IsUnlock(); }
    int getLeftTime() const;  ///< seconds until the next deal
    bool isTaskViewed() const;
    void setTaskViewed();

    // A slot
    int getTaskIdBySlot(int slot) const;         ///< 0 for an empty slot
    Config getTaskConfigBySlot(int slot) const;  ///< null for an empty slot
    int getTaskProgress(int slot) const;
    bool hasClaimedTask(int slot) const;
    bool canClaimTask(int slot) const;
    bool canClaimAnyTask() const;
    int getClaimedTaskCount() const;
    void claimTask(int slot, engine::Vec3 worldPosition);  ///< one gem, whatever the task shows
    void refreshSingleTask(int slot, bool byVideo);        ///< another task; the caller takes the price
    void gotoTask(int slot);                               ///< to where it can be done

    // Counting
    void incTaskProgress(NewDailyTaskType type, int delta);  ///< 0 counts as 1
    void resetTaskProgress(NewDailyTaskType type);           ///< finished tasks stay finished

    // The chest
    Reward getReward();
    bool canClaimFinal() const { return !hasClaimedFinal() && getClaimedTaskCount() >= REWARD_MIN_UNLOCK_COUNT; }
    bool hasClaimedFinal() const;
    void claimFinal(engine::Vec3 worldPosition, const Callback& callback);  ///< calls back at once, when it has paid

    // What the progress bubble has shown
    bool hasProgressUpdated(int slot) const;
    int getLastProgress(int slot) const { return lastProgress.get(slot); }
    void refreshLastProgress(int slot);

protected:
    void Initialize() override;
    void onFrame() override;

private:
    void loadConfigs();
    void dealAll();
    void deal(int slot, int excludedId);
    void chooseReward();
    void onRewardedVideoClose(const std::string& lockKey, int rewarded, const std::string& platform);

    engine::OrderedMap<int, std::vector<Config>> taskGroup;  // by `tasktype`
    engine::OrderedMap<int, Config> taskMap;                 // by id
    engine::OrderedMap<int, int> lastProgress;               // by slot
    bool inited = false, isClaimingFinal = false;
};

}
