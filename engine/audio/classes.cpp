#include "engine/audio/audio_mixer.h"
#include "engine/audio/source.h"
#include "engine/data/registry.h"

namespace engine {

void registerAudio(Registry& registry) {
    registry.add<SoundClip, Asset>();
    registry.add<AudioMixer, Asset>();
    registry.add<AudioSource, Component>();
    resources().addReader(typeInfo<SoundClip>(), {".wav", ".ogg"},
                          [](const std::string& file) { return SoundClip::read(file); });
}

}
