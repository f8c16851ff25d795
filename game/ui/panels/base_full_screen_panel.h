#pragma once
#include "engine/audio/source.h"
#include "engine/draw/particles.h"
#include "engine/ui/canvas.h"
#include "game/prelude.h"

namespace zr {

/// A panel that fills the screen, whatever its shape, and fades in and out as a whole. Closing ends it.
class BaseFullScreenPanel : public engine::Component {
public:
    engine::Handlers<> OnBeginOpen, OnEndOpen, OnBeginClose, OnEndClose;
    Ref<engine::Canvas> RootCanvas;
    Ref<engine::CanvasScaler> RootCanvasScaler;
    Ref<engine::CanvasGroup> ContainerCanvasGroup;
    ObjectRef BgImgNode;   ///< grows on screens that are taller than the reference
    ObjectRef EntityNode;  ///< shrinks on wider ones

    virtual void Open(bool withAnime);
    virtual void Close(bool withAnime);
    void LockTouch();  ///< may be nested
    void UnlockTouch();
    // For the next time only
    virtual void RegisterOnBeginOpen(Callback callback) { once(OnBeginOpen, std::move(callback)); }
    virtual void RegisterOnEndOpen(Callback callback) { once(OnEndOpen, std::move(callback)); }
    virtual void RegisterOnBeginClose(Callback callback) { once(OnBeginClose, std::move(callback)); }
    virtual void RegisterOnEndClose(Callback callback) { once(OnEndClose, std::move(callback)); }
    void PlaySound(const std::string& clipPath);  ///< in place of what plays
    Ref<engine::ParticleSystem> LoadParticle(const std::string& particlePath, const ObjectRef& parent);
    FIELDS_OF(engine::Component, RootCanvas, RootCanvasScaler, ContainerCanvasGroup, BgImgNode, EntityNode)

protected:
    void onAwake() override;
    void onDestroy() override;

    // Of the panel that was made last: width by height, and how much the reference is wider than the screen
    static inline engine::Static<float> _mCurResolutionRatio, _mReferenceResolutionRatio, _mFitRatio;

private:
    static void once(engine::Handlers<>& event, Callback callback);
    void letTouchesIn(bool open);
    int _mLockCount = 0;
    Ref<engine::AudioSource> _mAudioSource;
};

}
