#include "game/shell/bundles/scene_manager.h"

#include "game/foundation/setting_asset.h"
#include "game/shell/bundles/asset_bundle_helper.h"
#include "game/shell/bundles/asset_bundle_manager.h"
#include "game/shell/bundles/base_downloader.h"

namespace zr {

WaitUntilSceneIsReady::WaitUntilSceneIsReady(std::string name, std::function<void(float)> onUpdate,
                                             std::vector<std::string> extra)
    : sceneName(std::move(name)), extraDependencies(std::move(extra)) {
    const auto bundles = AssetBundleManager::Instance();
    isJumpped = sceneName.empty() || bundles->CheckIsSceneReady(sceneName, extraDependencies);
    bundles->startRoutine(
        AssetBundleDownloadHelper::PreloadSceneAssetBundles(sceneName, std::move(onUpdate), {}, extraDependencies));
}
bool WaitUntilSceneIsReady::keepWaiting() const {
    return !isJumpped && !AssetBundleManager::Instance()->CheckIsSceneReady(sceneName, extraDependencies);
}

engine::Routine SceneManager::LoadSceneAsync(std::string sceneName, engine::SceneMode mode,
                                             std::function<void(float)> onProgress,
                                             std::vector<std::string> extraDeps) {
    const auto settings = SettingReader::ScriptableObject();
    if (settings && settings->isLoadFromAssetBundle)
        co_await WaitUntilSceneIsReady(sceneName, std::move(onProgress), std::move(extraDeps));
    co_await engine::nextFrame();
    if (Updater::Busy()) co_await engine::nextFrame();
    co_await engine::loadScene(sceneName, mode);
}

engine::Routine GameLaunch::launch() {
    const auto bundles = AssetBundleManager::Instance();
    co_await engine::until([bundles] { return bundles->WaitForLaunch(); });
    co_await engine::nextFrame();
    co_await WaitUntilSceneIsReady(firstSceneName, [this](float part) {
        if (OnUpdateProgress) OnUpdateProgress(preloadRatio + (1 - preloadRatio) * part);
    });
    if (Updater::Busy()) co_await engine::nextFrame();
    co_await engine::loadScene(firstSceneName, engine::SceneMode::Single);
}

engine::Routine GameLaunch::RequestPreloads() {
    const auto all = ResourcesManifest::Instance().GetAllPreloadAssetBundleInfos();
    for (size_t i = 0; i < all.size(); ++i) {
        co_await AssetBundleDownloadHelper::PreloadAssetBundleWithDependenciesCoroutine(all[i], {}, {});
        if (OnUpdateProgress) OnUpdateProgress(preloadRatio * float(i + 1) / float(all.size()));
    }
    co_await engine::nextFrame();
}

}
