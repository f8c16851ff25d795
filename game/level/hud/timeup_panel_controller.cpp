/*
 * Pops its panel up from 0.4 of full size, and hides it at once or later.
 */
#include "game/level/hud/timeup_panel_controller.h"

#include "game/foundation/util/game_util.h"

namespace zr {

void TimeupPanelController::popupPanel() {
    engine::killTweens(hideDelayId());
    object()->setActive(true);
    object()->setLocalScale(0.4f);
    engine::scaleTo(object(), 1, 0.25).ease(engine::Ease::OutBack);
}

void TimeupPanelController::hidePanel(float delayTime) {
    engine::killTweens(hideDelayId());
    auto hide = [this] { object()->setActive(false); };
    if (delayTime <= 0) return hide();
    // The owner ends the wait together with this component, which `hide` points to.
    GameUtil::DelayCall(delayTime, hide, hideDelayId()).owner(this);
}

}
