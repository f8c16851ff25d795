#pragma once
#include "game/prelude.h"

namespace engine {
class Image;
class Text;
}

namespace zr {

/// Lets a loading screen animate its own appearance.
class LoadingFadeBase : public engine::Component {
public:
    virtual void Init() {}
    virtual void FadeIn(const Callback& done) = 0;
    virtual void FadeOut(const Callback& done) = 0;
};

/// Shows and hides the screen at once.
class LoadingFade : public LoadingFadeBase {
public:
    void FadeIn(const Callback& done) override;
    void FadeOut(const Callback& done) override;
};

/// The way from one page to another: a screen above both, from before the old one ends until the new one stands.
///
///     LoadingScene::GotoScene("Main");
class LoadingScene : public engine::Component {
public:
    static constexpr float kLoadingWait = 2;       ///< seconds that a switch takes at least: the tip can be read
    static inline engine::Static<bool> IsLoading;  ///< pages wait for its end
    static inline engine::Static<float> sLoadingWait{[] { return kLoadingWait; }};
    static inline engine::Static<std::string> sNextScene, sLastSceneKey;

    /// Dropped while another switch runs.
    static void GotoScene(const std::string& toSceneKey, const std::string& loadingSceneName = "loading",
                          float loadingWait = kLoadingWait);

    ObjectRef content, huaweiContent, logo, HealthNoticeGo;
    Ref<engine::Image> _loadingProgress;
    Ref<engine::Text> tipTitle, tipDes, _loading;
    FIELDS_OF(engine::Component, content, huaweiContent, logo, HealthNoticeGo, _loadingProgress, tipTitle, tipDes,
              _loading)

    void RefreshLoading(float progress);  ///< 0 to 100

protected:
    void onAwake() override;
    void onFirstFrame() override;

private:
    static engine::Routine Proload(Ref<LoadingScene> self);
    static engine::Routine DoProgress(Ref<LoadingScene> self, std::shared_ptr<bool> isDoneProgress);
    void DOValue(float value);
    void showPicture();
    Ref<LoadingFadeBase> mLoadingFadeFunction;
};

/// The line with a tip, another one every three seconds; goes on where it stopped, over restarts.
class LoadingTipContentController : public engine::Component {
protected:
    void onAwake() override;

private:
    void switchTip();
};

/// Cleans up in an empty scene.
class LoadingBlankScene : public engine::Component {
protected:
    void onAwake() override { engine::resources().freeUnused(); }
};

/// "Loading 55%"
std::string loadingText(float progress);
// What every change of pages does to the page that is left
void leavePage();    ///< it hears no more pointers, and what the player did is saved
void silencePage();  ///< its sounds and actions end

}
