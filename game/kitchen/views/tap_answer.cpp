/*
 * Answers a touch with a short grow-and-shrink tween and a sound.
 */
#include "game/kitchen/views/tap_answer.h"

#include "game/foundation/input/custom_event_trigger_listener.h"
#include "game/foundation/util/data_manager.h"
#include "game/sound/sound_manager.h"

namespace zr {

void squeeze(const ObjectRef& object, engine::Tween& running) {
    // Growth is measured from the resting scale, not the present one, so quick taps do not add up:
    // each aims at 1.1 times rest and ends at rest.
    const engine::Vec3 rest = DataManagerShortcuts::RestingLocalScale(object);
    running.kill();
    running = engine::Sequence()
                  .append(engine::scaleTo(object, rest * 1.1f, kSqueezeStep))
                  .append(engine::scaleTo(object, rest, kSqueezeStep));
}

void TapAnswer::onAwake() {
    if (!squeezed) squeezed = object();
    CustomMultiTouchEventTriggerListener::Get(object())->OnBegin.connect(
        this, [this](const ObjectRef&, engine::PointerEvent&) { answer(); });
}

void TapAnswer::answer() {
    squeeze(squeezed, squeeze_);
    SoundManager::ExecuteEvent("Kitchen_Tap");
}

}
