/*
 * Carries a change of scene through a loading scene. Load notes the change in shared statics and
 * adds the loading scene; run then fades in, unloads the old scene, waits for the set time and any
 * advert, loads the target and fades out. IsLoading stays set until the component is destroyed.
 */
#include "game/ui/panels/loading_scene_script.h"

#include "game/services/native/ts_native.h"

namespace zr {

void LoadingSceneScript::Load(const std::string& sceneName, const std::string& loadingSceneName, float loadingWait) {
    // Tests and sets in one step: a call during a change is dropped, and the noted names stay as
    // they are.
    if (std::exchange(*IsLoading, true)) return;
    *LoadingWait = loadingWait;
    *TargetSceneName = sceneName;
    *LoadingSceneName = loadingSceneName;
    *CurrentSceneName = engine::activeScene();
    engine::loadScene(loadingSceneName, engine::SceneMode::Additive);
}

engine::Routine LoadingSceneScript::run() {
    // The target usually replaces the loading scene; without this the object would go with it
    // before the fade-out.
    engine::keep(object());
    TSNative::Instance()->OnRewardedVideoClose.add({this, &LoadingSceneScript::OnRewardedVideoClose});
    const auto group = object()->getOrAdd<engine::CanvasGroup>();
    group->alpha = 0;
    co_await engine::alphaTo(group, 1, 0.2);

    if (CheckShouldShowAds()) PlayAds();
    if (!CurrentSceneName->empty()) engine::unloadScene(*CurrentSceneName);
    DoGarbageCollection();
    co_await engine::seconds(*LoadingWait);
    co_await engine::until([] { return !*IsAdPlaying; });
    co_await engine::loadScene(*TargetSceneName);

    co_await engine::alphaTo(group, 0, 0.2);
    // Usually the target has replaced it already; where it could not be loaded, the loading scene is all there is.
    const std::vector<std::string> scenes = engine::loadedScenes();
    if (scenes.size() > 1 && std::ranges::find(scenes, *LoadingSceneName) != scenes.end())
        co_await engine::unloadScene(*LoadingSceneName);
    engine::destroy(object());
}

void LoadingSceneScript::DoGarbageCollection() {
    engine::resources().freeUnused();
    DoXluaGarbageCollection();
}

void LoadingSceneScript::ProgressTo(float p) {
    if (!ProgressBar) return;
    engine::valueTo([bar = ProgressBar] { return bar ? bar->value() : 0; },
                    [bar = ProgressBar](float value) { bar->set(value); }, p, 0.3)
        .owner(ProgressBar);
}

}
