/*
 * Keeps pointer positions up to date and raises events with itself as the argument. A press fixes
 * the starting point; drags and the release measure from it through follow(), which runs before
 * the handlers so that they read fresh values.
 */
#include "game/ui/input/ugui_event_delegate.h"

#include "engine/ui/input.h"

namespace zr {

void UGUIEventDelegate::OnPress(bool isPressed) {
    if (!isPressed) {
        follow();
        return OnTouchEnd(*this);
    }
    PixelTouchBeginPos = PixelLastTouchPos = engine::input().position();
    OnTouchBegin(*this);
}

void UGUIEventDelegate::OnDrag(engine::Vec2) {
    follow();
    OnMoving(*this);
}

void UGUIEventDelegate::follow() {
    const auto& touches = engine::input().touches();
    // Without a touch the step is zero, while the total below still follows the pointer.
    PixelOffsetPos = touches.empty() ? engine::Vec2() : touches.front().delta;
    PixelLastTouchPos = engine::input().position();
    // Pressed at (100, 50) and now at (130, 40), the total is (30, -10).
    PixelTotalOffsetPos = PixelLastTouchPos - PixelTouchBeginPos;
}

void UGUIEventDelegate::fields(engine::Fields& f) {
    engine::Component::fields(f);
    f.message("OnPress", &UGUIEventDelegate::OnPress).message("OnDrag", &UGUIEventDelegate::OnDrag);
    f.message("OnClick", &UGUIEventDelegate::OnClick).message("OnDoubleClick", &UGUIEventDelegate::OnDoubleClick);
}

}
