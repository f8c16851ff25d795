#pragma once
#include "game/prelude.h"
#include "game/shell/loading_scene.h"

namespace zr {

class ZRLaunchSceneScript;

/// The full reload: the page is loaded anew under a screen that looks like the launch. With clearing, all managers end
/// and the save that the player chose in the cloud takes the place of the present one.
class MiddleLoadingScene : public engine::Component {
public:
    static inline engine::Static<float> sLoadingWait{[] { return LoadingScene::kLoadingWait; }};
    static inline engine::Static<bool> IsLoading;
    /// The page to load. The launch chooses it, and later reloads go to the same one.
    static inline engine::Static<std::string> sNextScene{[] { return std::string("Main"); }};
    static inline engine::Static<std::string> sLastSceneKey;
    static inline engine::Static<bool> IsLaunchScene;  ///< from the start of the game until its first page
    static inline engine::Static<bool> sClearGameData{[] { return true; }};

    /// Dropped while another reload runs.
    static void GotoScene(float loadingWait, bool ClearGameData);

    Ref<engine::Image> logo;
    ObjectRef _EventSystem;
    FIELDS_OF(engine::Component, logo, _EventSystem)

protected:
    void onAwake() override;
    void onFirstFrame() override;

private:
    static engine::Routine Proload(Ref<MiddleLoadingScene> self);
    static engine::Routine ClearGameData(Ref<MiddleLoadingScene> self);
    static engine::Routine secondPhase(Ref<MiddleLoadingScene> self);
    void progressTo(float part);
    Ref<ZRLaunchSceneScript> mLaunchSceneScript;  // on the same object
    Ref<LoadingFadeBase> mLoadingFadeFunction;
    bool hasRestored_ = false;
};

}
