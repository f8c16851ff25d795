/*
 * Gives access to the one save record, which `Initialize` creates and fills from the preferences;
 * `storage()` dereferences it, so it needs that call to have happened. Guider steps, level entries
 * and the turntable go through this record. Island visits, ad counts and named counters lie
 * outside it: their methods read a key of the preferences, change the value and write it back, and
 * hold nothing in between.
 */
#include "game/state/save/storage_man.h"

#include "game/foundation/util/game_util.h"
#include "game/services/native/ts_native.h"
#include "game/state/save/believed_time.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/state/util.h"
#include "game/tutorials/guider_step.h"

namespace zr {

namespace {

// Island 3 gives "island3EnterCout", and with version "1.2" it gives "island31.2EnterCout". The
// text is a stored key, so changing it in any way cuts the game off from the counts already saved.
std::string islandKey(int islandId, const std::string& version = "") {
    return engine::concat("island", islandId, version, "EnterCout");
}
std::string appVersion() { return TSNative::Instance()->GetThisAppVerName(); }

}

std::string StorageByKey::storedText(const std::string& key, const std::string& absent) {
    return PlayerPrefsEx::GetString(key, absent);
}

StorageData& storage() { return *StorageMan::getInstance()->data; }

void StorageMan::Initialize() {
    data = std::make_unique<StorageData>();
    // A purchase may arrive before the first page has read the save; its boosts are added to what the player has.
    data->readAll();
}

// A step that is already listed is not added again, so the list keeps the order in which steps
// first came.
void StorageMan::addGuiderStep(GuiderStep step) {
    if (std::ranges::find(data->guiderStepArray, step) == data->guiderStepArray.end())
        data->guiderStepArray.push_back(step);
}

int StorageMan::getLevelEnterTimes(const std::string& levelId) const {
    // `true` asks without creating a record, so a mere question leaves the save as it is and an
    // unknown map counts as 0.
    const auto* map = data->getMapUpgradeData(engine::toText(Util::convertToMapId(levelId)), true);
    return map ? map->getLevelEnterTime(levelId) : 0;
}
void StorageMan::addLevelEnterTimes(const std::string& levelId) {
    data->addLevelEnterTimeForMapUpgradeData(engine::toText(Util::convertToMapId(levelId)), levelId);
}

int StorageMan::GetIslandEnterCount(int islandId) const { return PlayerPrefsEx::GetInt(islandKey(islandId)); }
void StorageMan::SetIslandEnterCount(int islandId, int count) { PlayerPrefsEx::SetInt(islandKey(islandId), count); }
void StorageMan::AddIslandEnterCount(int islandId) { SetIslandEnterCount(islandId, GetIslandEnterCount(islandId) + 1); }
// The version is part of the key, so an update starts a count of its own without touching the
// earlier one.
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
    // Compares whole day numbers, not elapsed time: 86399 and 86400 are one second apart but fall
    // on days 0 and 1. The test is for "different", so a day ahead of today renews the record too.
    if (!today || believedTime("turnTableSaveData", today->refreshtime, now) / kDay != now / kDay) {
        today.emplace().refreshtime = now;
        saveTurnTableData();
    }
    // A caller that changes the record through this reference must still have it written, for
    // example by `setTurnTableData`.
    return *today;
}
void StorageMan::setTurnTableData(const TurnTableSaveData& record) {
    data->turnTableSaveData = record;
    saveTurnTableData();
}

AdCountSave StorageMan::GetAdCountData() const {
    auto record = PlayerPrefsEx::GetJson<AdCountSave>("SaveAdCountData");
    // Refreshes the copy only; the stored record changes when the caller hands the copy to
    // `SaveAdCountData`.
    record.RefreshTime();
    return record;
}
void StorageMan::SaveAdCountData(const AdCountSave& record) const { PlayerPrefsEx::SetJson("SaveAdCountData", record); }

void StorageMan::saveCacheLocalData(const std::string& name, const engine::OrderedMap<int, int>& counts) {
    const std::string key = "SaveCacheLocalData_" + name;
    auto sums = PlayerPrefsEx::GetJson<DictionaryEx<int, int>>(key);
    // A stored 2 and a new 3 for the same id make 5; ids that `counts` lacks keep their sums.
    for (auto& [id, count] : counts) sums[id] += count;
    PlayerPrefsEx::SetJson(key, sums);
}

}
