/*
 * Keeps the progress of each map, chiefly a list with the number of stars won per slot, and turns
 * all maps into save text and back. In the list -1 means closed, 0 open and 1 to 3 the stars
 * passed; a slot beyond its end is closed as well. `UpgradeData` owns the maps and the order in
 * which they were unlocked. Changes are saved at once by the methods that make them, except for
 * the two that count or set progress directly and the opening of the first level. Upgrade levels
 * are copied from the market and have to be reloaded from there.
 */
#include "game/state/progress/map_upgrade_data.h"

#include "game/levelentry/market.h"
#include "game/state/global_config.h"
#include "game/state/progress/level_helper.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/state/save/storage_man.h"
#include "game/state/util.h"

namespace zr {

namespace {
void saveAll() { StorageMan::getInstance()->saveUpgradeDataToLocal(); }

// Maps are stored as a plain list without their keys; loading takes each key from the entry's
// `mapid`.
struct UpgradeDataJson {
    std::vector<MapUpgradeDataJson> mapUpgradeData;
    std::vector<int> mapUnlockOrder;
    FIELDS(mapUpgradeData, mapUnlockOrder)
};
}

// One map

void MapUpgradeData::reloadUpgradeLevels() {
    upgradeLevels = MapmarketController::getInstance()->GetMapUpgradeData(mapid);
}
void MapUpgradeData::adjustMapId(int mapId) {
    // Without this check each load would save once per map. Only an id whose text differs from the
    // plain decimal form is rewritten.
    if (mapid == engine::toText(mapId)) return;
    mapid = engine::toText(mapId);
    saveAll();
}

int MapUpgradeData::getLevelProgressValue(const std::string& levelId) const {
    const int slot = LevelHelper::levelIdToIndex(levelId);
    return slot >= 0 && slot < int(levelProgress.size()) ? levelProgress[slot] : -1;
}
bool MapUpgradeData::isLevelOpen(const std::string& levelId) const { return getLevelProgressValue(levelId) >= 0; }
bool MapUpgradeData::isLevelPass(const std::string& levelId) const {
    // Stars are won in order, so a count is enough: progress 2 means that stars 1 and 2 are passed
    // and 3 is not.
    return LevelHelper::levelIdToSubIndex(levelId) <= std::max(getLevelProgressValue(levelId), 0);
}
int MapUpgradeData::getPassedCount() const {
    int passed = 0;
    for (const int stars : levelProgress) passed += stars;
    return passed;
}

void MapUpgradeData::setLevelProgressInData(const std::string& levelId, bool passed) {
    const int slot = LevelHelper::levelIdToIndex(levelId), star = LevelHelper::levelIdToSubIndex(levelId);
    if (slot < 0) return engine::logError("no level can have the id ", levelId);
    const int before = getLevelProgressValue(levelId);
    // Nothing to do when the star already has the wanted state. With 2 stars, passing star 1 again
    // returns here and so cannot lower the count.
    if (before > 0 && passed == (before >= star)) return;
    if (slot >= int(levelProgress.size())) levelProgress.resize(slot + 1, 0);  // all before it are open too
    // Passing star 3 also marks 1 and 2 as passed, since only the count is kept.
    if (passed)
        levelProgress[slot] = star;
    else if (before > 0)
        levelProgress[slot] = star - 1;
    saveAll();
}
void MapUpgradeData::AddLevelProgressValue(const std::string& levelId) {
    // A closed slot counts from 0, so its first win gives 1; the clamp in the setter holds the
    // count at 3.
    SetLevelProgressValue(levelId, std::max(getLevelProgressValue(levelId), 0) + 1);
}
void MapUpgradeData::SetLevelProgressValue(const std::string& levelId, int progress) {
    const int slot = LevelHelper::levelIdToIndex(levelId);
    // The list may grow by one slot at a time; an id further ahead is ignored, which keeps gaps
    // out.
    if (slot < 0 || slot > int(levelProgress.size())) return;
    if (slot == int(levelProgress.size())) levelProgress.push_back(0);
    // The lower bound of 1 means that this cannot reset a slot to merely open. Nothing is saved
    // here, so the caller has to do it.
    levelProgress[slot] = std::clamp(progress, 1, 3);
}

void MapUpgradeData::AddLevelFialCount(const std::string& levelId) {
    // This total runs over all maps and lives in the preferences, apart from the count per level
    // below.
    PlayerPrefsEx::SetInt("GameTotalFailCount", PlayerPrefsEx::GetInt("GameTotalFailCount") + 1);
    ++failCount[levelId];
    saveAll();
}
void MapUpgradeData::addLastEnterTime(const std::string& levelId) {
    // The value is the number of entries into the level, not a moment in time.
    ++levelEnterTime[levelId];
    saveAll();
}
void MapUpgradeData::setFoodGuided(const std::string& foodId) {
    foodGuide.set(foodId, true);
    saveAll();
}
int MapUpgradeData::getUpgradeLevel(const std::string& itemId) const { return Util::toId(upgradeLevels.get(itemId)); }

// All maps

UpgradeData::UpgradeData() : mapUnlockOrder{GlobalConfig::firstMapID} {
    const std::string first = engine::toText(GlobalConfig::firstMapID);
    mapUpgradeData.set(first, MapUpgradeData(first));
}

void UpgradeData::unmarshal(const std::string& text) {
    const auto saved = text.empty() ? UpgradeDataJson() : engine::fromRecordJson<UpgradeDataJson>(text);
    for (const MapUpgradeDataJson& entry : saved.mapUpgradeData) mapUpgradeData[entry.mapid].unmarshal(entry);
    // An empty list keeps the constructor's order, so the first map stays unlocked.
    if (!saved.mapUnlockOrder.empty()) mapUnlockOrder = saved.mapUnlockOrder;
    // Must follow the loaded entries, which would otherwise replace the opened slot. It also runs
    // for an empty text, and that is how a new game gets its first level.
    openFirstLevel();
    // Comes last because a changed id triggers a save, which should find everything loaded.
    for (auto& [id, map] : mapUpgradeData) map.adjustMapId(Util::toId(map.mapid));
}
void UpgradeData::reloadUpgradeLevels() {
    for (auto& [id, map] : mapUpgradeData) map.reloadUpgradeLevels();
}
void UpgradeData::openFirstLevel() {
    MapUpgradeData* first = mapUpgradeData.find(engine::toText(GlobalConfig::firstMapID));
    const std::string level = engine::toText(GlobalConfig::firstUnlockLevelId);
    // Leaves existing progress alone; writing 0 below would wipe stars already won.
    if (!first || first->isLevelOpen(level)) return;
    const size_t slot = size_t(LevelHelper::levelIdToIndex(level));
    // Slots before the first level are filled with -1 and stay closed, unlike in
    // `setLevelProgressInData`, which fills with 0.
    if (slot >= first->levelProgress.size()) first->levelProgress.resize(slot + 1, -1);
    first->levelProgress[slot] = 0;
}
std::string UpgradeData::marshal() const {
    UpgradeDataJson saved{.mapUpgradeData = {}, .mapUnlockOrder = mapUnlockOrder};
    for (auto& [id, map] : mapUpgradeData) saved.mapUpgradeData.push_back(map);
    return engine::toRecordJson(saved);
}

void UpgradeData::addMapUnlock(int mapId) {
    // A map keeps its first place in the order; a repeated unlock neither moves it nor saves.
    if (std::ranges::find(mapUnlockOrder, mapId) != mapUnlockOrder.end()) return;
    mapUnlockOrder.push_back(mapId);
    saveAll();
}
MapUpgradeData* UpgradeData::getMapUpgradeData(const std::string& mapId, bool noAutoCreate) {
    // With `noAutoCreate` an unknown map gives null. Otherwise it gets an empty entry that is
    // saved right away, so mere queries should pass true.
    if (MapUpgradeData* map = mapUpgradeData.find(mapId); map || noAutoCreate) return map;
    MapUpgradeData* made = &mapUpgradeData.set(mapId, MapUpgradeData(mapId));
    saveAll();
    return made;
}

}
