#pragma once
#include "game/activities/activity_id.h"
#include "game/activities/activity_save.h"
#include "game/activities/i_activity.h"
#include "game/foundation/singletons.h"

namespace zr {

class BeginnerCommonCollectionActivity;
class Collection2Activity;
struct BeginnerActivity2ConfigTemlate;

/// One activity's tag on a level's popup.
struct activityTagInfo {
    std::shared_ptr<IActivity> act;
    std::string icon, path;
    Callback clickCall, specialController;
    std::string lbl;
    int des = 0;  ///< items collected, or 1 for a win
    bool bgHasText = false;
};

/// Makes the live activities from the calendar, finds them, tells them how levels go and settles them at their end.
///
/// One activity of each kind is registered; further ones wait for its end. A new player first gets the beginner
/// activities, while those of the calendar are put aside.
class ActivityMan : public ZRMonoSingleton<ActivityMan, endsWithSave(20)> {
public:
    using Activity = std::shared_ptr<IActivity>;
    using Visitor = std::function<void(const Activity&, int index)>;
    using BeginnerRow = BeginnerActivity2ConfigTemlate;
    static constexpr const char* kBeginnerCollection = "beginner_common_collection";  ///< its instance id

    std::vector<Activity> allActivities, waitingActivitys, discardedActivities;
    engine::OrderedMap<int, Activity> activitiesMap, stash;              ///< by `ActivityId`
    DictionaryEx<std::string, ActivitySeverDataJson> serverConfigDatas;  ///< of this run, by instance
    int64_t beginnerUnlockTime = 0;
    bool isFirstInit = true;  ///< no unlock pass has run yet

    // From the calendar
    /// Every second on the main page; `isFirst` once for each new page, which reads the calendar anew.
    void CalculateActivities(bool isFirst);
    void CreateActivity(const EventConfigTemlate& row, int64_t end, int activityId, int localId);
    void addActivityConfigFromServer(const ActivitySeverDataJson& record);
    void addActivityConfigInOfflineMode();  ///< takes the records that were saved
    void addServerActivities();
    void addLocalActivities() {}
    void createActivityWithServerConfig(const ActivitySeverDataJson& record);
    Activity createActivityByServerJson(const ActivitySeverDataJson& record) const;
    /// The row with this key, else the one of this kind and variant.
    const EventConfigTemlate* findCommonConfig(const std::string& eId, int activityId, int localId) const;

    // Restoring, unlocking, making room
    void onStorageDataReady(bool clearData);
    void onAllActivitiesReady();
    void tryToUnlockActivities(const std::string& passedLevel);
    void clearDiscarded();
    void _removeActivity(Activity activity);
    void checkActivityDone();
    void activeWaitingActivity(int activityId);
    void onEnterIsland();

    // Finding one; null when there is none
    Activity getActivity(int activityId) const;
    template <class T>
    std::shared_ptr<T> getActivity(int activityId) const {
        return std::dynamic_pointer_cast<T>(getActivity(activityId));
    }
    Activity getActivityByIsland(const std::string& islandId) const;
    Activity getActivityByMapId(const std::string& mapId) const;
    Activity getActivityByLevelId(const std::string& levelId) const;
    Activity getOpenCollectionActivity() const;
    std::shared_ptr<Collection2Activity> getOpenCollection2Activity() const;
    Activity getAnyChefChallenge() const;
    std::vector<Activity> getOpenActivitys() const;
    void forEachActivity(const Visitor& visit) const;
    void forEachOpenActivity(const Visitor& visit) const;
    bool isActivityOpen(int activityId) const;
    bool isActivityProgressing(int activityId) const;
    bool isActivityDisplay(int activityId) const;

    // A level
    void onLevelStart(const std::shared_ptr<GameFSM>& fsm);
    void onAbortGame(int levelId);
    void onJudgePink(const LevelConfig& level, const LevelResult& result);
    void onLevelPassed(const LevelConfig& level, const LevelResult& result);
    void onLevelFailed(const LevelConfig& level, const LevelResult& result);
    std::vector<activityTagInfo> IsActivityLevel(const std::string& level, bool success) const;
    Activity getMaxPriorityExitConfirm(const std::string& levelId, bool isAbortGame) const;  ///< who asks first

    // New players
    void loadBeginnerActivities();
    void stashActivitiesForBeginner();
    void stashActivity(int activityId);
    void createBeginnerActivities();
    std::shared_ptr<BeginnerCommonCollectionActivity> createActivityWithLocalConfig(int activityId,
                                                                                    const BeginnerRow& row);
    Activity createActivityWithLocalConfig(int activityId, const ActivityDataJson& record);
    void checkFinishBeginnerActivities();
    void clearBeginnerActivities();
    void unstashActivities();
    bool hasFinishBeginnerActivities() const;
    bool hasUnlockedBeginnerActivity(int activityId) const;
    bool isBeginnerActivityMarkedCooledDown(int activityId) const;
    bool hasBeginnerActivityCooledDown(int activityId);  ///< and marks it so
    int64_t getActivityCoolDownTime(int activityId) const;
    void unlockBeginnerActivity(int activityId);
    void coolDownBeginnerActivity(int activityId);
    Activity getBeginnerActivity(int activityId) const;
    const std::vector<const BeginnerRow*>& getBeginnerConfig() const { return beginnerConfig; }
    bool isNewBeginnerActivities() const { return true; }
    int getInNoticeNewBeginnerActivity() const;  ///< the kind that opens soon; 0 for none

    // The end. Rewards that were reached and not claimed are left for the arrival chain to hand out.
    void SendEndBM(int64_t endTime, int activityId, int localId, const std::string& instanceId, int openLevel);
    void CheckSendBeginnerEndBm();
    void SendBeginnerEndBm(int endTime, int activityId, int localId);

protected:
    void Init() override { onEnterIsland(); }
    void Initialize() override;

private:
    /// One entry of the calendar with its event row.
    struct Run {
        const EventConfigTemlate* row = nullptr;
        int64_t startTime = 0, endTime = 0;
        bool operator==(const Run&) const = default;
        bool overlaps(const Run& other) const { return startTime < other.endTime && other.startTime < endTime; }
    };

    void _loadLocalCommon();
    void loadBeginnerConfig();
    std::vector<Run> runsOf(const EventConfigTemlate& row) const;
    void readCalendar();
    void startDueRuns();
    void reportEndedRuns();
    void enlist(const Activity& activity);
    static void restore(IActivity& activity);
    static bool isHeldBack(const EventConfigTemlate& row);
    Activity findInstance(const std::string& instanceId) const;
    Activity _selectIslandActivity(const std::function<bool(const IActivity&)>& fits) const;
    int64_t lastReportedEnd(int activityId);
    bool markEndReported(int activityId, int64_t endTime);

    std::vector<const EventConfigTemlate*> _commonActivityConfigs;
    std::vector<const BeginnerRow*> beginnerConfig;
    std::vector<std::string> _serverActivities;
    std::vector<Run> severConfig;                                  ///< not started yet, or held back by the server
    std::vector<Run> nowSeverConfig;                               ///< their end is still to be reported
    engine::OrderedMap<int, const BeginnerRow*> beginnerBMConfig;  ///< likewise, by end
    engine::OrderedMap<int, int64_t> activityEndTimes;             ///< the last one reported of each kind
};

}
