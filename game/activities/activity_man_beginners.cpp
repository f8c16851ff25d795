/*
 * Runs the phase in which a new player gets beginner activities while calendar activities that are
 * not meant for beginners are stashed. Progress is kept in storage as one state per kind plus a
 * flag for the whole phase. Once each configured kind has been unlocked and its cool-down time has
 * passed, the flag is set, the beginner activities are removed and the stashed ones return.
 * Loading must stash before it creates, since both sides share the map of one activity per kind.
 */
#include "game/activities/activity_man.h"
#include "game/activities/collection/beginner_common_collection_activity.h"
#include "game/foundation/util/game_util.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/state/save/storage_man.h"

namespace zr {

namespace {

// The states saved for a kind; a kind with no entry has not been unlocked yet.
constexpr int kUnlocked = 0, kCooledDown = 1;

std::optional<int> savedStateOf(int activityId) {
    const int* state = storage().beginnerActivities.find(engine::toText(activityId));
    return state ? std::optional(*state) : std::nullopt;
}

}

void ActivityMan::loadBeginnerActivities() {
    if (hasFinishBeginnerActivities()) return;
    stashActivitiesForBeginner();
    createBeginnerActivities();
    // If the last cool-down ran out while the game was closed, the phase ends here and the stash
    // is undone at once.
    checkFinishBeginnerActivities();
}

void ActivityMan::stashActivitiesForBeginner() {
    // Safe to walk directly, since stashActivity changes the list and the stash but not this map.
    for (const auto& [id, activity] : activitiesMap)
        if (!activity->isBeginnerVisible()) stashActivity(id);
}

void ActivityMan::stashActivity(int activityId) {
    const Activity activity = getActivity(activityId);
    if (!activity) return;
    stash.set(activityId, activity);
    activity->setStashed(true);
    // The map slot is left as it is, so getActivity still finds the stashed activity until a
    // beginner one of the same kind takes over.
    std::erase(allActivities, activity);
}

void ActivityMan::createBeginnerActivities() {
    for (const BeginnerRow* row : beginnerConfig) {
        const EventConfigTemlate* event = findCommonConfig("", row->activityId, row->localId);
        if (event && isHeldBack(*event)) continue;
        // Makes repeated calls harmless: a kind that is over or already has its beginner activity
        // is not created again.
        if (isBeginnerActivityMarkedCooledDown(row->activityId) || getBeginnerActivity(row->activityId)) continue;
        const auto activity = createActivityWithLocalConfig(row->activityId, *row);
        if (!activity) continue;
        // Set before restoring, so the duration is known when onStorageDataReady runs; onInit has
        // already run by then.
        activity->_duration = row->duration;
        restore(*activity);
    }
}

std::shared_ptr<BeginnerCommonCollectionActivity> ActivityMan::createActivityWithLocalConfig(int activityId,
                                                                                             const BeginnerRow& row) {
    // Only the common collection can be built this way. A registered one of the same variant
    // blocks it, while one of another variant loses its map slot to the new activity.
    const Activity registered = getActivity(activityId);
    if (activityId != ActivityId::COMMON_COLLECTION || (registered && registered->getActivityLocalId() == row.localId))
        return nullptr;
    const auto activity = std::make_shared<BeginnerCommonCollectionActivity>();
    activity->loadLocalConfig2(&row);
    enlist(activity);
    activity->onInit();
    return activity;
}

ActivityMan::Activity ActivityMan::createActivityWithLocalConfig(int activityId, const ActivityDataJson& record) {
    if (activityId != ActivityId::COMMON_COLLECTION || getActivity(activityId)) return nullptr;
    const auto activity = std::make_shared<BeginnerCommonCollectionActivity>();
    if (activity->loadLocalConfig(record)) return activity;
    // Must precede enlist, which files the activity under its id; the field starts at -1.
    activity->_activityId = activityId;
    enlist(activity);
    activity->onInit();
    return activity;
}

void ActivityMan::checkFinishBeginnerActivities() {
    // An empty table would otherwise count as all cooled down.
    if (beginnerConfig.empty() || hasFinishBeginnerActivities()) return;
    bool areAllCooled = true;
    // Uses &= so that the check is made for each row even after one fails, because it also saves
    // the cooled state of those whose time has come.
    for (const BeginnerRow* row : beginnerConfig) areAllCooled &= hasBeginnerActivityCooledDown(row->activityId);
    if (!areAllCooled) return;
    // The flag is set first, then the beginner activities go before the stashed ones return, so
    // the two sets are never registered together.
    storage().finishBeginnerActivities();
    clearBeginnerActivities();
    unstashActivities();
}

void ActivityMan::clearBeginnerActivities() {
    for (const Activity& activity : std::vector(allActivities))
        if (activity->isBeginnerActivity()) _removeActivity(activity);
}

void ActivityMan::unstashActivities() {
    // Enlisting also gives each activity its map slot back.
    for (const auto& [id, activity] : std::exchange(stash, {})) {
        enlist(activity);
        activity->setStashed(false);
    }
}

bool ActivityMan::hasFinishBeginnerActivities() const { return storage().beginnerActivitiesAll; }

bool ActivityMan::hasUnlockedBeginnerActivity(int activityId) const {
    // An entry in either state counts, so a kind that has cooled down is still unlocked.
    return hasFinishBeginnerActivities() || savedStateOf(activityId);
}

bool ActivityMan::isBeginnerActivityMarkedCooledDown(int activityId) const {
    return hasFinishBeginnerActivities() || savedStateOf(activityId) == kCooledDown;
}

bool ActivityMan::hasBeginnerActivityCooledDown(int activityId) {
    if (isBeginnerActivityMarkedCooledDown(activityId)) return true;
    // The state is tested first because an unknown time lies in the past; otherwise a kind that
    // was never unlocked would cool down at once.
    if (savedStateOf(activityId) != kUnlocked || GameUtil::GetTimeStampL() < getActivityCoolDownTime(activityId))
        return false;
    coolDownBeginnerActivity(activityId);
    return true;
}

/// A time that cannot be worked out lies in the past, so that the beginner phase still ends.
int64_t ActivityMan::getActivityCoolDownTime(int activityId) const {
    const ActivityDataJson* saved = storage().findActivityRecord(kBeginnerCollection);
    const bool isCollection = activityId == ActivityId::COMMON_COLLECTION;
    std::optional<int64_t> unlock;
    if (isCollection && saved) unlock = saved->unlock;
    // The unlock time noted in this run takes precedence over the saved one.
    if (beginnerUnlockTime > 0) unlock = beginnerUnlockTime;

    if (const Activity activity = getBeginnerActivity(activityId)) {
        int64_t time = activity->getFinishTime();
        if (const auto* row = findCommonConfig("", activityId, activity->getActivityLocalId())) {
            // Example: with no finish time, unlock 1000, duration 600 and nextCdTime 300, the
            // result is 1900. Without an unlock time only the 300 remains, which as a timestamp is
            // long past.
            if (time == 0 && isCollection && unlock) time = *unlock + row->duration;
            time += row->nextCdTime;
        }
        if (time != 0) return time;
        engine::logError("cannot get cool down time because activity is not start yet -> activity id:", activityId);
        return hasUnlockedBeginnerActivity(activityId) ? 1 : -1;
    }
    engine::logError("cannot get activity cool down time -> activity id:", activityId);
    // With no beginner activity registered, a positive stored finish time is returned as it is.
    // Otherwise the time is worked out from variant 0, and if that fails too, the result is zero
    // or negative.
    const int64_t time = engine::tryParseInt64(PlayerPrefsEx::GetString("beginnerActFinishTime")).value_or(-1);
    const auto* row = findCommonConfig("", activityId, 0);
    return time > 0 || !row || !unlock ? time : *unlock + row->duration + row->nextCdTime;
}

void ActivityMan::unlockBeginnerActivity(int activityId) { storage().unlockBeginnerActivity(activityId); }
void ActivityMan::coolDownBeginnerActivity(int activityId) { storage().coolDownBeginnerActivity(activityId); }

ActivityMan::Activity ActivityMan::getBeginnerActivity(int activityId) const {
    const Activity activity = getActivity(activityId);
    // The slot may still hold a stashed calendar activity, which must not pass for a beginner one.
    return activity && activity->isBeginnerActivity() ? activity : nullptr;
}

int ActivityMan::getInNoticeNewBeginnerActivity() const {
    if (hasFinishBeginnerActivities()) return 0;
    // When several are about to unlock, the first in table order is reported.
    for (const BeginnerRow* row : beginnerConfig)
        if (const Activity activity = getBeginnerActivity(row->activityId); activity && activity->isAboutToUnlock())
            return row->activityId;
    return 0;
}

}
