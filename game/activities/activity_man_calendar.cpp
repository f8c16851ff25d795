/*
 * Turns the server's calendar into live activities. Each pass of CalculateActivities first reports
 * the runs that have ended, then starts those that are due. `severConfig` holds runs that have not
 * been started yet, `nowSeverConfig` those whose end is still to be reported. A started run
 * becomes a record in `serverConfigDatas`, which is saved, and the live objects are built from
 * these records, either enlisted or stashed to wait.
 */
#include "game/activities/activity_man.h"
#include "game/activities/boostswin/boosts_win_activity.h"
#include "game/activities/collection/common_collection_activity.h"
#include "game/activities/marathon/marathon_activity.h"
#include "game/activities/played_run.h"
#include "game/foundation/util/game_util.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/services/server_config_manager.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/state/save/storage_man.h"

namespace zr {

namespace {

constexpr const char* kServerRecordsKey = "server_activity_config";

int64_t now() { return GameUtil::GetTimeStampL(); }

std::shared_ptr<IActivity> makeActivity(int activityId) {
    switch (activityId) {
        case ActivityId::COMMON_COLLECTION: return std::make_shared<CommonCollectionActivity>();
        case ActivityId::MARATHON: return std::make_shared<MarathonActivity>();
        case ActivityId::BOOSTS_WIN: return std::make_shared<BoostsWinActivity>();
        default: return nullptr;
    }
}

}

void ActivityMan::CalculateActivities(bool isFirst) {
    if (!BrightmoorHelper::Instance()->IsInitialized()) return;
    // The first pass fills `beginnerBMConfig` with the ends that still lie ahead. Later passes
    // only try those entries again, and SendBeginnerEndBm ignores one that is not due.
    if (isFirst)
        CheckSendBeginnerEndBm();
    else
        for (const auto& [end, row] : beginnerBMConfig) SendBeginnerEndBm(end, row->activityId, row->localId);

    // An end is looked up once more, as it may have been put off since the page was built.
    if (isFirst || std::ranges::any_of(nowSeverConfig, [](const Run& run) { return run.endTime <= now(); }))
        readCalendar();
    reportEndedRuns();  // first: the next run may use the same saved record
    startDueRuns();
}

// A hidden row is delayed, not dropped: startDueRuns leaves its run in `severConfig` and asks
// again on the next pass.
bool ActivityMan::isHeldBack(const EventConfigTemlate& row) {
    return row.hide == 1 && !ServerConfigManager::getInstance()->IsOpenActivity();
}

std::vector<ActivityMan::Run> ActivityMan::runsOf(const EventConfigTemlate& row) const {
    std::vector<Run> runs;
    if (const auto entries = ServerConfigManager::getInstance()->GetServerActivityConfig(row.activityId, row.localId))
        for (const ServerCalendarConfig& entry : *entries)
            if (entry.startTime < entry.endTime && entry.endTime <= INT_MAX)  // times are saved in 32 bits
                runs.push_back({&row, entry.startTime, entry.endTime});
    return runs;
}

// Rebuilds both lists from nothing. A run that is under way lands in `severConfig` again, and
// startDueRuns is what moves it back.
void ActivityMan::readCalendar() {
    severConfig.clear();
    nowSeverConfig.clear();
    for (const EventConfigTemlate* row : _commonActivityConfigs) {
        const std::vector<Run> runs = runsOf(*row);
        const PlayedRun saved{row->activityName};
        const Run played{row, saved.start(), saved.end()};
        // An ended window goes on if an overlapping one has not ended. With now at 250, a window
        // from 100 to 200 goes on in one from 150 to 300, so its end is not reported yet.
        const auto goesOn = [&](const Run& ended) {
            return std::ranges::any_of(runs,
                                       [&](const Run& run) { return now() < run.endTime && run.overlaps(ended); });
        };
        for (const Run& run : runs) {
            // An ended window counts only if it ended after the saved run began: with a saved
            // start of 300, one that ended at 200 is left out.
            if (now() < run.endTime)
                severConfig.push_back(run);
            else if (run.endTime > played.startTime && !goesOn(run))
                nowSeverConfig.push_back(run);
        }
        // The saved run may have vanished from the calendar. Unless it is settled, it is queued
        // with its saved end, so that it is still reported once that time has passed.
        const bool isListed = std::ranges::any_of(runs, [&](const Run& run) { return run.overlaps(played); });
        if (!isListed && !saved.isSettled()) nowSeverConfig.push_back(played);
    }
}

void ActivityMan::reportEndedRuns() {
    // The earliest end comes first, so the loop can stop at the first run that is still going.
    std::ranges::stable_sort(nowSeverConfig, {}, &Run::endTime);
    while (!nowSeverConfig.empty() && nowSeverConfig.front().endTime <= now()) {
        const Run run = nowSeverConfig.front();
        nowSeverConfig.erase(nowSeverConfig.begin());
        SendEndBM(run.endTime, run.row->activityId, run.row->localId, run.row->activityName, run.row->openLevel);
    }
}

void ActivityMan::startDueRuns() {
    // Walks a copy, because started runs are erased from the real list inside the loop.
    for (const Run& run : std::vector(severConfig)) {
        if (now() < run.startTime || now() >= run.endTime || isHeldBack(*run.row)) continue;
        engine::logInfo("______CalculateActivities1", run.row->activityId);
        std::erase(severConfig, run);
        if (std::ranges::count(nowSeverConfig, run) == 0) nowSeverConfig.push_back(run);
        // Both values fit an int: runsOf lets no end above INT_MAX through, the start lies before
        // the end, and a negative start is raised to 0.
        PlayedRun{run.row->activityName}.begin(int(std::max<int64_t>(run.startTime, 0)), int(run.endTime));
        CreateActivity(*run.row, run.endTime, run.row->activityId, run.row->localId);
    }
}

void ActivityMan::CreateActivity(const EventConfigTemlate& row, int64_t end, int activityId, int localId) {
    engine::logInfo("______CalculateActivities2", row.activityId);
    checkFinishBeginnerActivities();
    if (localId == 0) return;
    const Activity before = findInstance(row.activityName);
    addActivityConfigFromServer({.activityId = activityId,
                                 .localId = localId,
                                 .instanceId = row.activityName,
                                 .displayEnd = end,
                                 .end = end,
                                 .duration = int(end)});
    addServerActivities();
    if (!storage().getActivityData(row.activityName)) storage().setActivityData(row.activityName, ActivityDataJson());
    if (isFirstInit) return;  // the restore follows
    if (const Activity made = findInstance(row.activityName); made && made != before) restore(*made);
    checkActivityDone();
    tryToUnlockActivities("");
}

// The later end wins. With a stored end of 1000, a record ending at 1000 is ignored, while one
// ending at 1500 removes the live instance, so that addServerActivities can build it anew with the
// new end.
void ActivityMan::addActivityConfigFromServer(const ActivitySeverDataJson& record) {
    if (const ActivitySeverDataJson* stored = serverConfigDatas.find(record.instanceId)) {
        if (record.end <= stored->end) return;
        if (const Activity earlier = findInstance(record.instanceId)) _removeActivity(earlier);
    }
    serverConfigDatas.set(record.instanceId, record);
    PlayerPrefsEx::SetJson(kServerRecordsKey, serverConfigDatas);
}

void ActivityMan::addActivityConfigInOfflineMode() {
    serverConfigDatas = PlayerPrefsEx::GetJson<decltype(serverConfigDatas)>(kServerRecordsKey);
}

// The later of the two ends decides: with an end of 1000 and a display end of 1200, a missing
// activity is still created at 1100.
void ActivityMan::addServerActivities() {
    _serverActivities = serverConfigDatas.keys();
    for (const auto& [instanceId, record] : serverConfigDatas)
        if (now() < std::max(record.end, record.displayEnd) && !findInstance(instanceId))
            createActivityWithServerConfig(record);
}

void ActivityMan::createActivityWithServerConfig(const ActivitySeverDataJson& record) {
    const Activity activity = createActivityByServerJson(record);
    if (!activity) return;
    // If getActivity already finds one for this id, the new one waits as stashed instead of being
    // enlisted beside it. onInit runs after this choice, for stashed ones too.
    if (getActivity(activity->getActivityId())) {
        waitingActivitys.push_back(activity);
        activity->setStashed(true);
    } else {
        enlist(activity);
    }
    activity->onInit();
}

ActivityMan::Activity ActivityMan::createActivityByServerJson(const ActivitySeverDataJson& record) const {
    const EventConfigTemlate* row = findCommonConfig(record.eId, record.activityId, record.localId);
    const Activity activity = row ? makeActivity(row->activityId) : nullptr;
    if (!activity) return nullptr;
    activity->loadServerConfig(record);
    activity->loadLocalCommon(*row);
    if (activity->loadLocalConfig({})) return activity;
    engine::logError("activity ", row->activityId, "_", row->localId, " has no row in the table of its kind");
    return nullptr;
}

}
