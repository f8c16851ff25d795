#pragma once
#include "game/levelentry/map_upgrade_data.h"

/// The plain records inside the save record. Their members are written by name: names and order are part of the
/// players' saves, misspelt ones too.
namespace zr {

/// A time in which a boost costs nothing. All in UTC seconds.
struct UnlimitBoostData {
    int64_t start = 0, end = 0;
    int64_t waiting2time = 0;  ///< seconds that are granted but not running yet
    FIELDS(start, end, waiting2time)

    UnlimitBoostData() = default;
    explicit UnlimitBoostData(int64_t seconds) : waiting2time(seconds) {}
    void AddRealTimne(int64_t now);  ///< lets what waits run
    void ClearTime() { waiting2time = 0; }
    bool isRunning(int64_t now) const { return start > 0 && start <= now && end > 0 && end >= now; }
};

struct TodayPlay {
    int number = 0;
    std::string date;  ///< the day that `number` belongs to
    FIELDS(number, date)
};

struct ExtensionInfo {
    float levelDifficulty = 0;
    FIELDS(levelDifficulty)
};

/// The kitchen areas whose opening was shown in the newest map.
struct C_UnlockAreaAnim {
    int mapId = 0;
    std::string levelId;
    std::vector<int> areaList;
    FIELDS(mapId, levelId, areaList)
};

struct ConditionOfferData {
    std::string lastBuyId, lastRecommond, recommondId, recommondTime, showId;
    FIELDS(lastBuyId, lastRecommond, recommondId, recommondTime, showId)
};

/// Which boosts were in use in a level: 1 chosen before it, -1 used during it.
struct LevelStatisticsData_boosts {
    int double_coins = 0, no_burn = 0, instance_cook = 0, second_chance = 0, keep_progress = 0, auto_serve = 0,
        combo_delay = 0, unlimited_super_cooker = 0, unlimited_double_profit = 0, unlimited_instance_cook = 0,
        unlimited_auto_serve = 0, unlimited_combo_delay = 0;
    FIELDS(double_coins, no_burn, instance_cook, second_chance, keep_progress, auto_serve, combo_delay,
           unlimited_super_cooker, unlimited_double_profit, unlimited_instance_cook, unlimited_auto_serve,
           unlimited_combo_delay)
};

/// How a level was lost since it was last won.
struct FailData {
    int count = 0;
    int failedType = 0;  ///< an `ELevelFailedType`; -1 when no rule ended the level
    LevelStatisticsData_boosts boostsData;
    bool isTriggerFailedType = false, hasShowed = false;
    FIELDS(count, failedType, boostsData, isTriggerFailedType, hasShowed)
};

/// One piggy bank.
struct piggyBankData {
    int storedGems = 0, buyTimes = 0;
    bool hasPopped = false, reachedMax = false;
    int bankLevel = 0;
    int64_t unlockTimstamp = 0;
    FIELDS(storedGems, buyTimes, hasPopped, reachedMax, bankLevel, unlockTimstamp)
};

/// One day of the lucky wheel. Times are seconds of the local clock.
struct TurnTableSaveData {
    int64_t lastPlayTime = 0;
    int coinToPlayInOneDay = 0;
    bool isFreeUse = false;
    int totalPlaycoutInOneDay = 0;
    int64_t refreshtime = 0;
    FIELDS(lastPlayTime, coinToPlayInOneDay, isFreeUse, totalPlaycoutInOneDay, refreshtime)
};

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

/// Adverts shown today.
struct AdCountSave {
    int interstitialVideoTryPlayCount = 0, interstitialVideoRealPlayCount = 0, backMainScnenInterstitialVideoCount = 0;
    bool succeBackMainPlayed = false;
    int64_t lastplayTime = 0;  ///< seconds of the local clock
    bool showadPopToday = false;
    FIELDS(interstitialVideoTryPlayCount, interstitialVideoRealPlayCount, backMainScnenInterstitialVideoCount,
           succeBackMainPlayed, lastplayTime, showadPopToday)

    void RefreshTime();  ///< on another day than the last one all starts anew
};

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

}
