#include "game/activities/notices/beginner_activity_notice_controller.h"

#include "game/state/events/event_dispatcher.h"

namespace zr {

void BeginnerActivityNoticeController::onAwake() {
    BindCloseButton("close", [] { dispatch(ISLAND_CHECK_NEXT); });
}

// TODO: show the activity of this kind, and lead to the next level.
void BeginnerActivityNoticeController::init(int activityId, Callback) { _activityId = activityId; }

}
