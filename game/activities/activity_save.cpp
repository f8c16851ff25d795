/*
 * Holds the saved records of activities by instance id, and the state of the beginner activities.
 * A change to either is made in memory and followed by `save` with the name of its row, and rows()
 * ties these names to the code that writes and reads them. Map progress sits beside a record but
 * is not written with it.
 */
#include "game/activities/activity_save.h"

#include "game/state/save/save_row.h"

namespace zr {

namespace {

SaveRow<ActivitySave> activities() {
    using Stored = DictionaryEx<std::string, std::optional<ActivityDataJson>>;
    // Captured by value in both lambdas, because they are called after this function has returned.
    const std::string key = "ActivityData";
    return {key,
            [=](const ActivitySave& data) {
                Stored stored;
                for (auto& [id, activity] : data.activityData) stored.set(id, activity.data);
                PlayerPrefsEx::SetJson(key, stored);
            },
            [=](ActivitySave& data) {
                data.activityData.clear();
                // Entries are built anew, so map progress held in memory is gone after a load. A
                // record may be empty, and its id is kept all the same.
                for (auto& [id, record] : PlayerPrefsEx::GetJson<Stored>(key))
                    data.activityData.set(id, ActivityData(id)).data = record;
            }};
}

}

SaveRows<ActivitySave> ActivitySave::rows() {
    return {
        activities(),
        saveRow("beginnerActivitiesAll", &ActivitySave::beginnerActivitiesAll),
        saveRow("beginnerActivities", &ActivitySave::beginnerActivities),
    };
}

void ActivityData::initMapData(const std::string& mapId) {
    // The first map id wins: once there is progress, a call with another id changes nothing.
    if (!mapUpgradeData) mapUpgradeData.emplace(mapId);
}

const ActivityDataJson* ActivitySave::findActivityRecord(const std::string& instanceId) {
    const ActivityData* activity = getActivityData(instanceId);
    return activity && activity->data ? &*activity->data : nullptr;
}
void ActivitySave::setActivityData(const std::string& instanceId, const std::optional<ActivityDataJson>& data) {
    ActivityData* activity = getActivityData(instanceId);
    if (!activity) activity = &activityData.set(instanceId, ActivityData(instanceId));
    // Without data the old record stays, and the call only makes sure that an entry exists.
    if (data) activity->unmarshalData(*data);
    save("ActivityData");
}
MapUpgradeData* ActivitySave::getActivityMapUpgradeData(const std::string& instanceId) {
    ActivityData* activity = getActivityData(instanceId);
    return activity ? activity->getMapUpgradeData() : nullptr;
}
void ActivitySave::setActivityMapData(const std::string& instanceId, const std::string& mapId) {
    ActivityData* activity = getActivityData(instanceId);
    if (!activity) activity = &activityData.set(instanceId, ActivityData(instanceId));
    activity->initMapData(mapId);
}
void ActivitySave::setLevelResultForActivityMap(const std::string& instanceId, int levelId, bool passed) {
    MapUpgradeData* map = getActivityMapUpgradeData(instanceId);
    if (!map) return;
    map->setLevelProgressInData(engine::toText(levelId), passed);
    save("mapUpgradeData");
}
void ActivitySave::clearActivityDataByKey(const std::string& instanceId) {
    activityData.erase(instanceId);
    save("ActivityData");
}
void ActivitySave::clearActivityData(const std::vector<std::string>& keep) {
    // Goes over the ids, as the loop erases entries. An empty `keep` clears all of them, and one
    // save follows at the end.
    for (const std::string& id : activityData.keys())
        if (std::ranges::find(keep, id) == keep.end()) activityData.erase(id);
    save("ActivityData");
}
void ActivitySave::finishBeginnerActivities() {
    beginnerActivitiesAll = true;
    save("beginnerActivitiesAll");
}
void ActivitySave::unlockBeginnerActivity(int id) {
    if (beginnerActivitiesAll) return engine::logError("beginner activity has finished all");
    // An id that is present stays as it is; otherwise a cooled-down 1 would fall back to 0.
    if (beginnerActivities.contains(engine::toText(id))) return;
    beginnerActivities.set(engine::toText(id), 0);
    save("beginnerActivities");
}
void ActivitySave::coolDownBeginnerActivity(int id) {
    if (beginnerActivitiesAll) return engine::logError("beginner activity has finished all");
    int* state = beginnerActivities.find(engine::toText(id));
    // Only an id that was unlocked can cool down; an unknown one is not added.
    if (!state) return;
    *state = 1;
    save("beginnerActivities");
}
void ActivitySave::setBeginnerActivityNoticeAutoPop(int id) {
    if (beginnerActivitiesAll) return;
    // The prefix keeps two kinds of entry apart in one dictionary: "5" holds the state, "notice5"
    // the notice that was shown.
    beginnerActivities.set(engine::concat("notice", id), 1);
    save("beginnerActivities");
}
bool ActivitySave::canAutoPopBeginnerActivityNotice(int id) const {
    return !beginnerActivitiesAll && beginnerActivities.get(engine::concat("notice", id)) != 1;
}

}
