#include "game/game.h"
#include "game/retention/achievements/achievement_item.h"
#include "game/retention/achievements/achievement_notice.h"
#include "game/retention/achievements/pop_achievement.h"
#include "game/retention/backpack/boost_store_tip_controller.h"
#include "game/retention/backpack/popup_backpack.h"
#include "game/retention/dailybonus/daily_bonus_controller.h"
#include "game/retention/dailybonus/daily_bonus_item_controller.h"
#include "game/retention/energy/free_currency_popups.h"
#include "game/retention/energy/popup_power.h"
#include "game/retention/piggybank/piggy_bank_entrance_controller.h"
#include "game/retention/piggybank/piggy_bank_info_controller.h"
#include "game/retention/piggybank/piggy_bank_main_ui_controller.h"
#include "game/retention/piggybank/piggy_bank_reward_controller.h"
#include "game/retention/tasks/new_task_controller.h"
#include "game/retention/tasks/new_task_item_controller.h"
#include "game/retention/tasks/new_task_step_controller.h"
#include "game/retention/tasks/task_progress_controller.h"
#include "game/retention/wheel/turn_table_control.h"
#include "game/retention/wheel/turn_table_entrance_controller.h"
#include "game/retention/wheel/turn_table_ui_view.h"
#include "game/ui/popup/popup_window_factory.h"

namespace zr {

void registerRetention(engine::Registry& r) {
    r.add<TaskProgressController, engine::Component>();
    r.add<NewTaskItemController, engine::Component>();
    r.add<NewTaskStepController, engine::Component>();
    r.add<NewTaskRewardController, engine::Component>();
    r.add<TurnTableControl, engine::Component>();
    r.add<TurnTableEntranceController, engine::Component>();
    r.add<PiggyBankEntranceController, EntranceIcon>();
    addPopup<PopupPower, PopupWindow::PopupWidnowWithBgParticle>(r, "Prefabs/PopupWindows/PopupPower.prefab");
    addPopup<PopupGetPower, PopupWindow::PopupWidnowWithBgParticle>(r, "Prefabs/PopupWindows/PopupGetPower.prefab");
    addPopup<PopupDiamond>(r, "Prefabs/PopupWindows/PopupDiamond.prefab");
    addPopup<PopAchievement>(r, "Prefabs/PopupWindows/Achievement/PopupAchievement.prefab");
    addPopup<AchievementNotice>(r, "Prefabs/PopupWindows/Achievement/AchievementNotice.prefab");
    r.add<AchievementScrollAdaptor, ScrollAdaptorBase>();
    r.add<AchievementItem, ScrollListItem>();
    r.add<PropsItem, DragScrollRect>();
    r.add<DailyBonusItemController, engine::Component>();
    addPopup<BoostStoreTipController>(r, "Prefabs/PopupWindows/PopupPropsDes.prefab");
    addPopup<PopupBackpack>(r, "Prefabs/PopupWindows/PopupBackpack.prefab");
    addPopup<DailyBonusController>(r, "Prefabs/PopupWindows/DailyBonus/PopupDailyBonus.prefab");
    addPopup<NewTaskController>(r, "Prefabs/PopupWindows/DailyMission/DailyTask.prefab");
    addPopup<TurnTableUIView>(r, "NoAdsAndOthers/Prefabs/TurntablePop.prefab");
    addPopup<PiggyBankMainUIController>(r, "Prefabs/PopupWindows/PiggyBankMainUI.prefab");
    addPopup<PiggyBankInfoController>(r, "Prefabs/PopupWindows/PiggyBankInfo.prefab");
    addPopup<PiggyBankRewardController>(r, "Prefabs/PopupWindows/PiggyBankReward.prefab");
}

}
