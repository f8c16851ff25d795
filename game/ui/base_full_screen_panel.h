#pragma once
#include "engine/audio/source.h"
#include "engine/draw/particles.h"
#include "engine/ui/canvas.h"

namespace zr {

/// A panel that fills the screen, whatever its shape, and fades in and out as a whole. Closing ends it.
class BaseFullScreenPanel : public engine::Component {
public:
    engine::Handlers<> OnBeginOpen, OnEndOpen, OnBeginClose, OnEndClose;
    engine::Ref<engine::Canvas> RootCanvas;
    engine::Ref<engine::CanvasScaler> RootCanvasScaler;
    engine::Ref<engine::CanvasGroup> ContainerCanvasGroup;
    engine::Ref<engine::Object> BgImgNode;   ///< grows on screens that are taller than the reference
    engine::Ref<engine::Object> EntityNode;  ///< shrinks on wider ones

    virtual void Open(bool withAnime);
    virtual void Close(bool withAnime);
    void LockTouch();  ///< may be nested
    void UnlockTouch();
    // For the next time only
    virtual void RegisterOnBeginOpen(std::function<void()> callback) { once(OnBeginOpen, std::move(callback)); }
    virtual void RegisterOnEndOpen(std::function<void()> callback) { once(OnEndOpen, std::move(callback)); }
    virtual void RegisterOnBeginClose(std::function<void()> callback) { once(OnBeginClose, std::move(callback)); }
    virtual void RegisterOnEndClose(std::function<void()> callback) { once(OnEndClose, std::move(callback)); }
    void PlaySound(const std::string& clipPath);  ///< in place of what plays
    engine::Ref<engine::ParticleSystem> LoadParticle(const std::string& particlePath,
                                                     const engine::Ref<engine::Object>& parent);
    FIELDS_OF(engine::Component, RootCanvas, RootCanvasScaler, ContainerCanvasGroup, BgImgNode, EntityNode)

protected:
    void onAwake() override;
    void onDestroy() override;

    // Of the panel that was made last: width by height, and how much the reference is wider than the screen
    static inline engine::Static<float> _mCurResolutionRatio, _mReferenceResolutionRatio, _mFitRatio;

private:
    static void once(engine::Handlers<>& event, std::function<void()> callback);
    void letTouchesIn(bool open);
    int _mLockCount = 0;
    engine::Ref<engine::AudioSource> _mAudioSource;
};

}
