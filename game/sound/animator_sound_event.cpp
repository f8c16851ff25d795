/*
 * Turns animation messages into SoundManager events.
 */
#include "game/sound/animator_sound_event.h"

#include "game/config/level_config.h"
#include "game/sound/sound_manager.h"

namespace zr {

void AnimatorSoundEvent::PlaySound() { SoundManager::ExecuteEvent("P000Cooking_ChefTask"); }

void AnimatorSoundEvent::PlayTypeSound() {
    // Without a level config, or with a levelFailType of 0, the call stays silent.
    if (_levelConfig && _levelConfig->levelFailType != 0) PlaySound();
}

void AnimatorSoundEvent::PlayEvent(const std::string& event) { SoundManager::ExecuteEvent(event); }

}
