#include "engine/audio/audio_mixer.h"

#include "engine/audio/mixer.h"

namespace engine {

bool AudioMixer::has(std::string_view group) const {
    return std::ranges::find(groups, group, &Group::name) != groups.end();
}

void AudioMixer::onLoaded() {
    for (const Group& group : groups)
        mixer().setGroupVolume(mixer().addGroup(group.name, mixer().group(group.parent)), group.volume);
}

}
