/*
 * Runs the wheel's HUD button while it is enabled. Enabling starts the particles, binds the tap
 * that opens the popup and subscribes to two ad events, which both lead to refreshMark; disabling
 * ends the subscriptions and the particles.
 */
#include "game/retention/wheel/turn_table_entrance_controller.h"

#include "game/foundation/effects/particle_util.h"
#include "game/foundation/input/touch_binding.h"
#include "game/retention/wheel/turn_table_control.h"
#include "game/retention/wheel/turn_table_ui_view.h"
#include "game/ui/popup/popup_window_factory.h"

namespace zr {

// Used for subscribing and unsubscribing alike, so a listener added here is also removed.
Subscriptions TurnTableEntranceController::listeners() {
    return {on<TURNTABLE_AD_CHANGEDSTATE>(this, &TurnTableEntranceController::refreshMark),
            on<REWARD_VIDEO_NEEDCHECK>(this, &TurnTableEntranceController::refreshMark)};
}

void TurnTableEntranceController::onEnable() {
    sparkles_ = GameUtil::PlayParticleFromResource("Particles/Partical_Prefab/Common/zhuanpan_main", parPos, {1, 1, 1},
                                                   /*scale=*/1, "GameUI", 20, /*autoDestroy=*/true);
    // Enabling can happen repeatedly, and without this the handlers of earlier times would add up.
    GameUtil::ClearClick(object());
    GameUtil::AddClickButtonEvent(object(), [](auto&, auto&) {
        engine::logWarning("turntable clicked!");
        if (const auto wheel = PopupWindow::PopupWindowFactory::Create<TurnTableUIView>(true))
            wheel->Show("", true, "Common_PopupNormals");
    });
    // Events sent while the button was disabled did not reach it, so the mark is read afresh.
    refreshMark();
    subscribe(listeners());
}

void TurnTableEntranceController::onDisable() {
    unsubscribe(listeners());
    engine::destroy(sparkles_);
}

void TurnTableEntranceController::refreshMark() { exclamationPoint->setActive(TurnTableControl::IsAdReady()); }

}
