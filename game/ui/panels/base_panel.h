#pragma once
#include "engine/audio/source.h"
#include "engine/ui/graphic.h"
#include "game/prelude.h"

namespace zr {

/// A panel that stands outside the popup stack: it grows out of a point and shrinks back into it, which ends it.
class BasePanel : public engine::Component {
public:
    ObjectRef container;  ///< what grows and shrinks
    ObjectRef maskLayer;  ///< keeps fingers off while it does
    ObjectRef maskLoadingLayer;
    Ref<engine::Graphic> closeBtn;
    engine::Handlers<> OnOpened;  ///< it begins to grow
    engine::Handlers<> OnClosed;  ///< it is about to end
    ObjectRef mOrigin;
    engine::Found<engine::UiRect> mRectTransform() const { return object()->rect(); }
    Ref<engine::AudioSource> mAudioSource() const { return get<engine::AudioSource>(); }

    void ChangeMask(bool isOpen, bool isShowLoading);
    void PlaySound(const std::string& clipName);  ///< dropped while another one plays
    /// Time 0 closes at once. A panel closes only once.
    void Close(float t, const Ref<engine::Curve>& curve);
    FIELDS_OF(engine::Component, container, maskLayer, maskLoadingLayer, closeBtn)

protected:
    void onFirstFrame() override { startRoutine(Start()); }
    virtual engine::Routine Start();
    virtual void OnOpenReady() {}
    virtual engine::Routine DoBtnActions();  ///< between the growing and the first tap
    engine::Routine Open(ObjectRef target, float t, Ref<engine::Curve> curve);
    /// The answer to the close button: a sound and a shake, then it closes.
    void closeByButton(float t, const Ref<engine::Curve>& curve);

private:
    engine::Routine close(ObjectRef target, float t, Ref<engine::Curve> curve);
    bool isClosing_ = false;
};

}
