/*
 * Registers the classes of the cooking page and of a level's popups, each with the base it derives
 * from, and ties the popups added through `addPopup` to the path of their prefab.
 */
#include "game/game.h"
#include "game/level/hud/boost_flying_effect_controller.h"
#include "game/level/hud/checkout_controller.h"
#include "game/level/hud/cooking_combo_controller.h"
#include "game/level/hud/cooking_task_controller.h"
#include "game/level/hud/popup_level_target.h"
#include "game/level/hud/timeup_panel_controller.h"
#include "game/level/hud/trash_controller.h"
#include "game/level/page/cooking_scene.h"
#include "game/level/page/cooking_stage.h"
#include "game/level/page/customer_view.h"
#include "game/level/page/order_frame_controller.h"
#include "game/level/popups/popup_bill_win.h"
#include "game/level/popups/popup_level_lost.h"
#include "game/level/popups/popup_level_task_lost_ads.h"
#include "game/level/popups/popup_lost_power.h"
#include "game/level/popups/popup_pause.h"
#include "game/ui/popup/popup_window_factory.h"

namespace zr {

// A base that is registered here comes before the classes that name it, as `PopupBillWin` does
// before `PopupBillWinActivity`. Keep that order when adding a class.
void registerLevel(engine::Registry& r) {
    // The cooking page
    r.add<CookingScene, PBase>();
    r.add<CookingStage, engine::Component>();
    r.add<CustomerView, engine::Component>();
    r.add<OrderFrameController, engine::Component>();
    r.add<CookingTaskController, engine::Component>();
    r.add<CookingComboController, engine::Component>();
    r.add<CheckoutController, engine::Component>();
    r.add<TimeupPanelController, engine::Component>();
    r.add<BoostFlyingEffectController, engine::Component>();
    r.add<PopupLevelTarget, engine::Component>();
    r.add<TrashController, engine::Component>();

    // The popups of a level
    r.add<QuitConfirmation, PopupWindow::PopupWidnowWithBgParticle>();
    addPopup<PopupBillWin, PopupWindow::PopupWidnowWithBgParticle>(r, "Prefabs/PopupWindows/PopupBillWin.prefab");
    // This one derives from the ordinary win popup, so a change to `PopupBillWin` reaches both,
    // though each has a prefab of its own.
    addPopup<PopupBillWinActivity, PopupBillWin>(r, "Prefabs/PopupWindows/PopupBillWinActivity.prefab");
    addPopup<PopupLevelLost, BaseLevelBeginController>(r, "Prefabs/PopupWindows/PopupLevelLost.prefab");
    addPopup<PopupLevelTaskLost, PopupWindow::PopupWidnowWithBgParticle>(
        r, "Prefabs/PopupWindows/PopupLevelTaskLost.prefab");
    // The same holds here: it extends `PopupLevelTaskLost` and differs in its prefab path, which
    // has to match the asset's name to the letter.
    addPopup<PopupLevelTaskLostAds, PopupLevelTaskLost>(r, "Prefabs/PopupWindows/PopupLevelTaskLost_ads.prefab");
    // `QuitConfirmation` is added above without a prefab path. The two popups for lost power share
    // it as their base and bring their own art.
    addPopup<PopupLostPower, QuitConfirmation>(r, "Prefabs/PopupWindows/PopupLostPower.prefab");
    addPopup<PopupLostPowerActivity, QuitConfirmation>(r, "Prefabs/PopupWindows/PopupLostPowerActivity.prefab");
    addPopup<PopupPause, BaseLevelBeginController>(r, "Prefabs/PopupWindows/PopupPause.prefab");
}

}
