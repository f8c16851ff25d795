#include "game/sound/sound_manager.h"

namespace TSLibraryVestaSound {

void SoundManager::ExecuteEvent(std::string_view, const engine::Ref<engine::Object>&) {}
void SoundManager::PreloadTSSoundResources() {}

}
