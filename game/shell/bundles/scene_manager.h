#pragma once
#include "engine/engine.h"

namespace zr {

/// Something to wait for: holds a routine until the scene's asset bundles are on this machine. Scenes that no bundle
/// holds are always ready.
class WaitUntilSceneIsReady {
public:
    explicit WaitUntilSceneIsReady(std::string sceneName, std::function<void(float)> onUpdate = {},
                                   std::vector<std::string> extraDependencies = {});
    bool keepWaiting() const;
    bool done() const { return !keepWaiting(); }

private:
    std::string sceneName;
    std::vector<std::string> extraDependencies;
    bool isJumpped = false;  // nothing to wait for
};

/// How every page switch loads its scene.
class SceneManager {
public:
    static engine::Routine LoadSceneAsync(std::string sceneName, engine::SceneMode mode,
                                          std::function<void(float)> onProgress = {},
                                          std::vector<std::string> extraDeps = {});
};

}
