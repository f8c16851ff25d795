/*
 * Keeps an activity's icon in step with the activity, which is looked up by id on each call rather
 * than held. When the lookup finds nothing, the icon stays as it is and a tap does nothing. The
 * periodic update also writes the label, while a refresh changes only the visibility.
 */
#include "game/activities/shared/activity_entrance_controller.h"

#include "game/activities/activity_man.h"
#include "game/foundation/util/game_util.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/game_man.h"

namespace zr {

void ActivityEntranceController::Init(int activityId) {
    _activityId = activityId;
    update_time();
}

void ActivityEntranceController::update_time() {
    const auto activity = ActivityMan::getInstance()->getActivity(_activityId);
    if (!activity) return;
    const bool isOpen = activity->isOpen();
    object()->setActive(isOpen);
    // Sent on each update while the activity is closed, so listeners have to bear repeats.
    if (!isOpen) return dispatch<MARATHON_BLUE>();
    _label_time->setText(activity->isAllLevelPassed() ? GameUtil::GetLocalText("UI_achieve_completed")
                                                      : activity->getLeftTimeInStr());
}

void ActivityEntranceController::refresh() {
    if (const auto activity = ActivityMan::getInstance()->getActivity(_activityId))
        object()->setActive(activity->isOpen());
}

void ActivityEntranceController::onClick() {
    const auto activity = ActivityMan::getInstance()->getActivity(_activityId);
    if (!activity) return;
    // The activity's own handler wins over its island; with neither, the tap has no effect.
    if (activity->hasEntranceControllerClicked())
        activity->onEntranceControllerClicked();
    else if (!activity->islandId().empty())
        GameMan::getInstance()->startTargetIsland(activity->islandId());
}

}
