#pragma once
#include "engine/ui/graphic.h"
#include "engine/ui/pointer.h"
#include "game/prelude.h"

namespace zr {

/// A picture that is a switch: a tap turns it over.
class ToggleImage : public engine::Image, public engine::PointerReceiver {
public:
    std::function<void(bool)> OnValueChanged;  ///< after each change, also to the value it had
    Ref<engine::Sprite> OffSprite, OnSprite;
    bool IsOn() const { return _IsOn; }
    void IsOn(bool value);

    bool receives(engine::PointerKind kind) const override { return kind == engine::PointerKind::Click; }
    void onPointer(engine::PointerKind, engine::PointerEvent&) override { OnPointerClick(); }
    void OnPointerClick() { IsOn(!_IsOn); }
    void fields(engine::Fields& f) override {
        engine::Image::fields(f);
        f("IsOn", _IsOn)("OffSprite", OffSprite)("OnSprite", OnSprite);
    }

protected:
    void onEnable() override { refresh(); }
    void onFirstFrame() override { refresh(); }

private:
    void refresh() { setSprite(_IsOn ? OnSprite : OffSprite); }
    bool _IsOn = false;
};

}
