/*
 * Stores the wanted speed of a skeleton in its object's user data and sets timeScale from it, or
 * to 0 while the timer is paused. The pause events, subscribed in onAwake, then freeze the
 * skeletons and bring the stored speeds back.
 */
#include "game/kitchen/views/pausing_display.h"

#include "engine/draw/skeleton.h"
#include "game/foundation/util/data_manager.h"
#include "game/sound/sound_manager.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/events/timer.h"

namespace zr {

namespace {
const std::string kSpeedKey = "timeScale";
}

void PausingDisplay::onAwake() {
    subscribe(
        {on<TIMER_PAUSE>(this, &PausingDisplay::onTimerPause), on<TIMER_RESUME>(this, &PausingDisplay::onTimerResume)});
}

void PausingDisplay::setSpeed(const Ref<engine::Skeleton>& skeleton, float speed) {
    // Stored even during a pause: a speed of 1.5 set then shows as 0 at first and becomes 1.5 on
    // resume.
    DataManagerShortcuts::SaveUserData(ObjectRef(skeleton->object()), kSpeedKey, speed);
    skeleton->timeScale = Timer::getInstance()->getPaused() ? 0 : speed;
}

void PausingDisplay::onTimerPause() {
    SoundManager::ExecuteEvent("PauseSFX");
    if (!object()->isActive()) return;
    for (const auto& skeleton : skeletons()) skeleton->timeScale = 0;
}

void PausingDisplay::onTimerResume() {
    SoundManager::ExecuteEvent("ResumeSFX");
    if (!object()->isActive()) return;
    for (const auto& skeleton : skeletons()) {
        const engine::Any speed = DataManagerShortcuts::GetUserData(ObjectRef(skeleton->object()), kSpeedKey);
        skeleton->timeScale = speed.isNone() ? 1 : speed.get<float>();
    }
}

}
