#pragma once
#include "game/state/progress/map_upgrade_data.h"
#include "game/state/save/save_part.h"

namespace zr {

/// A `bool` for lists in records: a `std::vector<bool>` has no items that could be written one by one.
struct Flag {
    bool value = false;
    Flag(bool value = false) : value(value) {}
    operator bool() const { return value; }
};
}
template <>
inline const engine::FieldType& engine::fieldType<zr::Flag>() {
    return fieldType<bool>();
}
namespace zr {

/// The saved state of a live activity, one shape for all kinds: each writes what it needs.
struct ActivityDataJson : MapUpgradeDataJson {
    int activityId = 0;
    std::string activityName, activityType;
    int64_t unlock = 0;
    int isHoliday = 0, openLevel = 0, actPassed = 0, playing = 0, currentLevelTryTime = 0, stage = 0, score = 0,
        totalScore = 0, lastOpenStage = 0, pinkLevelInvalid = 0, lastOpenScore = 0;
    std::vector<Flag> passRewardClaimState, freeRewardClaimState;
    std::vector<std::string> compatible;
    int passCount = 0;
    int64_t lastTimePopBuy = 0;
    int mainOpened = 0, localId = 0;
    int64_t beginTimeDouble = 0, endTimeDouble = 0;
    bool popedDoublePoints = false, isIconShow = false;
    int claimed = 0, choice = 0, passed = 0;
    bool UIOpened = false;
    std::string type, collectionType;
    int itemCount = 0, rank = 0;
    std::vector<Flag> claimedRewards;
    bool claimedRankReward = false, pink = false, isFinalRank = false;
    int64_t finish = 0;
    bool _ignorePinkLevel = false;
    int PinkNum = 0;
    DictionaryEx<int, int> claimed2;  ///< milestones claimed, by branch
    int playingLevel = 0, realMapId = 0;

    void fields(engine::Fields& f) {
        MapUpgradeDataJson::fields(f);
        ENGINE_EACH(ENGINE_FIELD, f, activityId, activityName, activityType, unlock, isHoliday, openLevel, actPassed,
                    playing, currentLevelTryTime, stage, score, totalScore, lastOpenStage, pinkLevelInvalid,
                    lastOpenScore, passRewardClaimState, freeRewardClaimState, compatible, passCount, lastTimePopBuy,
                    mainOpened, localId, beginTimeDouble, endTimeDouble, popedDoublePoints, isIconShow, claimed, choice,
                    passed, UIOpened, type, collectionType, itemCount, rank, claimedRewards, claimedRankReward, pink,
                    isFinalRank, finish, _ignorePinkLevel, PinkNum, claimed2, playingLevel, realMapId)
    }
};
/// The save record reads all kinds back in one shape, so that shape holds the milestones' members too.
using MilestoneActivityDataJson = ActivityDataJson;

/// What the save record keeps of one activity. Only `data` is stored.
struct ActivityData {
    std::string instanceId;
    std::optional<ActivityDataJson> data;
    std::optional<MapUpgradeData> mapUpgradeData;  ///< the progress of an activity with a map of its own

    explicit ActivityData(std::string id = "") : instanceId(std::move(id)) {}
    void initMapData(const std::string& mapId);
    MapUpgradeData* getMapUpgradeData() { return mapUpgradeData ? &*mapUpgradeData : nullptr; }
    void unmarshalData(const ActivityDataJson& record) { data = record; }
};

/// An activity of the server's calendar.
struct ActivitySeverDataJson {
    std::string eId;
    int activityId = 0, localId = 0;
    std::string instanceId;
    int64_t begin = 0, displayEnd = 0, end = 0;
    int duration = 0;
    FIELDS(eId, activityId, localId, instanceId, begin, displayEnd, end, duration)
};

/// The live activities' saved state.
class ActivitySave : public SavePart {
public:
    engine::OrderedMap<std::string, ActivityData> activityData;  ///< by instance
    bool beginnerActivitiesAll = false;                          ///< all are finished
    DictionaryEx<std::string, int> beginnerActivities;           ///< id: 0 open, 1 cooled down; "notice" + id: 1 shown

    ActivityData* getActivityData(const std::string& instanceId) { return activityData.find(instanceId); }
    const ActivityDataJson* findActivityRecord(const std::string& instanceId);  ///< null when none is stored
    void setActivityData(const std::string& instanceId, const std::optional<ActivityDataJson>& data);
    MapUpgradeData* getActivityMapUpgradeData(const std::string& instanceId);
    void setActivityMapData(const std::string& instanceId, const std::string& mapId);
    void setLevelResultForActivityMap(const std::string& instanceId, int levelId, bool passed);
    void clearActivityDataByKey(const std::string& instanceId);
    void clearActivityData(const std::vector<std::string>& keep);  ///< all others go
    void finishBeginnerActivities();
    void unlockBeginnerActivity(int id);
    void coolDownBeginnerActivity(int id);
    void setBeginnerActivityNoticeAutoPop(int id);
    bool canAutoPopBeginnerActivityNotice(int id) const;

    static SaveRows<ActivitySave> rows();
};

}
