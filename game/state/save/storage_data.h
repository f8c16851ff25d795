#pragma once
#include "game/state/item_types.h"
#include "game/state/save/save_records.h"

namespace zr {

class LevelConfig;
class SpecialOfferConfig;
enum class CreateVersion;
enum class GuiderStep;

/// The player's save: everything that outlives a run, but for balances and small preferences. Every operation that
/// changes something writes that part to the preferences at once; `initFromJson` reads all of them back when a page
/// starts. Whoever changes a member directly calls `save` with its key (see "storage_man.cpp" for the keys).
class StorageData {
public:
    void initFromJson();
    void save(std::string_view key) const;
    void load(std::string_view key);

    // Maps and levels
    UpgradeData upgradeData;
    std::string toClaimRoundId;  ///< the round whose box is claimed next
    int maxUnlockRoundId = 0;    ///< the current round
    std::string lastLevel, lastDisplayId;
    std::vector<std::string> reunlockLevelIds;  ///< passed levels that are open for a replay
    double reunlockExpireTime = 0;
    DictionaryEx<int, int> mapTryTimes;  ///< 0, -1, -2 … while a map is unfinished, then positive
    DictionaryEx<std::string, C_UnlockAreaAnim> unlockAreaAnim;  ///< by instance
    DictionaryEx<std::string, FailData> levelFailData;           ///< written, but each run starts without
    engine::OrderedMap<std::string, float> handSpeed;            ///< of the test robot, by level; not stored

    void setToClaimRoundId(const std::string& roundId);
    void setMaxUnlockRoundId(int roundId);
    void setLastLevel(const std::string& levelId, const std::string& displayId);
    void setReunlockLevel(std::vector<std::string> levelIds, double expireTime);
    /// The progress of a map, also of one that belongs to an activity. None, or a new record, when there is none yet.
    MapUpgradeData* getMapUpgradeData(const std::string& mapId, bool nonAutoCreate);
    MapUpgradeData* getActivityMapUpgradeData(const std::string& instanceId);
    void setLevelResultForMapUpgradeData(const std::string& mapId, int levelId, bool passed);
    void setLevelResultForActivityMap(const std::string& instanceId, int levelId, bool passed);
    void setFoodGuidedForMapUpgradeData(const std::string& mapId, const std::string& foodId);
    void addLevelEnterTimeForMapUpgradeData(const std::string& mapId, const std::string& levelId);
    void updateMapUnlockOrderForUpgradeData(const std::string& mapId);
    const DictionaryEx<int, int>& getMapTryTimes() const { return mapTryTimes; }
    void initMapTryTimes(int mapId);
    void addMapTryTimes(const LevelConfig& level);
    void finishMapTryTimes(int mapId);
    C_UnlockAreaAnim& getUnlockAreaAnim(const std::string& instanceId, const std::string& levelId);
    void checkInitUnlockAreaAnim(const std::string& instanceId, const std::string& levelId);
    void updateUnlockAreaAnim(const std::string& instanceId, const std::string& levelId,
                              const std::vector<int>& areaIds);

    // Boosts
    DictionaryEx<BoostType, int> boostsData, boostsBuyData;  ///< owned now; bought ever
    DictionaryEx<BoostType, UnlimitBoostData> unlimitBoostData;

    bool hasBoostInStorageData(BoostType boost) const { return boostsData.contains(boost); }
    int GetBoostDataCount(BoostType boost) const { return boostsData.get(boost); }
    void setBoostData(BoostType boost, int count, bool report);  ///< `report`: analytics hear of it
    void addBoostBuyCount(BoostType boost, int count);
    UnlimitBoostData* getUnlimitBoostData(BoostType boost) { return unlimitBoostData.find(boost); }
    const auto& getAllUnlimitBoostData() const { return unlimitBoostData; }

    // Days
    int lastLoginDay = -1, consecutiveLoginDays = 1, totalLoginDays = 0, lastClaimDailyBonusDay = 0, unpaidDay = 0;
    DictionaryEx<int, int> dailyBonusDouble;  ///< 1 for each day whose bonus was doubled
    TodayPlay today_play;
    double createTime = 0;  ///< UTC milliseconds of the first start
    zr::CreateVersion createVersion{};

    int checkConsecutiveLoginDay();  ///< counts a new day; answers the days in a row
    void setLastClaimDailyBonusDay(int day);
    void addUnpaidDay();
    const DictionaryEx<int, int>& getDailyBonusDouble() const { return dailyBonusDouble; }
    void setDailyBonusDouble(int day);
    void clearDailyBonusDouble();
    void addTodayPlay();
    static std::string getTodayUTCStr();  ///< the local date, whatever the name says
    zr::CreateVersion getCreateVersion() const { return createVersion; }

    // Tutorials and difficulty
    std::vector<GuiderStep> guiderStepArray;  ///< the finished ones
    DictionaryEx<std::string, bool> fteData;
    ExtensionInfo extensionInfo;
    int rollbackLevel23FailCount = 0;

    void saveGuiderStep() const { save("SaveGuiderStep"); }
    void setFteDataValue(const std::string& name, bool value);
    void setLevelDifficulty(float difficulty);
    float getLevelDifficulty() const { return extensionInfo.levelDifficulty; }
    void addRollbackLevel23FailCount();
    void resetRollbackLevel23FailCount();

    // Live activities
    engine::OrderedMap<std::string, ActivityData> activityData;  ///< by instance
    bool beginnerActivitiesAll = false;                          ///< all are finished
    DictionaryEx<std::string, int> beginnerActivities;           ///< id: 0 open, 1 cooled down; "notice" + id: 1 shown

    ActivityData* getActivityData(const std::string& instanceId) { return activityData.find(instanceId); }
    void setActivityData(const std::string& instanceId, const std::optional<ActivityDataJson>& data);
    void setActivityMapData(const std::string& instanceId, const std::string& mapId);
    void clearActivityDataByKey(const std::string& instanceId);
    void clearActivityData(const std::vector<std::string>& keep);  ///< all others go
    void finishBeginnerActivities();
    void unlockBeginnerActivity(int id);
    void coolDownBeginnerActivity(int id);
    void setBeginnerActivityNoticeAutoPop(int id);
    bool canAutoPopBeginnerActivityNotice(int id) const;

    // Piggy bank and lucky wheel
    DictionaryEx<std::string, zr::piggyBankData> piggyBankData;  ///< by instance
    int piggyBankDataPatch = -1;                                 ///< gems of a bank that ended unsold; -1 for none
    int64_t piggyBegginerTimeBegin = -1, piggyBegginerTimeEnd = -1;
    std::optional<TurnTableSaveData> turnTableSaveData;

    void updatePiggyBankData(const std::string& instanceId, const zr::piggyBankData& data);
    const zr::piggyBankData* getPiggyBankData(const std::string& instanceId) const {
        return piggyBankData.find(instanceId);
    }
    const auto& getAllPigBankData() const { return piggyBankData; }
    void clearOtherPiggyBankData(const std::string& instanceId);  ///< their gems become the patch
    void resetPiggyBankDataPatch();
    int64_t getBeginnerPiggyBeginTime() const { return piggyBegginerTimeBegin; }
    int64_t getBeginnerPiggyFinishTime() const { return piggyBegginerTimeEnd; }
    void setBeginnerPiggyBeginTime(int64_t time);
    void setBeginnerPiggyFinishTime(int64_t time);

    // Daily tasks
    Task task;

    void setTask(int slot, int taskId);
    void setTaskProgress(int slot, int progress);
    void setTaskTime(int time);
    void setTaskClaim(int slot);
    void setTaskClaimFinal();
    void setTaskReward(int reward, int count, int bonusId);
    void setTaskViewed();
    void clearAllTask();  ///< not written: the next change does that

    // Adverts and offers
    DictionaryEx<std::string, int> adVideoWatchCount;  ///< by place
    int adSettingWatchCount = 0, adWatchCount = 0, removeAdNoticeDay = 0;
    int64_t adResetTime = -1;
    int64_t adEnterGameCoolDownTime = -1;                ///< the next local midnight; not stored
    DictionaryEx<std::string, double> specialOfferData;  ///< see `_getSpecialOfferKey`
    ConditionOfferData conditionOfferData;

    void addAdVideoWatchCount(int place);
    void resetAdVideoWatchCount(const std::vector<int>& except);
    void setAdSettingWatchCount(int count);
    void saveAdResetTime(int64_t time);
    void setAdWatchCount(int count);
    void setRemoveAdTipDay(int day);
    double getSpecialOfferStartTime(int id) const;
    void setSpecialOfferStartTime(int id, double time);
    bool getSpecialOfferEndTime(int id) const;  ///< whether one is stored
    void setSpecialOfferEndTime(int id, double time);
    int getSpecialOfferOpenCount(const std::string& id) const;
    void setSpecialOfferOpenCount(const std::string& id, int count);
    void setSpecialOfferTrueId(int id);
    std::optional<double> getDailyOfferShowTime(int id) const;
    void setDailyOfferShowTime(int id, double time);
    int getSingleOfferBuyCount(int id) const;
    int getSpecialOfferBuyCount(int id) const;  ///< of the whole group, for an offer that shares its limit
    void countSpecialOfferPurchase(int id);
    int getMaxBuyCountInRange(int from, int to) const;
    void resetRepeatableOfferBuyCount(int id);
    static std::vector<const SpecialOfferConfig*> getShareConfigWithGroupId(const SpecialOfferConfig& offer);

    // Kept for saves of earlier versions
    int energy = 0;
    std::string bonusLevelData = "0,0";
    bool useCoinOfIslands = false;  ///< each island has coins of its own look
    DictionaryEx<std::string, int> levelRepeatMap;
    int lastCreateDailyTaskTime = 0, lastCreateDailyTaskGroup = 0, lastClaimDailyTaskTime = 0;
    DictionaryEx<int, int> lastTaskSlotContent, lastTaskSlotProgress, lastDailyTaskProgress;
    DictionaryEx<int, bool> lastTaskSlotRewardFetched;
    engine::OrderedMap<std::string, std::string> serverABTests;  ///< group to variant; from the tables
    int teamId = 0;

    int getEnergy() const { return energy; }
    const auto& getABTestData() const { return serverABTests; }
    void setUseCoinOfIslands(bool use);
    void setLastTaskSlotContent(int slot, int taskId);
    void refreshLastTask(int slot, int progress, bool rewarded, int taskId);

private:
    static std::string _getSpecialOfferKey(const std::string& id, std::string_view name);
    void setOfferValue(const std::string& id, std::string_view name, double value);
    TaskListItem& taskInSlot(int slot);
    void saveTask() const { save("NewDailyTaskTask"); }
};

}
