#include "game/activities/notices/beginner_activity_notice_entrance_controller.h"

#include "game/activities/activity_man.h"
#include "game/activities/notices/beginner_activity_notice_controller.h"
#include "game/config/tables/activities.h"
#include "game/foundation/effects/particle_util.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/ui/popup/popup_window_factory.h"

namespace zr {

namespace {
constexpr const char* kSeenKey = "beginner_activity_preview_red";
}

void BeginnerActivityNoticeEntranceController::onAwake() {
    init();
    if (ndRed) ndRed->setActive(PlayerPrefsEx::GetString(kSeenKey, "0") != "1");
    GameUtil::playEffect("CommonCollection/Particles/P_GiftShine_rainbow", object(), "GameUI", 100);
}

void BeginnerActivityNoticeEntranceController::init() {
    const auto activities = ActivityMan::getInstance();
    for (const auto* row : activities->getBeginnerConfig()) {
        if (const ObjectRef node = object()->find(engine::concat("nd", row->activityId))) {
            activityNodes.push_back(node);
            node->setActive(false);
        }
        if (!activities->hasUnlockedBeginnerActivity(row->activityId)) activityList.push_back(row->activityId);
    }
}

void BeginnerActivityNoticeEntranceController::UpdateTime() {
    for (const int id : activityList) {
        const auto activity = ActivityMan::getInstance()->getBeginnerActivity(id);
        if (!activity || !activity->isAboutToUnlock()) continue;
        object()->setActive(true);
        _activityId = id;
        setActivityVisible(id);
        if (const ObjectRef label = object()->findDeep(engine::concat("_label_time", id)))
            label->get<engine::Text>()->setText(activity->getUnlockTipShort());
        return;
    }
    object()->setActive(false);
}

void BeginnerActivityNoticeEntranceController::setActivityVisible(int activityId) {
    for (const ObjectRef& node : activityNodes) node->setActive(node->name() == engine::concat("nd", activityId));
}

void BeginnerActivityNoticeEntranceController::onClick() {
    PlayerPrefsEx::SetString(kSeenKey, "1");
    if (ndRed) ndRed->setActive(false);
    const auto preview = PopupWindow::PopupWindowFactory::Create<BeginnerActivityNoticeController>(true);
    if (!preview) return;
    preview->init(_activityId);
    preview->Show();
}

}
