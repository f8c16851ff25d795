#include "game/game.h"
#include "game/level/hud/boost_flying_effect_controller.h"
#include "game/level/hud/checkout_controller.h"
#include "game/level/hud/cooking_combo_controller.h"
#include "game/level/hud/cooking_task_controller.h"
#include "game/level/hud/popup_level_target.h"
#include "game/level/hud/timeup_panel_controller.h"
#include "game/level/hud/trash_controller.h"
#include "game/level/page/cooking_scene.h"
#include "game/level/page/customer_view.h"
#include "game/level/page/order_frame_controller.h"

namespace zr {

void registerLevel(engine::Registry& r) {
    // The cooking page
    r.add<CookingScene, PBase>();
    r.add<CustomerView, engine::Component>();
    r.add<OrderFrameController, engine::Component>();
    r.add<CookingTaskController, engine::Component>();
    r.add<CookingComboController, engine::Component>();
    r.add<CheckoutController, engine::Component>();
    r.add<TimeupPanelController, engine::Component>();
    r.add<BoostFlyingEffectController, engine::Component>();
    r.add<PopupLevelTarget, engine::Component>();
    r.add<TrashController, engine::Component>();
}

}
