/*
 * Fits a panel to the shape of the screen when it awakes, then runs it from opening to its end. It
 * starts out invisible and closed to touches; Open fades it in and lets touches in once that is
 * done, while Close shuts them out at once, fades and destroys the object. Events are raised at
 * the beginning and end of both. Touch locks are counted, so that they can nest.
 */
#include "game/ui/panels/base_full_screen_panel.h"

#include "engine/draw/screen.h"
#include "engine/scene/template.h"

namespace zr {

void BaseFullScreenPanel::onAwake() {
    const float screen = engine::screen().aspect();
    const float reference = RootCanvasScaler->reference.x / RootCanvasScaler->reference.y;
    *_mCurResolutionRatio = screen;
    *_mReferenceResolutionRatio = reference;
    *_mFitRatio = reference / screen;
    // A reference of 1.6 on a screen of 2.0 gives a ratio of 0.8, and the content shrinks to fit
    // the height. On a screen of 1.28 the ratio is 1.25, and the background grows instead. Equal
    // shapes change nothing.
    if (screen > reference && EntityNode) EntityNode->setLocalScale(EntityNode->localScale() * *_mFitRatio);
    if (screen < reference && BgImgNode) BgImgNode->setLocalScale(BgImgNode->localScale() * *_mFitRatio);
    ContainerCanvasGroup->alpha = 0;
    letTouchesIn(false);
    _mAudioSource = get<engine::AudioSource>();
}

void BaseFullScreenPanel::onDestroy() {
    // The fades call back into this panel when they complete, so none may outlast it.
    engine::killTweensOf(ContainerCanvasGroup);
    engine::killTweensOf(ObjectRef(object()));
}

void BaseFullScreenPanel::letTouchesIn(bool open) {
    ContainerCanvasGroup->interactable = ContainerCanvasGroup->blocksRaycasts = open;
}

void BaseFullScreenPanel::Open(bool withAnime) {
    OnBeginOpen();
    auto end = [this] {
        letTouchesIn(true);
        OnEndOpen();
    };
    ContainerCanvasGroup->alpha = withAnime ? 0 : 1;
    // Without a fade the panel is usable, and OnEndOpen has been raised, before this call returns.
    if (!withAnime) return end();
    PlaySound("popup");
    letTouchesIn(false);
    engine::alphaTo(ContainerCanvasGroup, 1, 0.5).owner(this).onComplete(end);
}

void BaseFullScreenPanel::Close(bool withAnime) {
    OnBeginClose();
    letTouchesIn(false);
    auto end = [this] {
        // Raised before the object is destroyed, so handlers still find the panel in place.
        OnEndClose();
        engine::destroy(object());
    };
    if (!withAnime) {
        ContainerCanvasGroup->alpha = 0;
        return end();
    }
    PlaySound("close");
    engine::alphaTo(ContainerCanvasGroup, 0, 0.5).owner(this).onComplete(end);
}

void BaseFullScreenPanel::LockTouch() {
    ++_mLockCount;
    letTouchesIn(false);
}

void BaseFullScreenPanel::UnlockTouch() {
    // After two locks, the first unlock leaves touches shut out and the second lets them in. An
    // unlock without a lock keeps the count at 0, so it cannot cancel a later lock.
    _mLockCount = std::max(0, _mLockCount - 1);
    if (_mLockCount == 0) letTouchesIn(true);
}

void BaseFullScreenPanel::once(engine::Handlers<>& event, Callback callback) {
    event.add([callback = std::move(callback)]() mutable {
        // The callback is taken out before it runs, so raising the event again, even from inside
        // the callback, does not call it twice.
        if (const auto call = std::exchange(callback, nullptr)) call();
    });
}

void BaseFullScreenPanel::PlaySound(const std::string& clipPath) {
    if (!_mAudioSource) return;
    if (_mAudioSource->clip()) engine::resources().unload(_mAudioSource->clip());
    _mAudioSource->setClip(engine::load<engine::SoundClip>(clipPath));
    _mAudioSource->play();
}

Ref<engine::ParticleSystem> BaseFullScreenPanel::LoadParticle(const std::string& particlePath,
                                                              const ObjectRef& parent) {
    const auto made = engine::load<engine::Template>(particlePath);
    if (!made) return nullptr;
    // With a ratio of 1.25 the scale is cut to 0.8 of its value, which cancels the growth when the
    // parent lies inside the background.
    const auto particles = engine::instantiate(made, parent)->get<engine::ParticleSystem>();
    // On tall screens the background around it has grown.
    if (particles && *_mCurResolutionRatio < *_mReferenceResolutionRatio)
        particles->object()->setLocalScale(particles->object()->localScale() / *_mFitRatio);
    return particles;
}

}
