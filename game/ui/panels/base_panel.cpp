/*
 * Runs a pop-up panel through routines. Open grows the container from nothing under a mask and
 * lifts the mask after the button actions; close shrinks it again and destroys the object. Start
 * connects the close button, whose click passes through closeByButton to Close. Both look at one
 * closing flag, so repeated requests start a single closing routine.
 */
#include "game/ui/panels/base_panel.h"

#include "game/foundation/input/event_trigger_listener.h"
#include "game/foundation/input/pointer_listener.h"

namespace zr {

namespace {
// A curve without keys is treated like no curve at all.
Ref<engine::Curve> withKeys(const Ref<engine::Curve>& curve) { return curve && !curve->keys.empty() ? curve : nullptr; }
}

engine::Routine BasePanel::Start() {
    if (closeBtn)
        TAMSOR::MODULE::EventTriggerListener::Get(closeBtn->object())->OnClick =
            [this](const ObjectRef&, engine::PointerEvent&) { closeByButton(0.2f, nullptr); };
    co_await engine::nextFrame();
}

engine::Routine BasePanel::DoBtnActions() { co_await engine::nextFrame(); }

void BasePanel::ChangeMask(bool isOpen, bool isShowLoading) {
    if (maskLayer) maskLayer->setActive(isOpen);
    if (maskLoadingLayer) maskLoadingLayer->setActive(isShowLoading);
}

void BasePanel::PlaySound(const std::string& clipName) {
    const auto source = mAudioSource();
    // A sound in progress is not cut off. After a click on the close button, the sound that
    // close() asks for is therefore dropped while the button's own is still playing.
    if (!source || source->isPlaying()) return;
    if (source->clip()) engine::resources().unload(source->clip());
    source->setClip(engine::load<engine::SoundClip>(clipName));
    source->play();
}

void BasePanel::closeByButton(float t, const Ref<engine::Curve>& curve) {
    // The flag is tested here but set in Close, so further clicks bring neither sound nor shake.
    if (isClosing_) return;
    PlaySound("close");
    engine::killTweensOf(closeBtn->object());
    engine::shakeScale(closeBtn->object(), 0.3, {1.1f, 1.1f, 1.1f}, 2, 0);
    Close(t, curve);
}

void BasePanel::Close(float t, const Ref<engine::Curve>& curve) {
    // Reads the old flag and sets it in one step, so the first call starts the routine and later
    // ones do nothing.
    if (!std::exchange(isClosing_, true)) startRoutine(close(mOrigin, t, curve));
}

engine::Routine BasePanel::Open(ObjectRef target, float t, Ref<engine::Curve> curve) {
    ChangeMask(true, false);
    // Set before the wait for the next frame, so that the container does not show at full size
    // meanwhile.
    container->setLocalScale(0);
    if (target) {
        object()->setPosition(target->position());
        engine::anchorTo(object(), {0, 20}, 0.5);
    }
    co_await engine::nextFrame();
    OnOpened();
    PlaySound("popup");
    co_await engine::scaleTo(container, 1, t).ease(engine::Ease::OutBack).ease(withKeys(curve));
    // Awaited with the mask still up; it is lifted after OnOpenReady.
    co_await DoBtnActions();
    OnOpenReady();
    ChangeMask(false, false);
}

engine::Routine BasePanel::close(ObjectRef target, float t, Ref<engine::Curve> curve) {
    PlaySound("popup");
    // With a t of 0 the panel ends without mask or animation, but OnClosed is still called.
    if (t > 0) {
        ChangeMask(true, false);
        // Not awaited, so the move runs alongside the shrinking, for the same time.
        if (target) engine::moveTo(container, target->position(), t);
        co_await engine::scaleTo(container, 0, t).ease(withKeys(curve));
    }
    OnClosed();
    engine::destroy(object());
}

}
