/*
 * Shakes its own object once, for 0.4 seconds, whenever SHACK_TRASH is dispatched; the
 * subscription is made on awake.
 */
#include "game/level/hud/trash_controller.h"

#include "game/foundation/effects/tween_effects.h"
#include "game/state/events/event_dispatcher.h"

namespace zr {

void TrashController::onAwake() { subscribe({on<SHACK_TRASH>(this, &TrashController::shake)}); }

void TrashController::shake() {
    Interaction::PlayShakeRotateEffect(object(), 0.4f, /*power=*/1, /*count=*/10, /*delaytime=*/0, /*loop=*/false);
}

}
