#include "game/shell/bundles/scene_manager.h"

#include "game/foundation/setting_asset.h"
#include "game/shell/bundles/asset_bundle_manager.h"

namespace zr {

WaitUntilSceneIsReady::WaitUntilSceneIsReady(std::string sceneName, std::function<void(float)>,
                                             std::vector<std::string> extraDependencies)
    : sceneName(std::move(sceneName)), extraDependencies(std::move(extraDependencies)) {
    isJumpped = true;
}
bool WaitUntilSceneIsReady::keepWaiting() const { return !isJumpped; }

engine::Routine SceneManager::LoadSceneAsync(std::string sceneName, engine::SceneMode mode,
                                             std::function<void(float)> onProgress,
                                             std::vector<std::string> extraDeps) {
    const auto settings = SettingReader::ScriptableObject();
    if (settings && settings->isLoadFromAssetBundle) co_await WaitUntilSceneIsReady(sceneName, onProgress, extraDeps);
    co_await engine::nextFrame();
    co_await engine::loadScene(sceneName, mode);
}

}
