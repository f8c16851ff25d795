#pragma once
#include "game/activities/activity_id.h"
#include "game/activities/i_activity.h"
#include "game/foundation/singletons.h"

namespace zr {

class Collection2Activity;
struct EventConfigTemlate;

/// One activity's tag on a level's popup.
struct activityTagInfo {
    std::shared_ptr<IActivity> act;
    std::string icon, path;
    int des = 0;  ///< items collected, or 1 for a win
};

/// Makes the live activities from the calendar, finds them, and tells them how levels go.
class ActivityMan : public ZRMonoSingleton<ActivityMan> {
public:
    using Activity = std::shared_ptr<IActivity>;

    std::vector<Activity> allActivities;
    engine::OrderedMap<int, Activity> activitiesMap;  ///< by `ActivityId`

    void CalculateActivities(bool isFirst);
    void onStorageDataReady(bool clearData);

    // Finding one; null when there is none
    Activity getActivity(int activityId) const;
    template <class T>
    std::shared_ptr<T> getActivity(int activityId) const {
        return std::dynamic_pointer_cast<T>(getActivity(activityId));
    }
    Activity getActivityByIsland(const std::string& islandId) const;
    Activity getActivityByMapId(const std::string& mapId) const;
    Activity getActivityByLevelId(const std::string& levelId) const;
    std::shared_ptr<Collection2Activity> getOpenCollection2Activity() const;
    std::vector<Activity> getOpenActivitys() const;
    /// The row with this key, else the one of this kind and variant.
    const EventConfigTemlate* findCommonConfig(const std::string& eId, int activityId, int localId) const;

    // New players
    bool hasFinishBeginnerActivities() const;
    int getInNoticeNewBeginnerActivity() const;  ///< the kind that opens soon; 0 for none

    // A level
    void onLevelStart(const std::shared_ptr<GameFSM>& fsm);
    void onAbortGame(int levelId);
    void onJudgePink(const LevelConfig& level, const LevelResult& result);
    void onLevelPassed(const LevelConfig& level, const LevelResult& result);
    void onLevelFailed(const LevelConfig& level, const LevelResult& result);
    std::vector<activityTagInfo> IsActivityLevel(const std::string& level, bool success) const;
    Activity getMaxPriorityExitConfirm(const std::string& levelId, bool isAbortGame) const;  ///< who asks first

protected:
    void Initialize() override {}

private:
    Activity _selectIslandActivity(const std::function<bool(const IActivity&)>& fits) const;
};

}
