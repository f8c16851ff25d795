#pragma once
#include "game/prelude.h"

namespace zr {

/// Follows the first touch for whoever drives it: `OnPress`, `OnDrag`, `OnClick` and `OnDoubleClick` answer messages of
/// these names. What is a double click is for the sender to say.
class UGUIEventDelegate : public engine::Component {
public:
    using EventParams = engine::Handlers<UGUIEventDelegate&>;
    EventParams OnTouchBegin, OnTouchEnd, OnMoving, OnDoubleTouch, OnSingleClick;

    // Design pixels; handlers read them from the sender
    engine::Vec2 PixelTouchBeginPos, PixelLastTouchPos;
    engine::Vec2 PixelOffsetPos;       ///< since the frame before
    engine::Vec2 PixelTotalOffsetPos;  ///< since the press

    void OnPress(bool isPressed);
    void OnDrag(engine::Vec2 delta);
    void OnClick() { OnSingleClick(*this); }
    void OnDoubleClick() { OnDoubleTouch(*this); }
    void fields(engine::Fields& f) override;

private:
    void follow();
};

}
