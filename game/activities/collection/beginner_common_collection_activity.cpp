/*
 * Runs a collection event whose time window belongs to the player: it starts at the moment of
 * unlocking. loadLocalConfig2 turns a table row into the record that the base class loads,
 * onStorageDataReady rebuilds the window from saved times, and tryToUnlock opens it when canUnlock
 * agrees. ActivityMan keeps the record of unlocked and cooled down events, which lets one event
 * wait for another.
 */
#include "game/activities/collection/beginner_common_collection_activity.h"

#include "game/activities/activity_man.h"
#include "game/foundation/util/game_util.h"
#include "game/services/server_config_manager.h"
#include "game/state/progress/level_helper.h"
#include "game/state/save/believed_time.h"
#include "game/state/save/player_prefs_ex.h"

namespace zr {

BeginnerCommonCollectionActivity::BeginnerCommonCollectionActivity()
    : CommonCollectionActivity(std::make_unique<BeginnerCommonCollectionActivityData>()) {
    useClientTime = true;
}

BeginnerCommonCollectionActivityData& BeginnerCommonCollectionActivity::getData() const {
    // The cast holds because the constructor hands the base class an object of this very type.
    return static_cast<BeginnerCommonCollectionActivityData&>(CommonCollectionActivity::getData());
}

bool BeginnerCommonCollectionActivity::loadLocalConfig2(const BeginnerActivity2ConfigTemlate* row) {
    if (!row) return true;
    setCollectionTarget(row->collectionTarget);
    _instanceId = dataStorageName = ActivityMan::kBeginnerCollection;
    // Milestones are written only into data that has no instance id yet, so data with one keeps
    // what it holds.
    if (getData().instanceId.empty()) getData().initFromJsonObj(milestonesOf(*row), _instanceId);
    ActivityDataJson record;
    record.activityId = row->activityId;
    record.activityName = row->activityName;
    record.activityType = row->activityType;
    record.openLevel = row->openLevel;
    record.compatible = engine::split(row->compatible, ",");
    record.pinkLevelInvalid = row->pinkLevelInvalid;
    _localId = 0;
    ActivityBase::_activityConfig = row;
    preActivity = row->previous;
    return Collection2Activity::loadLocalConfig(record);
}

void BeginnerCommonCollectionActivity::onStorageDataReady() {
    CommonCollectionActivity::onStorageDataReady();
    const int64_t unlock = getData().unlock;
    const int64_t begin = believedTime(_instanceId, unlock, GameUtil::GetTimeStampL());
    const int64_t storedEnd = PlayerPrefsEx::GetInt(endKey());
    _beginTimeInUTCSeconds = begin;
    // The saved end restores the length the event had when it was unlocked. With unlock at 1000, a
    // saved end of 1600 and a begin of 900, the end is 900 + 600 = 1500. Without a saved end
    // _duration is used, and an event that has not begun gets 0.
    _endTimeInUTCSeconds = begin <= 0 ? 0 : begin + (storedEnd > 0 ? storedEnd - unlock : _duration);
}

bool BeginnerCommonCollectionActivity::isOpen() {
    if (!CommonCollectionActivity::isOpen()) return false;
    const auto* event = ActivityMan::getInstance()->findCommonConfig("", _activityId, 0);
    // An event whose hide is 1 opens only while IsOpenActivity agrees; one without a common entry
    // is not held back.
    return !event || event->hide != 1 || ServerConfigManager::getInstance()->IsOpenActivity();
}

// Unlocking

void BeginnerCommonCollectionActivity::tryToUnlock(const std::string&) {
    if (canUnlock()) unlock();
}

bool BeginnerCommonCollectionActivity::canUnlock() const {
    const auto activities = ActivityMan::getInstance();
    // An event starts once, so neither the shared record nor its own begin time may show an
    // earlier start. A preActivity of 0 or less means there is no event to wait for.
    return !activities->hasUnlockedBeginnerActivity(_activityId) &&
           (preActivity <= 0 || activities->hasBeginnerActivityCooledDown(preActivity)) &&
           _beginTimeInUTCSeconds <= 0 && hasReachedLevel();
}

void BeginnerCommonCollectionActivity::unlock() {
    const auto activities = ActivityMan::getInstance();
    const auto* event = activities->findCommonConfig("", _activityId, 0);
    _beginTimeInUTCSeconds = GameUtil::GetTimeStampL();
    _endTimeInUTCSeconds = _beginTimeInUTCSeconds + (event ? event->duration : _duration);
    if (event) {
        // Beginning at 1000 with a duration of 600 and a nextCdTime of 300, the event ends at 1600
        // and has cooled down at 1900.
        const int64_t cooledDown = _endTimeInUTCSeconds + event->nextCdTime;
        PlayerPrefsEx::SetInt(endKey(), int(_endTimeInUTCSeconds));
        PlayerPrefsEx::SetString("beginnerActFinishTime", engine::toText(cooledDown));
        engine::logInfo("BeginnerCommonCollectionActivity EndTime:", cooledDown);
    }
    // onStorageDataReady reads this time back as the start and subtracts it from the saved end.
    getData().setUnlockTime(_beginTimeInUTCSeconds);
    activities->unlockBeginnerActivity(_activityId);
}

bool BeginnerCommonCollectionActivity::isAboutToUnlock() const {
    const auto activities = ActivityMan::getInstance();
    if (activities->hasUnlockedBeginnerActivity(_activityId)) return false;
    // Without a previous event the teaser depends on noticeLevel alone, and 0 turns it off. With
    // one, it fills the gap between that event's finish and the end of its cooldown, provided this
    // event's level is reached.
    if (preActivity <= 0) {
        const auto* row = ActivityBase::_activityConfig;
        return row && row->noticeLevel > 0 && LevelHelper::isLevelPass(engine::toText(row->noticeLevel));
    }
    const auto previous = activities->getBeginnerActivity(preActivity);
    return hasReachedLevel() && activities->hasUnlockedBeginnerActivity(preActivity) &&
           !activities->hasBeginnerActivityCooledDown(preActivity) && previous &&
           previous->getFinishTime() < GameUtil::GetTimeStampL();
}

std::string BeginnerCommonCollectionActivity::getUnlockTipShort() const {
    return GameUtil::GetLocalText(preActivity > 0 ? "UI_acticityteaser_desc1" : "UI_rush_advance04");
}

}
