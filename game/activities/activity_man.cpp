#include "game/activities/activity_man.h"

#include "game/activities/collection/collection2_activity.h"
#include "game/config/auto_config_man.h"
#include "game/state/progress/island_man.h"
#include "game/state/save/storage_man.h"

namespace zr {

// TODO: make the activities of the calendar and those for beginners, restore them, and report the ones that end.
void ActivityMan::Initialize() {}
void ActivityMan::onEnterIsland() {}
void ActivityMan::CalculateActivities(bool) {}
void ActivityMan::onStorageDataReady(bool) {}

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
    const auto collection = getActivity<Collection2Activity>(ActivityId::COMMON_COLLECTION);
    return collection && collection->isOpen() ? collection : nullptr;
}

std::vector<ActivityMan::Activity> ActivityMan::getOpenActivitys() const {
    std::vector<Activity> open;
    std::ranges::copy_if(allActivities, std::back_inserter(open), &IActivity::isOpen);
    return open;
}

const EventConfigTemlate* ActivityMan::findCommonConfig(const std::string& eId, int activityId, int localId) const {
    const auto& rows = AutoConfigMan::getInstance()->getEventConfig();
    if (const auto named = std::ranges::find(rows, eId, &EventConfigTemlate::key); !eId.empty() && named != rows.end())
        return *named;
    for (const EventConfigTemlate* row : rows)
        if (row->activityId == activityId && row->localId == localId) return row;
    return nullptr;
}

// New players

bool ActivityMan::hasFinishBeginnerActivities() const { return storage().beginnerActivitiesAll; }

// TODO: the beginner activity whose level is near.
int ActivityMan::getInNoticeNewBeginnerActivity() const { return 0; }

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
    for (const Activity& activity : getOpenActivitys()) activity->onLevelPassed(level, result);
    // TODO: unlock the activities that this level opens.
}

void ActivityMan::onLevelFailed(const LevelConfig& level, const LevelResult& result) {
    for (const Activity& activity : getOpenActivitys()) activity->onLevelFailed(level, false, result);
}

// TODO: a tag for each activity that counts the level.
std::vector<activityTagInfo> ActivityMan::IsActivityLevel(const std::string&, bool) const { return {}; }

// TODO: of the activities that would lose something, the one that ends first.
ActivityMan::Activity ActivityMan::getMaxPriorityExitConfirm(const std::string&, bool) const { return nullptr; }

}
