/*
 * Settles activities whose time is over: marks the end as reported, stores the rewards that were
 * reached but not claimed, and drops or updates the saved record. Calendar runs come through
 * SendEndBM, beginner activities through SendBeginnerEndBm, and both share `activityEndTimes`, the
 * last reported end by activity id. Rewards are not granted here but collected in the preferences
 * for a later handout. The save must be settled before a live activity reads it again.
 */
#include "game/activities/activity_man.h"
#include "game/activities/collection/collection_activity_data.h"
#include "game/activities/marathon/marathon_activity.h"
#include "game/activities/played_run.h"
#include "game/config/tables/activities.h"
#include "game/foundation/util/game_util.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/state/progress/level_helper.h"
#include "game/state/save/believed_time.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/state/save/storage_man.h"
#include "game/state/util.h"

namespace zr {

namespace {

// Gives a copy, so settling it does not touch the save; SendBeginnerEndBm has to store it back.
std::optional<ActivityDataJson> savedRecord(const std::string& instanceId) {
    const ActivityData* saved = storage().getActivityData(instanceId);
    return saved ? saved->data : std::nullopt;
}

int64_t storedEnd(int beginnerActivity) {
    return PlayerPrefsEx::GetInt(engine::concat("beginnerActEnd", beginnerActivity));
}

/// Adds to what the arrival chain hands out next: "[101,50#302,1]".
void storeEndReward(const std::string& title, const std::string& description, const ActivityReward& goods,
                    const std::string& id) {
    if (goods.rewards.empty()) return;
    std::string pairs = GameUtil::MidStrEx(PlayerPrefsEx::GetString("activityEndReward"), "[", "]");
    for (const Reward& good : goods.rewards)
        pairs += engine::concat(pairs.empty() ? "" : "#", good.id, ",", good.count);
    // Goods from several calls add up, but title, description and id are overwritten, so those of
    // the last call stand for all.
    PlayerPrefsEx::SetString("activityEndRewardTitle", title);
    PlayerPrefsEx::SetString("activityEndRewardDesc", description);
    PlayerPrefsEx::SetString("activityEndReward", "[" + pairs + "]");
    PlayerPrefsEx::SetString("activityEndId", id);
}

void settleMarathon(const ActivityDataJson& record, int localId, int openLevel) {
    PlayerPrefsEx::SetInt(MarathonActivity::kForceQuitKey, int(MarathonForceQuitEnum::NormalQuit));
    if (record.claimed == 1) return;
    const std::string id = engine::concat(int(ActivityId::MARATHON), "_", localId);
    const auto* row = MarathonConfigTemplateByte::Tem({engine::toText(localId)});
    const auto steps = engine::split(row ? GameUtil::MidStrEx(row->steps, "[", "]") : "", ",");
    // Counts the steps up to `passed`. With steps [5,10,15] and 12 passed, two are reached, so
    // reward2 is stored and the text names steps[1], which is 10.
    const auto reached = std::ranges::count_if(steps, [&](auto& step) { return Util::toId(step) <= record.passed; });
    const bool waitsAtBox = record.choice != 0 && record.claimed == 0;  // it was neither opened nor passed by
    if (row && waitsAtBox && reached > 0) {
        BrightmoorHelper::Track("continuity", {1, id, int(reached), record.passed, record.PinkNum});
        ActivityReward goods;
        goods.unmarshal(reached == 1 ? row->reward1 : reached == 2 ? row->reward2 : row->reward3);
        storeEndReward("UI_marathon_main01",
                       engine::format(GameUtil::GetLocalText("UI_marathon_reward01"), steps[reached - 1]), goods, id);
    } else if (LevelHelper::isLevelPass(engine::toText(openLevel))) {
        BrightmoorHelper::Track("continuity", {2, id, "", record.passed, record.PinkNum});
    }
}

/// Pays every milestone that was reached and not claimed, and marks it in the record.
void settleCollection(ActivityDataJson& record, const std::vector<MilestoneCfg>& milestones, int localId) {
    auto& claimed = record.claimedRewards;
    if (!claimed.empty() && std::ranges::all_of(claimed, [](bool is) { return is; })) return;
    const std::string id = engine::concat(int(ActivityId::COMMON_COLLECTION), "_", localId);
    bool isLastPaid = false;
    for (size_t i = 0; i < std::min(claimed.size(), milestones.size()); ++i) {
        // With goals of 10, 20 and 30, 25 items and only the first claimed, just the second is
        // paid. `isLastPaid` then stays false, so the event carries 3 instead of 1.
        if (claimed[i] || record.itemCount < milestones[i].goals) continue;
        claimed[i] = true;
        isLastPaid = i + 1 == claimed.size();
        storeEndReward(localId == 7 ? "UI_rush_title01" : "UI_rush_title02",
                       GameUtil::GetLocalText("UI_activity_end_text"), milestones[i].reward, id);
    }
    if (isLastPaid)
        BrightmoorHelper::Track("collection", {1, id, int(claimed.size()), record.itemCount});
    else
        BrightmoorHelper::Track("collection", {3, id, "", record.itemCount});
}

std::vector<MilestoneCfg> milestonesOfVariant(int localId) {
    for (const auto* row : CollectionactivityConfigTemlateByte::Lis())
        if (row->localId == localId) return milestonesOf(*row);
    return {};
}

}

// The saved value is read once for an id and the map answers after that, so both must be written
// together, as markEndReported does.
int64_t ActivityMan::lastReportedEnd(int activityId) {
    if (!activityEndTimes.contains(activityId))
        activityEndTimes.set(activityId, PlayerPrefsEx::GetInt(engine::concat("actEnd", activityId)));
    return activityEndTimes.get(activityId);
}

/// False when this end, or a later one, was reported before.
bool ActivityMan::markEndReported(int activityId, int64_t endTime) {
    if (lastReportedEnd(activityId) >= endTime) return false;
    activityEndTimes.set(activityId, endTime);
    PlayerPrefsEx::SetInt(engine::concat("actEnd", activityId), int(endTime));
    return true;
}

void ActivityMan::SendEndBM(int64_t endTime, int activityId, int localId, const std::string& instanceId,
                            int openLevel) {
    // The variants of a kind share the last reported end: another's end must not cost this one its rewards.
    const PlayedRun played{instanceId};
    const bool isOwed = !played.isSettled() && endTime > played.start();
    // Marking is tried first, so the shared end moves forward for an owed run too. Say one
    // variant's end at 500 was reported, and another ran from 300 to 400 unsettled: marking fails
    // for 400, yet that run is owed and goes on to its rewards.
    if (!markEndReported(activityId, endTime) && !isOwed) return;
    // Settled before anything is paid, so a second call for the same end stops at the check above.
    if (isOwed) played.settle();
    auto record = savedRecord(instanceId);
    const bool paysRewards = activityId == ActivityId::COMMON_COLLECTION || activityId == ActivityId::MARATHON;
    // A paying kind keeps its record if `isIconShow` is false and it has no items. Other kinds
    // lose theirs without a payout.
    if (record && (record->isIconShow || record->itemCount > 0 || !paysRewards)) {
        if (activityId == ActivityId::MARATHON) settleMarathon(*record, localId, openLevel);
        if (activityId == ActivityId::COMMON_COLLECTION)
            settleCollection(*record, milestonesOfVariant(localId), localId);
        storage().clearActivityDataByKey(instanceId);
    }

    const Activity activity = findInstance(instanceId);
    if (!activity) return;
    activity->onStorageDataReady();  // a popup that is still open must not pay the same reward again
    if (activity->getLeftTime() == 0) return;
    // The calendar has cut it short. Its open popups go by its own end.
    activity->loadServerConfig({.instanceId = instanceId, .displayEnd = endTime, .end = endTime});
    // If the record stayed, addServerActivities could create the activity again until the old end,
    // and a new run ending no later than that would be refused.
    serverConfigDatas.erase(instanceId);
    _removeActivity(activity);
}

void ActivityMan::CheckSendBeginnerEndBm() {
    if (beginnerConfig.empty()) return engine::logError("can't find beginnerConfig!");
    std::string instanceId;
    for (const BeginnerRow* row : beginnerConfig) {
        if (row->activityId == ActivityId::COMMON_COLLECTION) instanceId = kBeginnerCollection;
        const auto record = savedRecord(instanceId);
        if (!record) continue;
        const int64_t now = GameUtil::GetTimeStampL(), length = storedEnd(row->activityId) - record->unlock;
        // The length is kept and the start moves to the believed time: unlocked at 1000 with a
        // stored end of 1600 gives a length of 600, so a believed start of 1200 ends at 1800.
        const int end = int(believedTime(instanceId, record->unlock, now) + length);
        if (lastReportedEnd(row->activityId) >= end) continue;
        if (now >= end)
            SendBeginnerEndBm(end, row->activityId, row->localId);
        else
            beginnerBMConfig.set(end, row);
    }
}

void ActivityMan::SendBeginnerEndBm(int endTime, int activityId, int localId) {
    // The time is tested first, since marking an end that lies ahead would block its later report.
    // Repeated calls do no harm, as a marked end stops here.
    if (GameUtil::GetTimeStampL() < endTime || !markEndReported(activityId, endTime)) return;
    auto record = savedRecord(kBeginnerCollection);
    if (activityId != ActivityId::COMMON_COLLECTION || !record) return;
    beginnerUnlockTime = record->unlock;
    const auto* row = BeginnerActivity2ConfigTemlateByte::Tem({"1"});
    settleCollection(*record, row ? milestonesOf(*row) : std::vector<MilestoneCfg>(), localId);
    // Unlike after a calendar run, the record stays, now with its new claimed flags. It must be
    // stored before the live instance reads it again below.
    storage().setActivityData(kBeginnerCollection, record);
    if (const Activity activity = findInstance(kBeginnerCollection)) activity->onStorageDataReady();
}

}
