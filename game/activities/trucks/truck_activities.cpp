/*
 * Fills the food trucks from one table and decides when they may run. The shared base class picks
 * the row for its local id and cuts the level list into milestones that follow on from one
 * another. An open combo truck closes the plain truck, and outside the new beginner scheme an
 * unfinished one also holds the beginner truck back. The beginner truck has its own clock:
 * tryToUnlock tests the conditions, then unlock writes begin and end times counted from that
 * moment.
 */
#include "game/activities/trucks/truck_activities.h"

#include "game/activities/activity_man.h"
#include "game/config/level_config.h"
#include "game/config/tables/activities.h"
#include "game/foundation/util/game_util.h"
#include "game/state/progress/level_helper.h"
#include "game/state/util.h"

namespace zr {

namespace {

using Row = TruckGeneralConfigTemplate;

// Row order decides when several rows fit, since the search stops at the first. The result points
// at the table's own row and is null when nothing fits, so callers test it.
const Row* findRow(const std::function<bool(const Row&)>& fits) {
    for (const Row* row : TruckGeneralConfigTemplateByte::Lis())
        if (fits(*row)) return row;
    return nullptr;
}

}

// The food truck

bool TruckActivity::loadLocalConfig(const ActivityDataJson&) {
    // _localId has to be set before this call. The derived trucks inherit this method, so their
    // rows must carry the TRUCK activity id as well.
    const Row* row =
        findRow([this](const Row& one) { return one.activityId == ActivityId::TRUCK && one.id == _localId; });
    // A list text of one character or less counts as missing. The test stands before the first
    // assignment, so a refused row leaves the activity as it was.
    if (!row || row->levels.size() <= 1 || row->boxAvatars.size() <= 1) return false;
    _mapId = engine::toText(row->mapId);
    _islandId = engine::toText(row->islandId);
    alterMapId = row->alterMapId;
    readMilestones(*row);
    if (!row->title.empty()) titleText = row->title;
    if (row->alterMapId != -1) readAlternativeTitle(*row);
    _infoCCB = row->helpccb;
    return true;
}

/// A milestone ends with its level and starts after the one before.
void TruckActivity::readMilestones(const Row& row) {
    // Boxes and rewards are matched to levels by position. With five levels and three boxes,
    // milestones 4 and 5 get avatar 0, and milestone 5 unmarshals an empty reward text because a
    // row has four rewards.
    const auto boxes = bracketList(row.boxAvatars);
    const std::array rewards{row.reward1, row.reward2, row.reward3, row.reward4};
    std::vector<Milestone> branch;
    for (const std::string& level : bracketList(row.levels)) {
        const size_t i = branch.size();
        Milestone milestone;
        milestone.id = int(i) + 1;
        milestone.levelId = milestone.endLevel = intOf(level);
        // For end levels A and B, milestone 1 runs from toLevelId(1) to A and milestone 2 from
        // getNext(A) to B, so the list must be in playing order.
        milestone.startLevel = branch.empty() ? toLevelId(1) : getNext(branch.back().endLevel);
        milestone.boxAvatar = i < boxes.size() ? intOf(boxes[i]) : 0;
        milestone.reward.emplace().unmarshal(i < rewards.size() ? rewards[i] : "");
        branch.push_back(std::move(milestone));
    }
    branches = {std::move(branch)};
}

void TruckActivity::readAlternativeTitle(const Row& row) {
    const Row* other =
        findRow([&](const Row& one) { return one.islandId == row.islandId && one.mapId == row.alterMapId; });
    // A failed lookup is only logged: titleText1 keeps its value and the activity still loads.
    if (other)
        titleText1 = other->title;
    else
        engine::logError("cant find config in food truck config, islandId:", row.islandId, " alterMapId",
                         row.alterMapId);
}

void TruckActivity::onInit() {
    MilestoneActivity::onInit();
    _activityIslandName = "truck";
    itemChangeReason = ItemChangeReason::FOOD_TRUCK_REWARD;
}

bool TruckActivity::isOpen() {
    // The combo truck overrides isOpen to ask MilestoneActivity directly. If it inherited this
    // version, it would look itself up here and call itself without end.
    const auto combo = ActivityMan::getInstance()->getActivity(ActivityId::COMBO_TRUCK);
    return MilestoneActivity::isOpen() && !(combo && combo->isOpen());
}

// The combo truck

void ComboTruckActivity::onInit() {
    TruckActivity::onInit();
    unlockTimestamp = levelCount = 0;
    _needUnlock = _unlockAfterLevel = true;
    // Has to follow the base call, which sets the plain truck's reason.
    itemChangeReason = ItemChangeReason::COMBO_TRUCK_REWARD;
    _instanceId = "combo_truck";
}

bool ComboTruckActivity::hasFinished() {
    // Being closed is not enough, as a combo truck that has yet to start is closed too. Either its
    // open level is passed or it was unlocked once.
    return (LevelHelper::isLevelPass(engine::toText(openLevel)) || hasUnlocked()) && !isOpen();
}

// The beginner truck

void BeginnerTruckActivity::onInit() {
    TruckActivity::onInit();
    itemChangeReason = ItemChangeReason::BEGINNER_FOOD_TRUCK_REWARD;
    _needUnlock = useClientTime = true;
    _instanceId = "beginner_truck";
}

/// Not unlocked yet, and not held back by a combo truck.
bool BeginnerTruckActivity::isStillToCome() const {
    // The combo truck matters only outside the new beginner scheme; there a missing one holds
    // nothing back.
    const auto activities = ActivityMan::getInstance();
    if (activities->hasUnlockedBeginnerActivity(_activityId)) return false;
    const auto combo = activities->getActivity<ComboTruckActivity>(ActivityId::COMBO_TRUCK);
    return activities->isNewBeginnerActivities() || !combo || combo->hasFinished();
}

void BeginnerTruckActivity::tryToUnlock(const std::string&) {
    if (canUnlock()) unlock();
}

bool BeginnerTruckActivity::canUnlock() const {
    // A begin time above 0 means the clock already runs, so a second pass through tryToUnlock
    // cannot restart it. unlock itself makes no such test.
    if (!isStillToCome()) return false;
    if (preActivity > 0 && !ActivityMan::getInstance()->hasBeginnerActivityCooledDown(preActivity)) return false;
    return _beginTimeInUTCSeconds <= 0 && hasReachedLevel();
}

void BeginnerTruckActivity::unlock() {
    _beginTimeInUTCSeconds = GameUtil::GetTimeStampL();
    _endTimeInUTCSeconds = _beginTimeInUTCSeconds + _duration;
    flushStorage();
    ActivityMan::getInstance()->unlockBeginnerActivity(_activityId);
}

bool BeginnerTruckActivity::isAboutToUnlock() const {
    if (!isStillToCome()) return false;
    // Without a predecessor the notice depends on a passed notice level; a missing configuration
    // or a level of 0 gives no notice. With one, it covers the gap between the predecessor's
    // finish and the end of its cooldown, after which canUnlock can succeed.
    if (preActivity <= 0) {
        const int noticeLevel = _activityConfig ? _activityConfig->noticeLevel : 0;
        return noticeLevel > 0 && LevelHelper::isLevelPass(engine::toText(noticeLevel));
    }
    const auto activities = ActivityMan::getInstance();
    const auto previous = activities->getActivity(preActivity);
    return previous && hasReachedLevel() && activities->hasUnlockedBeginnerActivity(preActivity) &&
           !activities->hasBeginnerActivityCooledDown(preActivity) &&
           previous->getFinishTime() < GameUtil::GetTimeStampL();
}

std::string BeginnerTruckActivity::getUnlockTipShort() const {
    return preActivity > 0 ? "UI_acticityteaser_desc1" : "UI_beginner_activity_notice_text";
}

bool hasComboVideo(const LevelConfig& level) {
    const auto activities = ActivityMan::getInstance();
    const auto activity = activities->getActivityByLevelId(level.levelId);
    return activity && activity->getActivityId() == ActivityId::TRUCK && activity->isBeginnerActivity() &&
           activities->isNewBeginnerActivities() && Util::isFileExist(Util::ComboVideoPath);
}

}
