/*
 * Carries the registered activities from the loaded save through unlocking and play to their
 * removal, and answers which one fits a kind, island, map or level. allActivities keeps them in
 * order, activitiesMap holds one per kind, and later runs of a taken kind sit in waitingActivitys.
 * Once storage is ready they are restored, beginner activities take their places, ended ones make
 * way for waiting ones, and only then are locked ones tried. Level events go to the activities
 * that are open at that moment. Many loops run over a copy of the list, because the calls inside
 * may register or remove activities.
 */
#include "game/activities/activity_man.h"

#include "game/activities/collection/collection2_activity.h"
#include "game/config/auto_config_man.h"
#include "game/config/level_config.h"
#include "game/state/progress/island_man.h"
#include "game/state/save/storage_man.h"

namespace zr {

void ActivityMan::Initialize() {
    _loadLocalCommon();
    loadBeginnerConfig();
}

void ActivityMan::_loadLocalCommon() { _commonActivityConfigs = AutoConfigMan::getInstance()->getEventConfig(); }
void ActivityMan::loadBeginnerConfig() { beginnerConfig = BeginnerActivity2ConfigTemlateByte::Lis(); }

// A matching key wins over kind and variant. An unknown or empty key falls through to the pair,
// which is how the beginner code searches, passing "".
const EventConfigTemlate* ActivityMan::findCommonConfig(const std::string& eId, int activityId, int localId) const {
    const auto& rows = _commonActivityConfigs;
    if (const auto named = std::ranges::find(rows, eId, &EventConfigTemlate::key); !eId.empty() && named != rows.end())
        return *named;
    for (const EventConfigTemlate* row : rows)
        if (row->activityId == activityId && row->localId == localId) return row;
    return nullptr;
}

// Restoring, unlocking, making room

void ActivityMan::restore(IActivity& activity) {
    // An activity with map data of its own gets its map id filed under its storage key first, so
    // the entry is in place when onStorageDataReady runs.
    if (!activity.isMapDataAsCommon() && !activity.mapId().empty())
        storage().setActivityMapData(activity.getStorageKey(), activity.mapId());
    activity.onStorageDataReady();
}

void ActivityMan::onStorageDataReady(bool clearData) {
    // The braces copy both lists, so a restore that changes them does not disturb the loop. It
    // must come before the beginner step, which moves activities out of allActivities into the
    // stash.
    for (const auto& list : {allActivities, waitingActivitys})
        for (const Activity& activity : list) restore(*activity);
    loadBeginnerActivities();
    checkActivityDone();
    tryToUnlockActivities("");
    if (clearData) {
        // Lists the saved records that must survive the clearing. Stashed activities count
        // although they are not in allActivities, and so do runs that have not started or whose
        // end is still to be reported, by their row's name.
        std::vector<std::string> keep = _serverActivities;
        keep.emplace_back(kBeginnerCollection);
        for (const Activity& activity : allActivities) keep.push_back(activity->getStorageKey());
        for (const auto& [id, activity] : stash) keep.push_back(activity->getStorageKey());
        for (const auto& runs : {severConfig, nowSeverConfig})
            for (const Run& run : runs) keep.push_back(run.row->activityName);
        storage().clearActivityData(keep);
    }
    onAllActivitiesReady();
}

void ActivityMan::onAllActivitiesReady() {
    for (const Activity& activity : std::vector(allActivities))
        if (activity->hasAllActivitiesReady()) activity->onAllActivitiesReady();
}

// An empty level means a general pass, which tries each closed activity that needs an unlock.
// After a won level, only those that unlock by levels are tried.
void ActivityMan::tryToUnlockActivities(const std::string& passedLevel) {
    isFirstInit = false;
    bool hasIcons = false;
    for (const Activity& activity : std::vector(allActivities)) {
        if (activity->isOpen()) {
            hasIcons = true;
        } else if (activity->needUnlock() && (passedLevel.empty() || activity->unlockAfterLevel())) {
            engine::logInfo("______CalculateActivities3", activity->getActivityId());
            activity->tryToUnlock(passedLevel);
            // Set after an attempt whether or not it succeeded, so the icons are refreshed in both
            // cases.
            hasIcons = true;
        }
    }
    if (hasIcons) dispatch<activity_show_icon>();
    // Discarded activities are removed only in a general pass; after a won level they stay until
    // the next one.
    if (passedLevel.empty()) clearDiscarded();
}

void ActivityMan::clearDiscarded() {
    // The list is emptied before the first removal, so anything discarded meanwhile is kept for
    // the next call instead of changing the list being walked.
    for (const Activity& activity : std::exchange(discardedActivities, {})) _removeActivity(activity);
}

void ActivityMan::enlist(const Activity& activity) {
    // Enlisting twice adds no second entry to the list, but the kind's slot in the map goes to the
    // latest one enlisted.
    if (std::ranges::count(allActivities, activity) == 0) allActivities.push_back(activity);
    activitiesMap.set(activity->getActivityId(), activity);
}

// Taken by value so that the activity stays alive until onDestroy, even when the lists held the
// last other pointers to it.
void ActivityMan::_removeActivity(Activity activity) {
    const int id = activity->getActivityId();
    std::erase(allActivities, activity);
    std::erase(waitingActivitys, activity);
    // The slot is freed only if it holds this very activity, since another instance of the same
    // kind may have taken it over.
    if (activitiesMap.get(id) == activity) activitiesMap.erase(id);
    if (stash.get(id) == activity) stash.erase(id);
    activity->onDestroy();
}

void ActivityMan::checkActivityDone() {
    for (const Activity& activity : std::vector(allActivities)) {
        // Running out of time ends an activity here only when a successor of its kind waits. With
        // 0 seconds left and nobody waiting, it stays until it reports itself done. Beginner
        // activities are exempt, as they leave through checkFinishBeginnerActivities.
        const bool isAwaited =
            std::ranges::count(waitingActivitys, activity->getActivityId(), &IActivity::getActivityId) > 0;
        const bool isDone = activity->isActivityDone() || (isAwaited && activity->getLeftTime() == 0);
        if (isDone && !activity->isBeginnerActivity()) _removeActivity(activity);
    }
    // Runs after the removals, so a kind freed above is refilled in the same call. If two of one
    // kind wait, the first takes the slot and the second then finds it occupied and keeps waiting.
    for (const Activity& activity : std::vector(waitingActivitys)) {
        if (activity->getLeftTime() == 0)
            _removeActivity(activity);  // its turn never came
        else if (!getActivity(activity->getActivityId()))
            activeWaitingActivity(activity->getActivityId());
    }
}

void ActivityMan::activeWaitingActivity(int activityId) {
    const auto next = std::ranges::find(waitingActivitys, activityId, &IActivity::getActivityId);
    if (next == waitingActivitys.end()) return;
    // The entry is erased last because the iterator is still needed to reach the activity.
    enlist(*next);
    (*next)->setStashed(false);
    waitingActivitys.erase(next);
}

void ActivityMan::onEnterIsland() {
    // Comes first because it may bring stashed activities back; those that ended meanwhile are
    // then caught by the check below, before anyone is told of the arrival.
    checkFinishBeginnerActivities();
    checkActivityDone();
    for (const Activity& activity : std::vector(allActivities)) activity->onEnterIsland();
}

// Finding one

ActivityMan::Activity ActivityMan::getActivity(int activityId) const {
    const Activity* activity = activitiesMap.find(activityId);
    return activity ? *activity : nullptr;
}

ActivityMan::Activity ActivityMan::getActivityByIsland(const std::string& islandId) const {
    for (const Activity& activity : allActivities)
        if (activity->isActivityIsland(islandId)) return activity;
    return nullptr;
}

ActivityMan::Activity ActivityMan::getActivityByMapId(const std::string& mapId) const {
    return _selectIslandActivity([&](const IActivity& activity) { return activity.isActivityMap(mapId); });
}

ActivityMan::Activity ActivityMan::getActivityByLevelId(const std::string& levelId) const {
    return _selectIslandActivity([&](const IActivity& activity) { return activity.isActivityLevelEx(levelId); });
}

/// Of several that fit: the one of the current island, else the last open one, else the first.
ActivityMan::Activity ActivityMan::_selectIslandActivity(const std::function<bool(const IActivity&)>& fits) const {
    // Example: away from both islands, with the first match closed and the second open, the second
    // wins. With both open the later one in the list wins, and with both closed the first.
    std::vector<Activity> found;
    for (const Activity& activity : allActivities)
        if (fits(*activity)) found.push_back(activity);
    if (found.size() < 2) return found.empty() ? nullptr : found.front();
    const std::string island = engine::toText(IslandMan::getInstance()->getCurrentIslandID());
    for (const Activity& activity : found)
        if (activity->isActivityIsland(island)) return activity;
    for (const Activity& activity : std::views::reverse(found))
        if (activity->isOpen()) return activity;
    return found.front();
}

std::shared_ptr<Collection2Activity> ActivityMan::getOpenCollection2Activity() const {
    // Also null when the object registered under that kind is of another class, because the typed
    // getter casts dynamically.
    const auto collection = getActivity<Collection2Activity>(ActivityId::COMMON_COLLECTION);
    return collection && collection->isOpen() ? collection : nullptr;
}

std::vector<ActivityMan::Activity> ActivityMan::getOpenActivitys() const {
    std::vector<Activity> open;
    // Openness is asked afresh at each call. The result shares ownership, so callers can loop over
    // it while activities are being removed.
    std::ranges::copy_if(allActivities, std::back_inserter(open), &IActivity::isOpen);
    return open;
}

ActivityMan::Activity ActivityMan::getOpenCollectionActivity() const {
    for (const Activity& activity : allActivities)
        if (activity->isCollectionActivity() && activity->isOpen()) return activity;
    return nullptr;
}

ActivityMan::Activity ActivityMan::getAnyChefChallenge() const {
    const Activity newer = getActivity(ActivityId::CHEF_CHALLENGE_2);
    return newer ? newer : getActivity(ActivityId::CHEF_CHALLENGE);
}

/// Wherever it is: registered, waiting or put aside.
ActivityMan::Activity ActivityMan::findInstance(const std::string& instanceId) const {
    // Goes through pointers to the lists, so nothing is copied and the iterator is compared with
    // the end of the same list.
    for (const auto* list : {&allActivities, &waitingActivitys})
        if (const auto found = std::ranges::find(*list, instanceId, &IActivity::getStorageKey); found != list->end())
            return *found;
    for (const auto& [id, activity] : stash)
        if (activity->getStorageKey() == instanceId) return activity;
    return nullptr;
}

void ActivityMan::forEachActivity(const Visitor& visit) const {
    if (!visit) return;
    for (int index = 0; const Activity& activity : std::vector(allActivities)) visit(activity, index++);
}

void ActivityMan::forEachOpenActivity(const Visitor& visit) const {
    if (!visit) return;
    // The index counts open activities only: with a closed one ahead of it, an activity gets 0
    // here but 1 in forEachActivity.
    for (int index = 0; const Activity& activity : getOpenActivitys()) visit(activity, index++);
}

bool ActivityMan::isActivityOpen(int activityId) const {
    // Searches the list and not the map, because a stashed activity leaves the list but keeps its
    // slot in the map.
    return std::ranges::count(getOpenActivitys(), activityId, &IActivity::getActivityId) > 0;
}

bool ActivityMan::isActivityProgressing(int activityId) const {
    const Activity activity = getActivity(activityId);
    return activity && activity->isOpen() && !activity->isDisplay();
}

bool ActivityMan::isActivityDisplay(int activityId) const {
    const auto first = std::ranges::find(allActivities, activityId, &IActivity::getActivityId);
    return first != allActivities.end() && (*first)->isDisplay();
}

// A level

void ActivityMan::onLevelStart(const std::shared_ptr<GameFSM>& fsm) {
    for (const Activity& activity : getOpenActivitys()) activity->onLevelStart(fsm);
}

void ActivityMan::onAbortGame(int levelId) {
    for (const Activity& activity : getOpenActivitys()) activity->onAbortGame(levelId);
}

void ActivityMan::onJudgePink(const LevelConfig& level, const LevelResult& result) {
    for (const Activity& activity : getOpenActivitys()) activity->onJudgePink(level, result);
}

void ActivityMan::onLevelPassed(const LevelConfig& level, const LevelResult& result) {
    // The open ones hear of the win before the unlock pass, so an activity that this level unlocks
    // is not sent the same win.
    for (const Activity& activity : getOpenActivitys()) activity->onLevelPassed(level, result);
    tryToUnlockActivities(level.levelId);
}

void ActivityMan::onLevelFailed(const LevelConfig& level, const LevelResult& result) {
    for (const Activity& activity : getOpenActivitys()) activity->onLevelFailed(level, false, result);
}

std::vector<activityTagInfo> ActivityMan::IsActivityLevel(const std::string& level, bool success) const {
    std::vector<activityTagInfo> tags;
    // The collection's tag comes first and depends on its own progress, not on the level id. Its
    // des is the number of items after a win and 0 otherwise.
    if (const auto collection = getOpenCollection2Activity(); collection && collection->isProgressingInLevel())
        tags.push_back({.act = collection,
                        .icon = collection->getIslandShowAnimIconName(),
                        .path = collection->getIconPath(),
                        .des = success ? collection->getLastLevelCollectedItems() : 0});
    for (const Activity& activity : getOpenActivitys()) {
        // Collections were dealt with above, and an activity without an icon has nothing to show.
        if (activity->isCollectionActivity() || activity->getIconPic().empty()) continue;
        // A won level is matched by isPassedActivityLevel, one still to be played by
        // isActivityLevelEx. Activities in their display phase get no tag in either case.
        const bool counts = success ? activity->isPassedActivityLevel(level) : activity->isActivityLevelEx(level);
        if (counts && activity->isProgressing())
            tags.push_back(
                {.act = activity, .icon = activity->getIconPic(), .path = activity->getIconPath(), .des = success});
    }
    return tags;
}

ActivityMan::Activity ActivityMan::getMaxPriorityExitConfirm(const std::string& levelId, bool isAbortGame) const {
    std::vector<Activity> asking = getOpenActivitys();
    // Without a controller name there is no popup to open, so needExitConfirm is not even asked.
    std::erase_if(asking, [&](const Activity& activity) {
        return activity->getExitConfirmController(isAbortGame).empty() ||
               !activity->needExitConfirm(levelId, isAbortGame);
    });
    // The one that ends soonest asks: with 300 and 7200 seconds left, it is the one with 300. On a
    // tie the earlier in the list wins.
    if (!asking.empty()) return std::ranges::min(asking, {}, &IActivity::getLeftTime);
    const Activity owner = getActivityByLevelId(levelId);  // even a closed one
    return owner && owner->needExitConfirm(levelId, isAbortGame) ? owner : nullptr;
}

}
