#pragma once
#include "engine/ui/scroll_view.h"
#include "game/prelude.h"

namespace zr {

/// Passes drags that begin on its object on to a scroll view, so that an item can be tapped and still moves its list.
class DragScrollRect : public engine::Component, public engine::PointerReceiver {
public:
    Ref<engine::ScrollView> scrollRect;  ///< the nearest one above when nobody sets it
    void setScrollRect(const Ref<engine::ScrollView>& scrollView) { scrollRect = scrollView; }

    bool receives(engine::PointerKind kind) const override;
    void onPointer(engine::PointerKind kind, engine::PointerEvent& event) override;
    FIELDS_OF(engine::Component, scrollRect)

protected:
    void onAwake() override;
    virtual void OnBeginDrag(const engine::PointerEvent& event);
    virtual void OnDrag(const engine::PointerEvent& event);
    virtual void OnEndDrag(const engine::PointerEvent& event);

private:
    bool dragEnabled_ = true;
};

/// Sits on the scroll view itself and shows its bar only while somebody drags.
class DragScrollRectBar : public DragScrollRect {
public:
    Ref<engine::CanvasGroup> scrollbar;
    FIELDS_OF(DragScrollRect, scrollbar)

protected:
    void OnBeginDrag(const engine::PointerEvent& event) override;
    void OnEndDrag(const engine::PointerEvent& event) override;
};

}
