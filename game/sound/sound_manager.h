#pragma once
#include <string>
#include <string_view>

#include "engine/core/ref.h"

namespace engine {
class Object;
}

/// The sound engine of the game: named events, each a list of actions on an authored tree of containers.
namespace TSLibraryVestaSound {

/// How every feature makes itself heard: it fires an event by name, all else is authored data.
///
///     SoundManager::ExecuteEvent("Common_Button");
class SoundManager {
public:
    /// An unknown name is only noted in the sound log. Under a `parent` the event's sounds end with that object.
    static void ExecuteEvent(std::string_view eventName, const engine::Ref<engine::Object>& parent = nullptr);
    /// Reads the authored trees now instead of at the first event. Called once by the launch.
    static void PreloadTSSoundResources();
};

}

namespace zr {
using TSLibraryVestaSound::SoundManager;
}
