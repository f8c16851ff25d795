#pragma once
#include "game/shell/loading_scene.h"

namespace zr {

class ZRLaunchSceneScript;

/// The full reload: the page is loaded anew under a screen that looks like the launch. With clearing, all managers end
/// and the save that the player chose in the cloud takes the place of the present one.
class MiddleLoadingScene : public engine::Component {
public:
    static inline engine::Static<float> sLoadingWait{[] { return 2.f; }};
    static inline engine::Static<bool> IsLoading;
    static inline engine::Static<std::string> sNextScene{[] { return std::string("Main"); }};  ///< kept for later ones
    static inline engine::Static<std::string> sLastSceneKey;
    static inline engine::Static<bool> IsLaunchScene;  ///< from the start of the game until its first page
    static inline engine::Static<bool> sClearGameData{[] { return true; }};

    /// Dropped while another reload runs.
    static void GotoScene(float loadingWait, bool ClearGameData);

    engine::Ref<engine::Image> logo;
    engine::Ref<engine::Object> _EventSystem;
    FIELDS_OF(engine::Component, logo, _EventSystem)

protected:
    void onAwake() override;
    void onFirstFrame() override;

private:
    static engine::Routine Proload(engine::Ref<MiddleLoadingScene> self);
    static engine::Routine ClearGameData(engine::Ref<MiddleLoadingScene> self);
    static engine::Routine secondPhase(engine::Ref<MiddleLoadingScene> self);
    void progressTo(float part);
    engine::Ref<ZRLaunchSceneScript> mLaunchSceneScript;  // on the same object
    engine::Ref<LoadingFadeBase> mLoadingFadeFunction;
};

}
