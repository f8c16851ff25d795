/*
 * Binds the player's progress to keys in the stored preferences and changes it through small
 * methods. Each row ties a key to a piece of the data, and a method that saves names the same key
 * after changing the field, so a key renamed in one place has to be renamed in the other. Map
 * progress differs from the other rows: it is written and read as a text of its own making.
 */
#include "game/state/progress/progress_save.h"

#include "game/config/level_config.h"
#include "game/state/progress/island_man.h"
#include "game/state/progress/level_helper.h"
#include "game/state/save/save_row.h"
#include "game/state/util.h"

namespace zr {

namespace {

SaveRow<ProgressSave> mapProgress() {
    // Both lambdas copy the key, since they run after this function has returned.
    const std::string key = "mapUpgradeData";
    return {key, [=](const ProgressSave& data) { PlayerPrefsEx::SetString(key, data.upgradeData.marshal()); },
            [=](ProgressSave& data) {
                if (PlayerPrefsEx::ReadText(key, [&](auto& text) { data.upgradeData.unmarshal(text); })) return;
                // Nothing could be read, so the records are replaced first and no earlier state is
                // left when the first level is opened.
                data.upgradeData = UpgradeData();
                data.upgradeData.unmarshal("");  // opens the first level
            }};
}

}

SaveRows<ProgressSave> ProgressSave::rows() {
    return {
        mapProgress(),
        saveRow("toClaimRoundId", &ProgressSave::toClaimRoundId),
        saveRow("MaxUnlockRoundId", &ProgressSave::maxUnlockRoundId),
        saveRow("SaveLastLevel", &ProgressSave::lastLevel),
        saveRow("SaveLastDisplayId", &ProgressSave::lastDisplayId),
        saveRow("UnlockAreaAnimData", &ProgressSave::unlockAreaAnim),
        saveRow("SaveMapTryTimes", &ProgressSave::mapTryTimes),
        saveRow("ReunlockExpireTime", &ProgressSave::reunlockExpireTime),
        saveRow("ReunlockLevelIds", &ProgressSave::reunlockLevelIds),
    };
}

void ProgressSave::setToClaimRoundId(const std::string& roundId) {
    toClaimRoundId = roundId;
    save("toClaimRoundId");
}
void ProgressSave::setMaxUnlockRoundId(int roundId) {
    maxUnlockRoundId = roundId;
    save("MaxUnlockRoundId");
}
void ProgressSave::setLastLevel(const std::string& levelId, const std::string& displayId) {
    lastLevel = levelId;
    lastDisplayId = displayId;
    save("SaveLastLevel");
    save("SaveLastDisplayId");
}
void ProgressSave::setReunlockLevel(std::vector<std::string> levelIds, double expireTime) {
    reunlockLevelIds = std::move(levelIds);
    reunlockExpireTime = expireTime;
    save("ReunlockLevelIds");
    save("ReunlockExpireTime");
}
void ProgressSave::updateMapUnlockOrderForUpgradeData(const std::string& mapId) {
    upgradeData.addMapUnlock(Util::toId(mapId));
}
void ProgressSave::initMapTryTimes(int mapId) {
    // A map that already has a count keeps it, whatever its sign.
    if (mapTryTimes.contains(mapId)) return;
    mapTryTimes.set(mapId, 0);
    save("SaveMapTryTimes");
}
// Counts downwards while the map is unfinished: two tries take 0 to -2. A level that need not be
// played or is reopened leaves the count alone, and so does a map that has no entry from
// `initMapTryTimes`.
void ProgressSave::addMapTryTimes(const LevelConfig& level) {
    if (!level.isMustPlay() || LevelHelper::isLevelReopen(level.levelId)) return;
    int* tries = mapTryTimes.find(Util::toId(level.originMapId));
    if (!tries || *tries > 0) return;
    --*tries;
    save("SaveMapTryTimes");
}
// Turning the sign closes the count: -3 becomes 3, which `addMapTryTimes` no longer changes and a
// second call here leaves as it is.
void ProgressSave::finishMapTryTimes(int mapId) {
    int* tries = mapTryTimes.find(mapId);
    if (!tries || *tries >= 0) return;
    *tries = -*tries;
    save("SaveMapTryTimes");
}
// The reference points into the stored dictionary, so whoever changes the record through it has to
// save afterwards, as `updateUnlockAreaAnim` does.
C_UnlockAreaAnim& ProgressSave::getUnlockAreaAnim(const std::string& instanceId, const std::string& levelId) {
    checkInitUnlockAreaAnim(instanceId, levelId);
    return unlockAreaAnim[instanceId];
}
void ProgressSave::checkInitUnlockAreaAnim(const std::string& instanceId, const std::string& levelId) {
    C_UnlockAreaAnim& shown = unlockAreaAnim[instanceId];
    const int mapId = Util::convertToMapId(levelId);
    // A record that the lookup has just made has map 0 and counts as new. Otherwise the map must
    // compare as later than the recorded one, so a level of an earlier map does not wipe the list
    // of areas.
    const bool isNewMap = shown.mapId == 0 || IslandMan::getInstance()->compareMap(mapId, shown.mapId) > 0;
    if (!isNewMap) return;
    shown = {.mapId = mapId, .levelId = levelId, .areaList = {}};
    save("UnlockAreaAnimData");
}
void ProgressSave::updateUnlockAreaAnim(const std::string& instanceId, const std::string& levelId,
                                        const std::vector<int>& areaIds) {
    // Leaving before the lookup keeps an empty list from creating or resetting a record.
    if (areaIds.empty()) return;
    C_UnlockAreaAnim& shown = getUnlockAreaAnim(instanceId, levelId);
    shown.levelId = levelId;
    // Areas already in the list are skipped: 1, 2 joined by 2, 3 gives 1, 2, 3.
    for (const int area : areaIds)
        if (std::ranges::find(shown.areaList, area) == shown.areaList.end()) shown.areaList.push_back(area);
    save("UnlockAreaAnimData");
}

}
