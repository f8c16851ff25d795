/*
 * Brings a scene on screen once its bundles are ready. `WaitUntilSceneIsReady` starts a fetch and
 * is then polled through `keepWaiting`; `SceneManager` and `GameLaunch` wait for it before they
 * load. The order matters, as the scene and its pictures may lie in those bundles. Between heavy
 * steps the routines give up a frame when `Updater` is busy.
 */
#include "game/shell/bundles/scene_manager.h"

#include <set>

#include "engine/draw/texture.h"
#include "engine/scene/template.h"
#include "game/foundation/setting_asset.h"
#include "game/shell/bundles/asset_bundle_helper.h"
#include "game/shell/bundles/asset_bundle_manager.h"
#include "game/shell/bundles/base_downloader.h"

namespace zr {

namespace {
// The flag is shared and the arguments are copies, so the fetch can go on after the object that
// waits for it is gone.
engine::Routine fetch(std::string sceneName, std::function<void(float)> onUpdate, std::vector<std::string> extra,
                      std::shared_ptr<bool> hasEnded) {
    co_await AssetBundleDownloadHelper::PreloadSceneAssetBundles(sceneName, onUpdate, {}, extra);
    *hasEnded = true;
}
}

WaitUntilSceneIsReady::WaitUntilSceneIsReady(std::string name, std::function<void(float)> onUpdate,
                                             std::vector<std::string> extra)
    : sceneName(std::move(name)), extraDependencies(std::move(extra)) {
    // From here on the members are read, because `name` and `extra` have been moved from.
    const auto bundles = AssetBundleManager::Instance();
    isJumpped = sceneName.empty() || bundles->CheckIsSceneReady(sceneName, extraDependencies);
    bundles->startRoutine(fetch(sceneName, std::move(onUpdate), extraDependencies, hasFetchEnded));
}
bool WaitUntilSceneIsReady::keepWaiting() const {
    if (isJumpped || AssetBundleManager::Instance()->CheckIsSceneReady(sceneName, extraDependencies)) return false;
    // A fetch that has ended is not enough: without ready bundles the wait ends only if a packaged
    // scene exists.
    return !*hasFetchEnded || !engine::resources().exists<engine::Template>(sceneName + ".scene");
}

namespace {
/// The atlases that an authored tree names: "path#sprite". References inside the scene begin with "#".
void collectAtlases(const engine::Any& tree, std::set<std::string>& atlases) {
    if (tree.isList()) {
        for (const engine::Any& item : tree.list()) collectAtlases(item, atlases);
    } else if (tree.isMap()) {
        for (const auto& [name, member] : tree.map()) collectAtlases(member, atlases);
    } else if (tree.isText()) {
        const std::string text = tree.get<std::string>();
        // "ui/common#star" gives "ui/common", while "#title" has its mark at 0 and is passed over.
        // The set keeps each atlas once.
        if (const size_t hash = text.find('#'); hash != std::string::npos && hash > 0)
            atlases.insert(text.substr(0, hash));
    }
}

/// Reads a scene's pictures before the scene itself, as many a frame as it has time for.
engine::Routine loadPictures(std::string sceneName) {
    const auto scene = engine::load<engine::Template>(sceneName + ".scene");
    if (!scene) co_return;
    std::set<std::string> atlases;
    collectAtlases(scene->tree, atlases);
    for (const std::string& atlas : atlases) {
        // Gives up one frame at most for each atlas and then loads even if still busy, so the loop
        // always gets on.
        if (Updater::Busy()) co_await engine::nextFrame();
        engine::load<engine::Atlas>(atlas);
    }
}
}

engine::Routine SceneManager::LoadSceneAsync(std::string sceneName, engine::SceneMode mode,
                                             std::function<void(float)> onProgress,
                                             std::vector<std::string> extraDeps) {
    const auto settings = SettingReader::ScriptableObject();
    // Without bundles `onProgress` is not called at all.
    if (settings && settings->isLoadFromAssetBundle)
        co_await WaitUntilSceneIsReady(sceneName, std::move(onProgress), std::move(extraDeps));
    co_await engine::nextFrame();
    co_await loadPictures(sceneName);
    if (Updater::Busy()) co_await engine::nextFrame();
    co_await engine::loadScene(sceneName, mode);
}

engine::Routine GameLaunch::launch() {
    const auto bundles = AssetBundleManager::Instance();
    co_await engine::until([bundles] { return bundles->WaitForLaunch(); });
    co_await engine::nextFrame();
    co_await WaitUntilSceneIsReady(firstSceneName, [this](float part) {
        // The bundles take the first part of the bar: with a `preloadRatio` of 0.6, half of the
        // scene's fetch shows as 0.8.
        if (OnUpdateProgress) OnUpdateProgress(preloadRatio + (1 - preloadRatio) * part);
    });
    if (Updater::Busy()) co_await engine::nextFrame();
    co_await engine::loadScene(firstSceneName, engine::SceneMode::Single);
}

engine::Routine GameLaunch::RequestPreloads() {
    const auto all = ResourcesManifest::Instance().GetAllPreloadAssetBundleInfos();
    for (size_t i = 0; i < all.size(); ++i) {
        // One bundle after another. No error handler is passed, and the progress moves on after a
        // failure as well.
        co_await AssetBundleDownloadHelper::PreloadAssetBundleWithDependenciesCoroutine(all[i], {}, {});
        // Four bundles at 0.6 give 0.15, 0.3, 0.45 and 0.6, which is where `launch` goes on.
        if (OnUpdateProgress) OnUpdateProgress(preloadRatio * float(i + 1) / float(all.size()));
    }
    co_await engine::nextFrame();
}

}
