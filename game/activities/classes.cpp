#include "game/activities/boostswin/boosts_win_tag_controller.h"
#include "game/activities/notices/notification_control.h"
#include "game/activities/shared/activity_tags.h"
#include "game/game.h"

namespace zr {

void registerActivities(engine::Registry& r) {
    r.add<ActivityTagStartController, engine::Component>();
    r.add<ActivityTagFinishController, engine::Component>();
    r.add<BoostsWinTagController, engine::Component>();
    r.add<NotificationControl, engine::Component>();
}

}
