/*
 * Hands drag events on to a scroll view, which is looked up among the parents at awake time unless
 * one was already set. onPointer drops events while there is no view, so the handlers behind it
 * use the view unchecked. A drag runs through begin, drag and end. The flag that gates movement is
 * raised by begin and can be lowered by a drag step. The bar variant wraps the same path with a
 * fade.
 */
#include "game/ui/input/drag_scroll_rect.h"

namespace zr {

bool DragScrollRect::receives(engine::PointerKind kind) const {
    using enum engine::PointerKind;
    return kind == BeginDrag || kind == Drag || kind == EndDrag;
}

void DragScrollRect::onPointer(engine::PointerKind kind, engine::PointerEvent& event) {
    if (!scrollRect) return;
    switch (kind) {
        case engine::PointerKind::BeginDrag: return OnBeginDrag(event);
        case engine::PointerKind::Drag: return OnDrag(event);
        case engine::PointerKind::EndDrag: return OnEndDrag(event);
        default: return;
    }
}

void DragScrollRect::onAwake() {
    if (!scrollRect) scrollRect = getInParents<engine::ScrollView>(true);
}

void DragScrollRect::OnBeginDrag(const engine::PointerEvent& event) {
    dragEnabled_ = true;
    scrollRect->beginDrag(event);
}

void DragScrollRect::OnDrag(const engine::PointerEvent& event) {
    // A list that was switched off stays where it is until the next drag begins, even if it comes back before.
    dragEnabled_ = dragEnabled_ && scrollRect->isActiveAndEnabled() && isActiveAndEnabled();
    if (dragEnabled_) scrollRect->drag(event);
}

void DragScrollRect::OnEndDrag(const engine::PointerEvent& event) { scrollRect->endDrag(event); }

void DragScrollRectBar::OnBeginDrag(const engine::PointerEvent& event) {
    DragScrollRect::OnBeginDrag(event);
    if (!scrollbar) return;
    // A fade-out still running from the drag before would go on lowering the alpha that is set
    // next.
    engine::killTweensOf(scrollbar);
    scrollbar->alpha = 1;
}

void DragScrollRectBar::OnEndDrag(const engine::PointerEvent& event) {
    DragScrollRect::OnEndDrag(event);
    if (scrollbar) engine::alphaTo(scrollbar, 0, 0.1);
}

}
