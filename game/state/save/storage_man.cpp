#include "game/state/save/storage_man.h"

#include "game/config/config.h"
#include "game/config/tables/general.h"
#include "game/foundation/util/game_util.h"
#include "game/services/native/ts_native.h"
#include "game/state/global_config.h"
#include "game/state/save/believed_time.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/state/util.h"
#include "game/tutorials/guider_step.h"

namespace zr {

namespace {

/// One part of the save record and the preference that holds it.
struct SaveRow {
    std::string key;
    std::function<void(const StorageData&)> write;
    std::function<void(StorageData&)> read;  // without a stored value, or with a damaged one: the default
};

// How each kind of value is stored. Numbers that must survive exactly are texts, all records are JSON.
void store(const std::string& key, int value) { PlayerPrefsEx::SetInt(key, value); }
void store(const std::string& key, bool value) { PlayerPrefsEx::SetBool(key, value); }
void store(const std::string& key, const std::string& value) { PlayerPrefsEx::SetString(key, value); }
void store(const std::string& key, int64_t value) { PlayerPrefsEx::SetString(key, engine::toText(value)); }
void store(const std::string& key, double value) { PlayerPrefsEx::SetString(key, engine::toText(value)); }
template <class T>
void store(const std::string& key, const T& record) {
    PlayerPrefsEx::SetJson(key, record);
}

void load(const std::string& key, int& value) { value = PlayerPrefsEx::GetInt(key, value); }
void load(const std::string& key, bool& value) { value = PlayerPrefsEx::GetBool(key, value); }
void load(const std::string& key, std::string& value) { value = PlayerPrefsEx::GetString(key, value); }
void load(const std::string& key, int64_t& value) {
    PlayerPrefsEx::ReadText(key, [&](auto& text) {
        if (!text.empty()) value = engine::parseInt64(text);
    });
}
void load(const std::string& key, double& value) {
    PlayerPrefsEx::ReadText(key, [&](auto& text) {
        if (!text.empty()) value = GameUtil::doubleParse(text);
    });
}
template <class T>
void load(const std::string& key, T& record) {
    record = PlayerPrefsEx::GetJson<T>(key, std::move(record));
}

template <class T>
SaveRow value(std::string key, T StorageData::*member, std::type_identity_t<T> absent = {}) {
    return {key, [=](const StorageData& data) { store(key, data.*member); },
            [=](StorageData& data) {
                T stored = absent;
                load(key, stored);
                data.*member = std::move(stored);
            }};
}

SaveRow mapProgress() {
    const std::string key = "mapUpgradeData";
    return {key, [=](const StorageData& data) { PlayerPrefsEx::SetString(key, data.upgradeData.marshal()); },
            [=](StorageData& data) {
                if (PlayerPrefsEx::ReadText(key, [&](auto& text) { data.upgradeData.unmarshal(text); })) return;
                data.upgradeData = UpgradeData();
                data.upgradeData.unmarshal("");  // opens the first level
            }};
}

/// Steps joined by "#"; an empty list is never written. Earlier versions joined them by "|".
SaveRow guiderSteps() {
    const std::string key = "SaveGuiderStep";
    const auto write = [=](const StorageData& data) {
        std::vector<std::string> steps;
        for (const GuiderStep step : data.guiderStepArray) steps.push_back(engine::toText(int(step)));
        if (!steps.empty()) PlayerPrefsEx::SetString(key, engine::joinTexts(steps, "#"));
    };
    const auto read = [=](StorageData& data) {
        data.guiderStepArray.clear();
        PlayerPrefsEx::ReadText(key, [&](const std::string& text) {
            std::vector<GuiderStep> steps;
            for (const std::string& step : engine::split(engine::replaceAll(text, "|", "#"), "#"))
                if (!step.empty()) steps.push_back(GuiderStep(engine::parseInt(step)));
            data.guiderStepArray = std::move(steps);
            if (text.find('|') != std::string::npos) write(data);
        });
    };
    return {key, write, read};
}

SaveRow activities() {
    using Stored = DictionaryEx<std::string, std::optional<ActivityDataJson>>;
    const std::string key = "ActivityData";
    return {key,
            [=](const StorageData& data) {
                Stored stored;
                for (auto& [id, activity] : data.activityData) stored.set(id, activity.data);
                PlayerPrefsEx::SetJson(key, stored);
            },
            [=](StorageData& data) {
                data.activityData.clear();
                for (auto& [id, record] : PlayerPrefsEx::GetJson<Stored>(key))
                    data.activityData.set(id, ActivityData(id)).data = record;
            }};
}

/// In reading order.
const std::vector<SaveRow>& saveRows() {
    using D = StorageData;
    static const std::vector<SaveRow> rows{
        mapProgress(),
        value("toClaimRoundId", &D::toClaimRoundId, "0"),
        value("MaxUnlockRoundId", &D::maxUnlockRoundId),
        value("SaveBoostCount", &D::boostsData),
        value("BoostBuyCount", &D::boostsBuyData),
        value("UnlimitBoostData", &D::unlimitBoostData),
        activities(),
        value("PiggyBankData", &D::piggyBankData),
        value("PiggyBankDataPatch", &D::piggyBankDataPatch, -1),
        value("LastClaimDailyBonusDay", &D::lastClaimDailyBonusDay),
        value("TotalLoginDays", &D::totalLoginDays),
        value("ConsecutiveLoginDays", &D::consecutiveLoginDays, 1),
        value("LastLoginDay", &D::lastLoginDay),
        value("Energy", &D::energy, 5),
        value("BonusLevelData", &D::bonusLevelData, "0,0"),
        value("SaveLastLevel", &D::lastLevel),
        value("SaveLastDisplayId", &D::lastDisplayId),
        value("UseCoinOfIslands", &D::useCoinOfIslands),
        value("UnlockAreaAnimData", &D::unlockAreaAnim),
        value("ConditionOfferData", &D::conditionOfferData),
        guiderSteps(),
        value("SaveFteData", &D::fteData),
        value("SaveMapTryTimes", &D::mapTryTimes),
        value("SaveLevelRepeatMap", &D::levelRepeatMap),
        value("SaveAdSettingWatchCount", &D::adSettingWatchCount),
        value("SaveAdVideoWatchCount", &D::adVideoWatchCount),
        value("SaveRollbackLevel23FailCount", &D::rollbackLevel23FailCount),
        value("SaveAdResetTime", &D::adResetTime),
        value("SaveCreateTime", &D::createTime),
        value("specialOfferData", &D::specialOfferData),
        value("DailyBonusDouble", &D::dailyBonusDouble),
        value("SaveTodayPlayData", &D::today_play),
        value("ReunlockExpireTime", &D::reunlockExpireTime),
        value("ReunlockLevelIds", &D::reunlockLevelIds),
        value("SaveExtensionInfo", &D::extensionInfo),
        value("lastCreateDailyTaskTime", &D::lastCreateDailyTaskTime),
        value("lastTaskSlotContentDirty", &D::lastTaskSlotContent),
        value("lastTaskSlotProgress", &D::lastTaskSlotProgress),
        value("lastTaskSlotRewardFetched", &D::lastTaskSlotRewardFetched),
        value("lastDailyTaskProgress", &D::lastDailyTaskProgress),
        value("lastCreateDailyTaskGroup", &D::lastCreateDailyTaskGroup),
        value("lastClaimDailyTaskTime", &D::lastClaimDailyTaskTime),
        value("NewDailyTaskTask", &D::task),
        value("piggyBegginerTimeBegin", &D::piggyBegginerTimeBegin),
        value("piggyBegginerTimeEnd", &D::piggyBegginerTimeEnd),
        value("beginnerActivitiesAll", &D::beginnerActivitiesAll),
        value("beginnerActivities", &D::beginnerActivities),
        value("turnTableSaveData", &D::turnTableSaveData),
        value("adWatchCount", &D::adWatchCount, GlobalConfig::noAdsPopupCycleCd - 1),
        value("removeAdNoticeDay", &D::removeAdNoticeDay),
    };
    return rows;
}

const std::vector<SaveRow>& writtenOnly() {
    static const std::vector<SaveRow> rows{value("UnpaidDay", &StorageData::unpaidDay),
                                           value("SaveLevelFailData", &StorageData::levelFailData)};
    return rows;
}

std::string islandKey(int islandId, const std::string& version = "") {
    return engine::concat("island", islandId, version, "EnterCout");
}
std::string appVersion() { return TSNative::Instance()->GetThisAppVerName(); }

}

namespace {
const SaveRow& rowOf(std::string_view key) {
    for (const auto* rows : {&saveRows(), &writtenOnly()})
        for (const SaveRow& row : *rows)
            if (row.key == key) return row;
    throw std::logic_error(engine::concat("the save record has no part ", key));
}
}
void StorageData::save(std::string_view key) const { rowOf(key).write(*this); }
void StorageData::load(std::string_view key) { rowOf(key).read(*this); }
std::string SavedParts::storedText(const std::string& key, const std::string& absent) {
    return PlayerPrefsEx::GetString(key, absent);
}

void StorageData::initFromJson() {
    for (const SaveRow& row : saveRows()) row.read(*this);
    upgradeData.reloadUpgradeLevels();

    if (serverABTests.empty())
        for (const auto* group : ABTestGroupConfigTemplateByte::Lis()) serverABTests.set(group->key, group->groups);
    adEnterGameCoolDownTime = Util::getTomorrowTimestamp();
    if (createTime <= 0) {
        createTime = GameUtil::GetTimeStampMilliseconds();
        save("SaveCreateTime");
    }
    createVersion = zr::CreateVersion(Config::createVersion);
    StorageMan::getInstance()->getTurnTableData();
}

StorageData& storage() { return *StorageMan::getInstance()->data; }

void StorageMan::Initialize() {
    data = std::make_unique<StorageData>();
    // A purchase may arrive before the first page has read the save; its boosts are added to what the player has.
    for (const SaveRow& row : saveRows()) row.read(*data);
}

void StorageMan::addGuiderStep(GuiderStep step) {
    if (std::ranges::find(data->guiderStepArray, step) == data->guiderStepArray.end())
        data->guiderStepArray.push_back(step);
}

int StorageMan::getLevelEnterTimes(const std::string& levelId) const {
    const auto* map = data->getMapUpgradeData(engine::toText(Util::convertToMapId(levelId)), true);
    return map ? map->getLevelEnterTime(levelId) : 0;
}
void StorageMan::addLevelEnterTimes(const std::string& levelId) {
    data->addLevelEnterTimeForMapUpgradeData(engine::toText(Util::convertToMapId(levelId)), levelId);
}

int StorageMan::GetIslandEnterCount(int islandId) const { return PlayerPrefsEx::GetInt(islandKey(islandId)); }
void StorageMan::SetIslandEnterCount(int islandId, int count) { PlayerPrefsEx::SetInt(islandKey(islandId), count); }
void StorageMan::AddIslandEnterCount(int islandId) { SetIslandEnterCount(islandId, GetIslandEnterCount(islandId) + 1); }
int StorageMan::GetIslandEnterVersionCount(int islandId) const {
    return PlayerPrefsEx::GetInt(islandKey(islandId, appVersion()));
}
void StorageMan::SetIslandEnterVersionCount(int islandId, int count) {
    PlayerPrefsEx::SetInt(islandKey(islandId, appVersion()), count);
}
void StorageMan::AddIslandEnterVersionCount(int islandId) {
    SetIslandEnterVersionCount(islandId, GetIslandEnterVersionCount(islandId) + 1);
}

TurnTableSaveData& StorageMan::getTurnTableData() {
    const int64_t now = GameUtil::GetLocalSystemTimeNow();
    auto& today = data->turnTableSaveData;
    constexpr int64_t kDay = 24 * 60 * 60;
    if (!today || believedTime("turnTableSaveData", today->refreshtime, now) / kDay != now / kDay) {
        today.emplace().refreshtime = now;
        saveTurnTableData();
    }
    return *today;
}
void StorageMan::setTurnTableData(const TurnTableSaveData& record) {
    data->turnTableSaveData = record;
    saveTurnTableData();
}

AdCountSave StorageMan::GetAdCountData() const {
    auto record = PlayerPrefsEx::GetJson<AdCountSave>("SaveAdCountData");
    record.RefreshTime();
    return record;
}
void StorageMan::SaveAdCountData(const AdCountSave& record) const { PlayerPrefsEx::SetJson("SaveAdCountData", record); }

void StorageMan::saveCacheLocalData(const std::string& name, const engine::OrderedMap<int, int>& counts) {
    const std::string key = "SaveCacheLocalData_" + name;
    auto sums = PlayerPrefsEx::GetJson<DictionaryEx<int, int>>(key);
    for (auto& [id, count] : counts) sums[id] += count;
    PlayerPrefsEx::SetJson(key, sums);
}

}
