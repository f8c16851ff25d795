#pragma once
#include <string>
#include <string_view>

#include "game/prelude.h"
#include "game/shell/resources_manager.h"

namespace engine {
class AudioSource;
class Object;
class SoundClip;
}

/// The sound engine of the game: named events, each a list of actions on an authored tree of containers.
namespace TSLibraryVestaSound {

/// How every feature makes itself heard: it fires an event by name, all else is authored data.
///
///     SoundManager::ExecuteEvent("Common_Button");
class SoundManager {
public:
    /// An unknown name is only noted in the sound log. Under a `parent` the event's sounds end with that object.
    static void ExecuteEvent(std::string_view eventName, const ObjectRef& parent = nullptr);
    /// Reads the authored trees and the effects now instead of at the first event. Called once by the launch.
    static void PreloadTSSoundResources();

    // What the sound engine itself loads
    template <class T>
    static Ref<T> LoadAsset(const std::string& path) {
        const auto asset = zr::ResourcesManager::Load<T>(path);
        if (!asset) engine::logError("there is no sound asset ", path);
        return asset;
    }
    static Ref<engine::SoundClip> LoadAudioClip(const std::string& path, const Ref<engine::AudioSource>& source);
    /// Told when music ends; the clip frees itself with its last user.
    static void UnLoadAsset(const Ref<engine::AudioSource>& /*source*/) {}
};

}

namespace zr {
using TSLibraryVestaSound::SoundManager;
}
