#include "game/activities/boostswin/boosts_win_main_controller.h"
#include "game/activities/boostswin/boosts_win_tag_controller.h"
#include "game/activities/collection/common_collection_main_controller.h"
#include "game/activities/marathon/marathon_choice_controller.h"
#include "game/activities/notices/beginner_activity_notice_controller.h"
#include "game/activities/notices/notification_control.h"
#include "game/activities/shared/activity_entrance_controller.h"
#include "game/activities/shared/activity_tags.h"
#include "game/activities/shared/box_description_controller.h"
#include "game/game.h"
#include "game/ui/popup/popup_window_factory.h"

namespace zr {

void registerActivities(engine::Registry& r) {
    r.add<ActivityEntranceController, EntranceIcon>();
    r.add<BoxDescriptionController, engine::Component>();
    r.add<ActivityTagStartController, engine::Component>();
    r.add<ActivityTagFinishController, engine::Component>();
    r.add<BoostsWinTagController, engine::Component>();
    r.add<NotificationControl, engine::Component>();
    addPopup<BeginnerActivityNoticeController>(r, "CommonCollection/Prefabs/FoodRushPreview.prefab");
    addPopup<CommonCollectionMainController>(r, "CommonCollection/Prefabs/FoodRush02.prefab");
    addPopup<MarathonChoiceController>(r, "Marathon/Prefabs/MarathonChoiceController.prefab");
    addPopup<BoostsWinMainController>(r,
                                      "HotUpdateRes/Activity/BoostsWinActivity/Prefabs/BoostsWinMainController.prefab");
}

}
