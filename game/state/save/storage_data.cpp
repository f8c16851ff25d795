/*
 * Joins the rows of all parts into one table and runs load and save of the record through it: a
 * single key is looked up there, while readAll walks the whole table. initFromJson reads first and
 * then fills in what a new player lacks. The map operations ask getMapUpgradeData for the record
 * of a map, which is either an activity's own or a common one.
 */
#include "game/state/save/storage_data.h"

#include "game/activities/activity_man.h"
#include "game/config/config.h"
#include "game/config/tables/general.h"
#include "game/state/save/save_row.h"
#include "game/state/save/storage_man.h"
#include "game/state/util.h"

namespace zr {

namespace {

SaveRows<StorageData> joinRows() {
    SaveRows<StorageData> rows;
    StorageData::forEachPart([&](const auto& part) {
        // A SaveRow of a part is another type than one of StorageData, so each is rebuilt; its
        // functions fit because StorageData derives from the part.
        for (auto& row : part) rows.push_back({row.key, row.write, row.read});
    });

    // The order in which these keys were always read. New ones need no place here: they follow with their part.
    const auto order = engine::split(
        "mapUpgradeData toClaimRoundId MaxUnlockRoundId SaveBoostCount BoostBuyCount UnlimitBoostData "
        "ActivityData PiggyBankData PiggyBankDataPatch LastClaimDailyBonusDay TotalLoginDays "
        "ConsecutiveLoginDays LastLoginDay Energy BonusLevelData SaveLastLevel SaveLastDisplayId "
        "UseCoinOfIslands UnlockAreaAnimData ConditionOfferData SaveGuiderStep SaveFteData SaveMapTryTimes "
        "SaveLevelRepeatMap SaveAdSettingWatchCount SaveAdVideoWatchCount SaveRollbackLevel23FailCount "
        "SaveAdResetTime SaveCreateTime specialOfferData DailyBonusDouble SaveTodayPlayData "
        "ReunlockExpireTime ReunlockLevelIds SaveExtensionInfo lastCreateDailyTaskTime "
        "lastTaskSlotContentDirty lastTaskSlotProgress lastTaskSlotRewardFetched lastDailyTaskProgress "
        "lastCreateDailyTaskGroup lastClaimDailyTaskTime NewDailyTaskTask piggyBegginerTimeBegin "
        "piggyBegginerTimeEnd beginnerActivitiesAll beginnerActivities turnTableSaveData adWatchCount "
        "removeAdNoticeDay",
        " ");
    // Each key is sorted by its place in the list: "mapUpgradeData" has 0 and "toClaimRoundId" 1.
    // A key that is not there, such as "UnpaidDay", gets the end position and so comes last; the
    // stable sort keeps such keys in the order of their parts.
    std::ranges::stable_sort(rows, {}, [&](auto& row) { return std::ranges::find(order, row.key); });
    return rows;
}
const SaveRows<StorageData>& saveRows() {
    static const auto rows = joinRows();
    return rows;
}
const SaveRow<StorageData>& rowOf(std::string_view key) {
    const auto row = std::ranges::find(saveRows(), key, &SaveRow<StorageData>::key);
    if (row == saveRows().end()) throw std::logic_error(engine::concat("the save record has no part ", key));
    return *row;
}

}

void StorageData::save(std::string_view key) const { rowOf(key).write(*this); }
void StorageData::load(std::string_view key) { rowOf(key).read(*this); }

void StorageData::readAll() {
    // A row made by saveRow sets its member back to a new player's value when nothing is stored.
    for (const auto& row : saveRows()) row.read(*this);
}
void StorageData::initFromJson() {
    readAll();
    upgradeData.reloadUpgradeLevels();

    if (serverABTests.empty())
        for (const auto* group : ABTestGroupConfigTemplateByte::Lis()) serverABTests.set(group->key, group->groups);
    adEnterGameCoolDownTime = Util::getTomorrowTimestamp();
    if (createTime <= 0) {
        createTime = GameUtil::GetTimeStampMilliseconds();
        // Saved at once, so that the next start reads this time and does not set a new one.
        save("SaveCreateTime");
    }
    createVersion = zr::CreateVersion(Config::createVersion);
    StorageMan::getInstance()->getTurnTableData();
}

MapUpgradeData* StorageData::getMapUpgradeData(const std::string& mapId, bool nonAutoCreate) {
    const auto activity = ActivityMan::getInstance()->getActivityByMapId(mapId);
    // For an activity's own map nonAutoCreate plays no part, and the lookup goes by the activity's
    // storage key, not by mapId.
    if (activity && !activity->isMapDataAsCommon()) return getActivityMapUpgradeData(activity->getStorageKey());
    MapUpgradeData* map = upgradeData.getMapUpgradeData(mapId, nonAutoCreate);
    if (map && map->upgradeLevels.empty()) map->reloadUpgradeLevels();
    return map;
}
void StorageData::setLevelResultForMapUpgradeData(const std::string& mapId, int levelId, bool passed) {
    MapUpgradeData* map = getMapUpgradeData(mapId, true);
    // Without a record for the map the result is dropped and nothing is saved.
    if (!map) return;
    map->setLevelProgressInData(engine::toText(levelId), passed);
    save("mapUpgradeData");
}
void StorageData::setFoodGuidedForMapUpgradeData(const std::string& mapId, const std::string& foodId) {
    if (MapUpgradeData* map = getMapUpgradeData(mapId, true)) map->setFoodGuided(foodId);
}
void StorageData::addLevelEnterTimeForMapUpgradeData(const std::string& mapId, const std::string& levelId) {
    if (MapUpgradeData* map = getMapUpgradeData(mapId, true)) map->addLastEnterTime(levelId);
}

SaveRows<EarlierSave> EarlierSave::rows() {
    return {
        saveRow("Energy", &EarlierSave::energy),
        saveRow("BonusLevelData", &EarlierSave::bonusLevelData),
        saveRow("UseCoinOfIslands", &EarlierSave::useCoinOfIslands),
        saveRow("SaveLevelRepeatMap", &EarlierSave::levelRepeatMap),
    };
}
void EarlierSave::setUseCoinOfIslands(bool use) {
    useCoinOfIslands = use;
    // The key has to be spelt as in the rows above; one that no row has makes rowOf throw.
    save("UseCoinOfIslands");
}

}
