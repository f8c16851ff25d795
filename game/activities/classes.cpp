/*
 * Enters the activities' components and popups in the engine's registry. An add entry pairs a
 * class with the base it is registered under, and an addPopup entry pairs a popup class with the
 * path of its prefab. registerActivities is the way in: it runs the two local helpers first and
 * then adds the remaining classes itself. Where a class names another class of this list as its
 * base, the base's entry comes first, an order to keep when adding lines.
 */
#include "game/activities/battlepass/battle_pass_benefit_controller.h"
#include "game/activities/battlepass/battle_pass_list.h"
#include "game/activities/battlepass/battle_pass_main_controller.h"
#include "game/activities/boostswin/boosts_win_entrance_controller.h"
#include "game/activities/boostswin/boosts_win_exit_confirm_controller.h"
#include "game/activities/boostswin/boosts_win_limited_time_props.h"
#include "game/activities/boostswin/boosts_win_main_controller.h"
#include "game/activities/boostswin/boosts_win_tag_controller.h"
#include "game/activities/collection/common_collection_activity_entrance_controller.h"
#include "game/activities/collection/common_collection_exit_confirm_controller.h"
#include "game/activities/collection/common_collection_main_controller.h"
#include "game/activities/marathon/marathon_choice_controller.h"
#include "game/activities/marathon/marathon_entrance_controller.h"
#include "game/activities/marathon/marathon_exit_confirm_controller.h"
#include "game/activities/marathon/marathon_reward_box_controller.h"
#include "game/activities/milestone/milestone_markers.h"
#include "game/activities/milestone/rollback_exit_confirm_controller.h"
#include "game/activities/milestone/rollback_level_begin_controller.h"
#include "game/activities/milestone/rollback_result_popups.h"
#include "game/activities/notices/beginner_activity_notice_controller.h"
#include "game/activities/notices/beginner_activity_notice_entrance_controller.h"
#include "game/activities/notices/notice_controller.h"
#include "game/activities/notices/notification_control.h"
#include "game/activities/notices/notification_pop.h"
#include "game/activities/shared/activity_entrance_controller.h"
#include "game/activities/shared/activity_tags.h"
#include "game/activities/shared/box_description_controller.h"
#include "game/game.h"
#include "game/ui/popup/popup_window_factory.h"

namespace zr {

namespace {

// The adaptor and the list item go under their scroll bases, the tip and the progress part under
// plain Component. The two windows are popups, with a prefab each.
void registerBattlePass(engine::Registry& r) {
    r.add<BattlePassAdaptor, ScrollAdaptorBase>();
    r.add<BattlePassItem, ScrollListItem>();
    r.add<BattlePassItemTip, engine::Component>();
    r.add<BattlePassMainProgressController, engine::Component>();
    addPopup<BattlePassMainController>(r, "Prefabs/PopupWindows/BattlePass.prefab");
    addPopup<BattlePassBenefitController>(r, "Prefabs/PopupWindows/BattlePassBenefit.prefab");
}

// The two progress classes are components, while the other entries are popups whose prefabs share
// the Milestone folder.
void registerMilestones(engine::Registry& r) {
    r.add<RollbackProgressItemController, engine::Component>();
    r.add<RollbackProgressController, engine::Component>();
    addPopup<RollbackExitConfirmController>(r, "Prefabs/PopupWindows/Milestone/RollbackExitConfirm.prefab");
    addPopup<RollbackLevelBeginController>(r, "Prefabs/PopupWindows/Milestone/RollbackLevelBegin.prefab");
    addPopup<RollbackLevelFailController>(r, "Prefabs/PopupWindows/Milestone/RollbackLevelFail.prefab");
    addPopup<RollbackLevelWinController>(r, "Prefabs/PopupWindows/Milestone/RollbackLevelWin.prefab");
    addPopup<MilestoneRewardBoxController>(r, "Prefabs/PopupWindows/Milestone/MilestoneRewardBox.prefab");
    addPopup<MilestoneSignController>(r, "Prefabs/PopupWindows/Milestone/MilestoneSign.prefab");
}

}

// The helpers above sit in an unnamed namespace, so other source files can reach their entries
// only through this call.
void registerActivities(engine::Registry& r) {
    registerBattlePass(r);
    registerMilestones(r);
    // BoostsWinEntranceController and MarathonEntranceController name this class as their base
    // further down.
    r.add<ActivityEntranceController, EntranceIcon>();
    r.add<BoxDescriptionController, engine::Component>();
    r.add<ActivityTagStartController, engine::Component>();
    r.add<ActivityTagFinishController, engine::Component>();
    // A component and not a popup, since it sits on a level's popup. Its ndItem is a
    // BoostsWinTagItemController, which has its own entry below.
    r.add<BoostsWinTagController, engine::Component>();
    r.add<NotificationControl, engine::Component>();
    r.add<NotificationRewardDataView, RewardDataView>();
    r.add<BeginnerActivityNoticeEntranceController, EntranceIcon>();
    r.add<CommonCollectionActivityEntranceController, EntranceIcon>();
    r.add<CommonCollectionBoxController, engine::Component>();
    addPopup<NoticeController>(r, "CommonActivity/Prefabs/NoticeController.prefab");
    addPopup<NotificationPop>(r, "HotUpdateRes/Activity/Notification/Prefabs/PopupEventNotification.prefab");
    // The prefabs here are named differently from the classes that use them, so a path cannot be
    // worked out from the class name.
    addPopup<CommonCollectionExitConfirmController>(r, "CommonCollection/Prefabs/FoodRushLost.prefab");
    addPopup<BeginnerActivityNoticeController>(r, "CommonCollection/Prefabs/FoodRushPreview.prefab");
    addPopup<CommonCollectionMainController>(r, "CommonCollection/Prefabs/FoodRush02.prefab");
    addPopup<MarathonChoiceController>(r, "Marathon/Prefabs/MarathonChoiceController.prefab");
    addPopup<BoostsWinMainController>(r,
                                      "HotUpdateRes/Activity/BoostsWinActivity/Prefabs/BoostsWinMainController.prefab");
    // The prefab's name begins with BoostWin, the class's with BoostsWin; the path has to match
    // the file, not the class.
    addPopup<BoostsWinExitConfirmController>(
        r, "HotUpdateRes/Activity/BoostsWinActivity/Prefabs/BoostWinExitConfirmController.prefab");
    addPopup<BoostsWinLimitedTimeProps>(r, "HotUpdateRes/Activity/BoostsWinActivity/Prefabs/LimitedTimeProps.prefab");
    // The class derives directly from StreakEntranceController, which has no entry here, so the
    // registered base is ActivityEntranceController.
    r.add<BoostsWinEntranceController, ActivityEntranceController>();
    r.add<BoostsWinMainItemController, engine::Component>();
    // BoostsWinBoostItemController::fill and the limited time popup fetch this component from the
    // icon objects they find by name.
    r.add<BoostsWinBoostItemController, engine::Component>();
    // This class and BoostsWinExitConfirmItemController share the base BoostsWinStageRows, which
    // has no entry of its own; both are registered under Component.
    r.add<BoostsWinTagItemController, engine::Component>();
    r.add<BoostsWinExitConfirmItemController, engine::Component>();
    r.add<MarathonProgressController, engine::Component>();
    r.add<MarathonRewardBoxController, engine::Component>();
    r.add<MarathonIndicatorController, engine::Component>();
    // Registered under MarathonProgressController, whose entry has to stay above this one.
    r.add<MarathonNoticeProgressController, MarathonProgressController>();
    r.add<MarathonEntranceController, ActivityEntranceController>();
    addPopup<MarathonRewardBoxAniController>(r, "Marathon/Prefabs/MarathonBoxOpening.prefab");
    addPopup<MarathonNoticeController>(r, "Marathon/Prefabs/Marathon.prefab");
    addPopup<MarathonExitConfirmController>(r, "Marathon/Prefabs/MarathonExitConfirmController.prefab");
}

}
