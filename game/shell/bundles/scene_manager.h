#pragma once
#include "game/prelude.h"

namespace zr {

/// Something to wait for: holds a routine until the scene's asset bundles are open. Scenes that no bundle holds are
/// always ready, and a packaged copy of the scene serves when its bundles could not be fetched.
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
    std::shared_ptr<bool> hasFetchEnded = std::make_shared<bool>();
};

using AsyncSceneLoadOperation = engine::SceneLoad;

/// How every page switch loads its scene.
class SceneManager {
public:
    static engine::Routine LoadSceneAsync(std::string sceneName, engine::SceneMode mode,
                                          std::function<void(float)> onProgress = {},
                                          std::vector<std::string> extraDeps = {});
};

/// Starts a game that has no launch of its own: waits for the bundles and loads the first scene.
class GameLaunch : public engine::Component {
public:
    std::string firstSceneName;
    float preloadRatio = 0.6f;  ///< share of the progress that belongs to the bundles
    std::function<void(float)> OnUpdateProgress;
    FIELDS_OF(engine::Component, firstSceneName, preloadRatio)

    engine::Routine RequestPreloads();

protected:
    void onFirstFrame() override { startRoutine(launch()); }

private:
    engine::Routine launch();
};

}
