/*
 * Gives access to single values of the save by their keys. Writers go through the held record: its
 * save finds the row of the key and puts the member's present value into the preferences. Getters
 * are static and leave the held record out: those for typed values load their key into a fresh
 * record and hand back one member. The two sides meet only in the preferences, so a change in the
 * record shows in a getter only after its key was written.
 */
#pragma once
#include "game/state/save/storage_data.h"

namespace zr {

/// One value of the save at a time, written and read as it is stored. The game itself uses `storage()`.
class StorageByKey {
public:
    // Owns the record that the writers work on. They dereference it unchecked, so setStorageData
    // has to come first with a record that is not null; the static getters need none.
    std::unique_ptr<StorageData> data;

    // Lends the record without giving it away: null while none is set, and dangling once another
    // record replaces this one.
    StorageData* getStorageData() const { return data.get(); }
    void setStorageData(std::unique_ptr<StorageData> record) { data = std::move(record); }

    // Writing what the record holds
    void saveToClaimRoundId() const { data->save("toClaimRoundId"); }
    void saveMaxUnlockRoundId() const { data->save("MaxUnlockRoundId"); }
    // A write covers the whole value under the key, not just what changed since the last one.
    void saveBoostCount() const { data->save("SaveBoostCount"); }
    void saveBoostBuyCount() const { data->save("BoostBuyCount"); }
    void saveUnlimitBoostData() const { data->save("UnlimitBoostData"); }
    void saveActivityData() const { data->save("ActivityData"); }
    void savePiggyBankData() const { data->save("PiggyBankData"); }
    void saveLastClaimDailyBonusDay() const { data->save("LastClaimDailyBonusDay"); }
    void saveLastLevel() const { data->save("SaveLastLevel"); }
    void saveLastDisplayId() const { data->save("SaveLastDisplayId"); }
    void saveUseCoinOfIslands() const { data->save("UseCoinOfIslands"); }
    void saveUnlockAreaAnim() const { data->save("UnlockAreaAnimData"); }
    void saveGuiderStep() const { data->save("SaveGuiderStep"); }
    void saveFteData() const { data->save("SaveFteData"); }
    void saveMapTryTimes() const { data->save("SaveMapTryTimes"); }
    void saveLevelFailData() const { data->save("SaveLevelFailData"); }
    void saveAdSettingWatchCount() const { data->save("SaveAdSettingWatchCount"); }
    void saveAdVideoWatchCount() const { data->save("SaveAdVideoWatchCount"); }
    void saveRollbackLevel23FailCount() const { data->save("SaveRollbackLevel23FailCount"); }
    void saveAdResetTime() const { data->save("SaveAdResetTime"); }
    void saveCreateTime() const { data->save("SaveCreateTime"); }
    void savespecialOfferData() const { data->save("specialOfferData"); }
    void savedailyBonusDouble() const { data->save("DailyBonusDouble"); }
    void saveTodayPlayData() const { data->save("SaveTodayPlayData"); }
    void saveReunlockExpireTime() const { data->save("ReunlockExpireTime"); }
    void saveReunlockLevelIds() const { data->save("ReunlockLevelIds"); }
    void saveExtensionInfo() const { data->save("SaveExtensionInfo"); }
    void savelastTaskSlotContentDirty() const { data->save("lastTaskSlotContentDirty"); }
    void saveNewDailyTaskTask() const { data->save("NewDailyTaskTask"); }
    // This key and "beginnerActivities" are written separately, so after a change to both members
    // both writers have to run.
    void saveBeginnerActivitiesAll() const { data->save("beginnerActivitiesAll"); }
    void saveBeginnerActivities() const { data->save("beginnerActivities"); }
    void saveTurnTableData() const { data->save("turnTableSaveData"); }
    void saveUnpaidDay() const { data->save("UnpaidDay"); }
    void saveUpgradeDataToLocal() const { data->save("mapUpgradeData"); }
    void saveLastLoginDayDirty() const {
        // The three login values have a key each. Writing the day without the counts would leave
        // stored values that belong to different logins.
        for (const char* key : {"ConsecutiveLoginDays", "LastLoginDay", "TotalLoginDays"}) data->save(key);
    }
    // This setter and the three below change the record through its own operations; by the rule of
    // SavePart an operation saves its key itself, so no save call stands here.
    void SetPiggyBegginerTimeBegin(int64_t time) { data->setBeginnerPiggyBeginTime(time); }
    void SetPiggyBegginerTimeEnd(int64_t time) { data->setBeginnerPiggyFinishTime(time); }
    void SetAdWatchCount(int count) { data->setAdWatchCount(count); }
    void SetRemoveAdNoticeDay(int day) { data->setRemoveAdTipDay(day); }

    // Reading what is stored; the record stays as it is
    static auto getToClaimRoundId() { return stored("toClaimRoundId", &StorageData::toClaimRoundId); }
    // With 12 in the record and 10 still in the preferences this gives 10; once
    // saveMaxUnlockRoundId has run it gives 12.
    static auto getMaxUnlockRoundId() { return stored("MaxUnlockRoundId", &StorageData::maxUnlockRoundId); }
    // The key picks the row to load and the pointer picks the member to return, and nothing checks
    // that they belong together. A wrong pair would compile and return the initial value of a
    // member that was not loaded.
    static auto getBoostCount() { return stored("SaveBoostCount", &StorageData::boostsData); }
    static auto getBoostBuyCount() { return stored("BoostBuyCount", &StorageData::boostsBuyData); }
    static auto getUnlimitBoostData() { return stored("UnlimitBoostData", &StorageData::unlimitBoostData); }
    static auto getActivityData() { return stored("ActivityData", &StorageData::activityData); }
    static auto getPiggyBankData() { return stored("PiggyBankData", &StorageData::piggyBankData); }
    static auto getPiggyBankDataPatch() { return stored("PiggyBankDataPatch", &StorageData::piggyBankDataPatch); }
    static auto getLastClaimDailyBonusDay() {
        return stored("LastClaimDailyBonusDay", &StorageData::lastClaimDailyBonusDay);
    }
    static auto getTotalLoginDays() { return stored("TotalLoginDays", &StorageData::totalLoginDays); }
    static auto getConsecutiveLoginDays() { return stored("ConsecutiveLoginDays", &StorageData::consecutiveLoginDays); }
    static auto getLastLoginDay() { return stored("LastLoginDay", &StorageData::lastLoginDay); }
    // The member energy comes from the part EarlierSave, so this pointer has the type of that base
    // and not of StorageData; the helper stored takes the part as a template parameter for this
    // reason.
    static auto getEnergy() { return stored("Energy", &StorageData::energy); }
    static auto getBonusLevelData() { return stored("BonusLevelData", &StorageData::bonusLevelData); }
    static auto getLastLevel() { return stored("SaveLastLevel", &StorageData::lastLevel); }
    static auto getLastDisplayId() { return stored("SaveLastDisplayId", &StorageData::lastDisplayId); }
    static auto getUseCoinOfIslands() { return stored("UseCoinOfIslands", &StorageData::useCoinOfIslands); }
    static auto getUnlockAreaAnim() { return stored("UnlockAreaAnimData", &StorageData::unlockAreaAnim); }
    static auto getConditionOfferData() { return stored("ConditionOfferData", &StorageData::conditionOfferData); }
    static auto getGuiderStep() { return stored("SaveGuiderStep", &StorageData::guiderStepArray); }
    static auto getFteData() { return stored("SaveFteData", &StorageData::fteData); }
    static auto getMapTryTimes() { return stored("SaveMapTryTimes", &StorageData::mapTryTimes); }
    static auto getLevelRepeatMap() { return stored("SaveLevelRepeatMap", &StorageData::levelRepeatMap); }
    static auto getAdSettingWatchCount() {
        return stored("SaveAdSettingWatchCount", &StorageData::adSettingWatchCount);
    }
    static auto getAdVideoWatchCount() { return stored("SaveAdVideoWatchCount", &StorageData::adVideoWatchCount); }
    static auto getRollbackLevel23FailCount() {
        return stored("SaveRollbackLevel23FailCount", &StorageData::rollbackLevel23FailCount);
    }
    static auto getspecialOfferData() { return stored("specialOfferData", &StorageData::specialOfferData); }
    static auto getdailyBonusDouble() { return stored("DailyBonusDouble", &StorageData::dailyBonusDouble); }
    static auto getTodayPlayData() { return stored("SaveTodayPlayData", &StorageData::today_play); }
    static auto getReunlockLevelIds() { return stored("ReunlockLevelIds", &StorageData::reunlockLevelIds); }
    static auto getExtensionInfo() { return stored("SaveExtensionInfo", &StorageData::extensionInfo); }
    static auto GetlastCreateDailyTaskTime() {
        return stored("lastCreateDailyTaskTime", &StorageData::lastCreateDailyTaskTime);
    }
    static auto getlastTaskSlotContentDirty() {
        return stored("lastTaskSlotContentDirty", &StorageData::lastTaskSlotContent);
    }
    static auto getlastTaskSlotProgress() { return stored("lastTaskSlotProgress", &StorageData::lastTaskSlotProgress); }
    static auto getlastTaskSlotRewardFetched() {
        return stored("lastTaskSlotRewardFetched", &StorageData::lastTaskSlotRewardFetched);
    }
    static auto getlastDailyTaskProgress() {
        return stored("lastDailyTaskProgress", &StorageData::lastDailyTaskProgress);
    }
    static auto GetlastCreateDailyTaskGroup() {
        return stored("lastCreateDailyTaskGroup", &StorageData::lastCreateDailyTaskGroup);
    }
    static auto GetlastClaimDailyTaskTime() {
        return stored("lastClaimDailyTaskTime", &StorageData::lastClaimDailyTaskTime);
    }
    static auto getNewDailyTaskTask() { return stored("NewDailyTaskTask", &StorageData::task); }
    static auto getBeginnerActivitiesAll() {
        return stored("beginnerActivitiesAll", &StorageData::beginnerActivitiesAll);
    }
    static auto getBeginnerActivities() { return stored("beginnerActivities", &StorageData::beginnerActivities); }
    static auto GetAdWatchCount() { return stored("adWatchCount", &StorageData::adWatchCount); }
    static auto GetRemoveAdNoticeDay() { return stored("removeAdNoticeDay", &StorageData::removeAdNoticeDay); }

    // The same as the text that is stored
    static std::string getUpgradeDataFromLocal() { return storedText("mapUpgradeData", ""); }
    static std::string getAdResetTime() { return storedText("SaveAdResetTime", "0"); }
    static std::string getCreateTime() { return storedText("SaveCreateTime", "0"); }
    static std::string getReunlockExpireTime() { return storedText("ReunlockExpireTime", "0"); }
    // The misspelt key is the one in the players' saves, and the row order of the save record
    // lists it the same way; a corrected spelling would no longer find the stored time.
    static std::string GetPiggyBegginerTimeBegin() { return storedText("piggyBegginerTimeBegin", "0"); }
    static std::string GetPiggyBegginerTimeEnd() { return storedText("piggyBegginerTimeEnd", "0"); }

private:
    template <class T, class Part>
    static T stored(std::string_view key, T Part::*part) {
        // A fresh record keeps the read apart from the game's state, at the cost of building a
        // whole StorageData for one value. Its other members keep their initial values.
        StorageData record;
        // A key without a row throws std::logic_error here. A damaged text does not: for values
        // read by way of ReadText it is put aside under another key and the default comes back, so
        // even a getter can change the preferences.
        record.load(key);
        // The expression names a member, which a plain return would copy; the move takes it out of
        // the record, which ends here anyway.
        return std::move(record.*part);
    }
    static std::string storedText(const std::string& key, const std::string& absent);
};

}
