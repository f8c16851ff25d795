#include "game/activities/activity_man.h"
#include "game/activities/marathon/marathon_activity.h"
#include "game/activities/notices/beginner_activity_notice_controller.h"
#include "game/activities/notices/notification_control.h"
#include "game/config/tables/general.h"
#include "game/foundation/input/input_manager.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/services/native/ts_native.h"
#include "game/shell/p_base.h"
#include "game/state/game_world.h"
#include "game/state/global_config.h"
#include "game/state/progress/level_helper.h"
#include "game/state/save/believed_time.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/state/save/storage_man.h"
#include "game/ui/popup/popup_window_factory.h"
#include "game/worldmap/arrival/next_step.h"
#include "game/worldmap/island/island_item.h"

namespace zr {

namespace {

/// At most every ninth day.
void registerForNotifications() {
    constexpr const char* kKey = "IOSNotificationTime";
    constexpr int64_t kDay = 24 * 60 * 60, kDaysOfPeace = 8;
    const int64_t now = GameUtil::GetTimeStampL();
    if ((now - believedTime(kKey, PlayerPrefsEx::GetInt(kKey), now)) / kDay <= kDaysOfPeace) return;
    TSNative::Instance()->RegisterNotification();
    PlayerPrefsEx::SetInt(kKey, int(now));
}

}

// Activities

/// An activity's popup moves the chain on without an index, so the next of these steps asks the first activity again.
void IslandItem::CheckActivity(const engine::Any& args) {
    const NextStep next(this);
    InputManager::SetTouchEnable(false);
    const int index = args.isInteger() ? args.get<int>() : 0;
    const auto open = ActivityMan::getInstance()->getOpenActivitys();
    if (size_t(index) >= open.size() || !open[index]->autoPopup({}, "")) return next(index + 1);
    next.leaveToPopup();
}

void IslandItem::checkPopupBeginnerNotice() {
    const NextStep next(this);
    InputManager::SetTouchEnable(false);
    const int id = ActivityMan::getInstance()->getInNoticeNewBeginnerActivity();
    if (id <= 0 || !storage().canAutoPopBeginnerActivityNotice(id)) return next();
    storage().setBeginnerActivityNoticeAutoPop(id);
    const auto popup = PopupWindow::PopupWindowFactory::Create<BeginnerActivityNoticeController>();
    if (!popup) return;
    popup->init(ActivityId::COMMON_COLLECTION);
    popup->Show();
    next.leaveToPopup();
}

void IslandItem::CheckLevelActivity() { NextStep(this)(); }

void IslandItem::CheckMarathonQuitPop() {
    const NextStep next(this);
    InputManager::SetTouchEnable(false);
    const auto marathon = ActivityMan::getInstance()->getActivity<MarathonActivity>(ActivityId::MARATHON);
    if (!marathon || !marathon->doFailNoticePopup()) return next();
    next.leaveToPopup();
}

// Notices

void IslandItem::CheckBlockAccountPop() {
    const NextStep next(this);
    const auto page = GameWorld::getInstance()->currentScene;
    if (!page || !page->ShowBlockAccount()) return next();
    engine::logError("show blockAccount");
    next.drop();
}

void IslandItem::CheckNotifacationPop() {
    const NextStep next(this);
    InputManager::SetTouchEnable(false);
    const auto gate = engine::as<NotificationControl>(*GameWorld::notificationControl);
    if (!gate || !gate->TryPopNotification().first) return next();
    next.leaveToPopup();
    if (const auto* shown = gate->GetLastConfig())
        BrightmoorHelper::Track(GameWorld::BMAnnouncement, {1, shown->key, ""});
}

void IslandItem::CheckIOSNotification1() {
    const std::string asksAfter = engine::toText(GlobalConfig::notificationLevel);
    const NextStep next(this);
    const auto level = GameWorld::getInstance()->LastEnterLevel();
    if (level && level->levelId == asksAfter && LevelHelper::isLevelPass(asksAfter)) registerForNotifications();
    next();
}

void IslandItem::CheckIOSNotification2() {
    constexpr int kReturn = 3;  // of this session
    const NextStep next(this);
    if (GameWorld::getInstance()->back2MainsceneCount == kReturn) registerForNotifications();
    next();
}

}
