/*
 * Holds what an activity is and when it runs, and decides whether it is open and whether its popup
 * is due. The server data brings the instance and its times, the local data the identity and the
 * level needed; both must be loaded before the questions about time and popups make sense.
 * doNoticeOrMainPopup() joins the two halves: it asks isOpen(), then the record of earlier
 * showings, and writes a new record once the popup is up.
 */
#include "game/activities/activity_base.h"

#include "game/activities/activity_man.h"
#include "game/config/tables/activities.h"
#include "game/foundation/util/game_util.h"
#include "game/sound/sound_manager.h"
#include "game/state/progress/level_helper.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/state/save/storage_man.h"
#include "game/state/session_man.h"
#include "game/state/util.h"
#include "game/ui/popup/popup_window_factory.h"

namespace zr {

// Its life

void ActivityBase::loadServerConfig(const ActivitySeverDataJson& serverConfigData) {
    _instanceId = serverConfigData.instanceId;
    _beginTimeInUTCSeconds = serverConfigData.begin;
    _endTimeInUTCSeconds = serverConfigData.end;
    // Negative means no display time: isDisplay() is then false and the plain end counts.
    _displayEndTimeUTCSeconds = serverConfigData.displayEnd;
    _duration = serverConfigData.duration;
}

void ActivityBase::loadLocalCommon(const EventConfigTemlate& eventConfig) {
    // Only the address is kept, so the config must outlive its use here. Once set, it also makes
    // loadLocalConfig() refuse its data.
    _commonActivityConfig = &eventConfig;
    _activityId = eventConfig.activityId;
    _localId = eventConfig.localId;
    _activityName = eventConfig.activityName;
    _activityType = eventConfig.activityType;
    _isHoliday = eventConfig.isHoliday;
    openLevel = eventConfig.openLevel;
    const std::string& list = eventConfig.compatible;  // "[17,45]"
    // Cuts off the brackets. An empty text or "[]" is too short and leaves the list as it was.
    if (list.size() > 2) compatibleActivities = engine::split(list.substr(1, list.size() - 2), ",");
}

bool ActivityBase::loadLocalConfig(const ActivityDataJson& o) {
    if (_commonActivityConfig) return false;
    _activityId = o.activityId;
    _activityName = o.activityName;
    _activityType = o.activityType;
    _isHoliday = o.isHoliday;
    openLevel = o.openLevel;
    compatibleActivities = o.compatible;
    return true;
}

void ActivityBase::subscribe(const Subscriptions& all) {
    for (const auto& [event, listener] : all) {
        // The owned listener is stored and that same entry subscribed, so that onDestroy() can
        // hand back exactly what was registered.
        subscriptions_.emplace_back(event, listener.ownedBy(this));
        zr::subscribe({subscriptions_.back()});
    }
}

void ActivityBase::onDestroy() { unsubscribe(std::exchange(subscriptions_, {})); }

const ActivityDataJson* ActivityBase::findSavedRecord() const { return storage().findActivityRecord(getStorageKey()); }

std::string ActivityBase::idText() const { return engine::concat(_activityId, "_", _localId); }

bool ActivityBase::isActivityLevel(const std::string& levelId) const {
    // The last three digits are the level within its map: 17005 belongs to map 17.
    return mapId() == engine::toText(Util::toId(levelId) / 1000);
}

// Its time

bool ActivityBase::isOpen() {
    // Until the beginner activities are finished, only those and the ones visible to beginners can
    // be open.
    if (!ActivityMan::getInstance()->hasFinishBeginnerActivities() && !isBeginnerActivity() && !isBeginnerVisible())
        return false;
    const int64_t now = GameUtil::GetTimeStampL();
    // The end is that of the display time if there is one. With end 1000 and display end 1600 an
    // activity can still be open at 1200, while isDisplay() is true too.
    return hasReachedLevel() && !isAllLevelPassed() && _beginTimeInUTCSeconds <= now && now <= JudgeGetEndUTCSeconds();
}

bool ActivityBase::isDisplay() const {
    const int64_t now = GameUtil::GetTimeStampL();
    return _displayEndTimeUTCSeconds >= 0 && _endTimeInUTCSeconds <= now && now <= _displayEndTimeUTCSeconds;
}

bool ActivityBase::hasReachedLevel() const {
    // The level must be passed, not just reached; a negative one asks for nothing.
    return openLevel < 0 || LevelHelper::isLevelPass(engine::toText(openLevel));
}

int64_t ActivityBase::JudgeGetEndUTCSeconds() const {
    return _displayEndTimeUTCSeconds >= 0 ? _displayEndTimeUTCSeconds : _endTimeInUTCSeconds;
}

int64_t ActivityBase::getLeftTime() const {
    return std::max<int64_t>(0, JudgeGetEndUTCSeconds() - GameUtil::GetTimeStampL());
}

std::string ActivityBase::getLeftTimeInStr() const {
    // In the very last second this is already 0 and gives the closing text, though isOpen() may
    // still be true.
    const int64_t left = getLeftTime();
    return left > 0 ? Util::getLetterTime(left) : GameUtil::GetLocalText("UI_marathon_winnotice02");
}

// Its popup

bool ActivityBase::doNoticeOrMainPopup(const std::string& interval, const std::string& Controller, bool,
                                       const std::string& key, const std::string& path) {
    if (!isOpen() || !needShowNotice()) return false;
    // A notice that is due skips the interval check, but its showing is recorded below all the
    // same.
    if (!checkPopupNotice() && !checkPopupInterval(key, interval)) return false;
    const auto* known = engine::registry().find(Controller);
    const auto popup = engine::as<PopupWindow::PopupWindowBase>(
        known ? PopupWindow::PopupWindowFactory::Create(*known->info, path) : nullptr);
    if (!popup) return false;
    const auto onClosed = [](bool swallowNext) {
        if (!swallowNext) dispatch<ISLAND_CHECK_NEXT>();
    };
    popup->createAndPopup(/*activity=*/nullptr, /*levelConfig=*/nullptr, /*fsm=*/nullptr, /*abort=*/false, onClosed,
                          /*Goon=*/{});
    popup->Show();
    SoundManager::ExecuteEvent("Common_PopupNormal");
    // Recorded only after showing: a controller missing from the registry returns earlier and does
    // not use up the interval.
    recordPopup(key, interval);
    return true;
}

std::string ActivityBase::recordKey(const std::string& key, const std::string& interval) const {
    // "life" goes by the activity and so holds across its instances; the other intervals start
    // afresh with each new instance.
    return key + (interval == "life" ? engine::toText(_activityId) : _instanceId);
}

bool ActivityBase::checkPopupInterval(const std::string& key, const std::string& interval) const {
    const std::string name = recordKey(key, interval);
    if (interval == "login") return !SessionMan::getInstance()->hasMark(name);
    if (interval == "life") return _getRecord(name).empty();
    if (interval != "activity" && interval != "day") return false;
    // "activity" and "day" share this path: the popup is due again when the stored time and now
    // have different next-day timestamps. An unknown interval was turned down above.
    const std::string shown = _getRecord(name);
    return shown.empty() ||
           Util::getTomorrowTimestamp(Util::toId(shown)) != Util::getTomorrowTimestamp(GameUtil::GetTimeStampL());
}

void ActivityBase::recordPopup(const std::string& key, const std::string& interval) {
    // Must match checkPopupInterval(): "login" is marked in the session, the others are stored as
    // a time. Any other interval leaves no record.
    if (interval == "login")
        SessionMan::getInstance()->mark(recordKey(key, interval));
    else if (interval == "life" || interval == "activity" || interval == "day")
        PlayerPrefsEx::SetString(recordKey(key, interval), GameUtil::GetTimeStamp());
}

std::string ActivityBase::_getRecord(const std::string& key) { return PlayerPrefsEx::GetString(key, ""); }

}
