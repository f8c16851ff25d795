#include "game/activities/notices/beginner_activity_notice_controller.h"

#include "game/activities/activity_man.h"
#include "game/config/config_man.h"
#include "game/config/tables/activities.h"
#include "game/foundation/input/touch_binding.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/progress/island_man.h"
#include "game/state/progress/rounds_man.h"
#include "game/worldmap/page/main_scene.h"

namespace zr {

void BeginnerActivityNoticeController::onAwake() {
    CloseButton = BindButton("close", [this] { close(); });
}

void BeginnerActivityNoticeController::init(int activityId, Callback callback) {
    _activityId = activityId;
    _activity = ActivityMan::getInstance()->getBeginnerActivity(activityId);
    setActivityVisible();
    OnClose.add(std::move(callback));
}

void BeginnerActivityNoticeController::setActivityVisible() {
    for (const auto* row : ActivityMan::getInstance()->getBeginnerConfig()) {
        if (const ObjectRef node = object()->findDeep(engine::concat("nd", row->activityId)))
            node->setActive(row->activityId == _activityId);
        else
            _errorLogged = true;
    }
}

void BeginnerActivityNoticeController::OnBeginShow() {
    PopupWindowBase::OnBeginShow();
    repeat(
        "update_time", [this] { update_time(); }, 0, 1);
    GameUtil::AddClickButtonEvent(BtnOK, [this](auto&...) { play(); });
}

void BeginnerActivityNoticeController::update_time() {
    if (_activity && !_activity->isAboutToUnlock()) close();
}

void BeginnerActivityNoticeController::close() {
    if (_state != WindowState::ShowComplete) return;
    Hide();
    dispatch<ISLAND_CHECK_NEXT>();
}

void BeginnerActivityNoticeController::play() {
    if (_state != WindowState::ShowComplete) return;
    const auto map =
        ConfigMan::getInstance()->loadMapDataConfig(RoundsMan::getInstance()->getCurrentRoundConfig()->mapId);
    const auto level = map ? IslandMan::getInstance()->getRecommendedResult(*map).level : nullptr;
    if (!level) return close();
    Hide();
    MainScene::LeadToLevel(level);
}

}
