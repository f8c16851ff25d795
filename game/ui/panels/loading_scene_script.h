#pragma once
#include "engine/ui/controls.h"
#include "game/prelude.h"

namespace zr {

/// Leads from one scene to another through a third. Sits on the root of the loading scene, outlives the change and ends
/// itself. The game's own pages change through `LoadingScene`.
class LoadingSceneScript : public engine::Component {
public:
    Ref<engine::Slider> ProgressBar;

    // The change that is under way
    static inline engine::Static<std::string> TargetSceneName, CurrentSceneName, LoadingSceneName;
    static inline engine::Static<float> LoadingWait;  ///< seconds that the loading scene is seen at least
    static inline engine::Static<bool> IsLoading;
    static inline engine::Static<bool> IsAdPlaying;  ///< set by who shows an advert: the target scene waits for its end

    static void Load(const std::string& sceneName, const std::string& loadingSceneName, float loadingWait);

    virtual void DoGarbageCollection();
    virtual void DoXluaGarbageCollection() {}
    virtual void OnRewardedVideoClose(const std::string& /*getFreeLockKey*/, int /*rewarded*/,
                                      const std::string& /*adnetwork*/) {}
    virtual void ProgressTo(float p);
    virtual void PlayAds() {}
    virtual bool CheckShouldShowAds() { return false; }
    FIELDS_OF(engine::Component, ProgressBar)

protected:
    void onFirstFrame() override { startRoutine(run()); }
    void onDestroy() override { *IsLoading = false; }

private:
    engine::Routine run();
};

}
