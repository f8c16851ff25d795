/*
 * Moves a graphic along with the pointer and, when the drag ends, puts it against the closest edge
 * of its parent. The same snap is done once at the first frame.
 */
#include "game/foundation/effects/floating_graphic.h"

namespace TAMSOR::MODULE {

using engine::PointerKind;
using engine::Vec2;

void FloatingGraphic::onFirstFrame() {
    _canvas = object()->root()->get<engine::Canvas>();
    AdhereEdge();
}

bool FloatingGraphic::receives(PointerKind kind) const {
    return kind == PointerKind::PotentialDrag || kind == PointerKind::BeginDrag || kind == PointerKind::Drag ||
           kind == PointerKind::EndDrag;
}

void FloatingGraphic::onPointer(PointerKind kind, engine::PointerEvent& event) {
    if (kind == PointerKind::PotentialDrag && OnPotentialDrag) OnPotentialDrag(event);
    if (kind == PointerKind::EndDrag) AdhereEdge();
    if (kind != PointerKind::Drag || event.delta.length() < 1e-5f) return;
    engine::UiRect& rect = *object()->rect();
    // The pointer's delta is divided by the canvas scale: at a scale of 2, a drag of 10 moves the
    // graphic by 5.
    rect.setAnchoredPosition(rect.anchoredPosition() + event.delta / (_canvas ? _canvas->scaleFactor() : 1));
}

void FloatingGraphic::AdhereEdge() {
    const auto parent = object()->parent();
    if (!parent || !parent->rect()) return;
    // The sums take positions as counted from the parent's centre. In a parent of 200 by 100 with
    // no offsets, a graphic at (-70, 10) is 30 from the left edge and 40 from the top, so it goes
    // left.
    const Vec2 half = parent->rect()->size() / 2, at = object()->rect()->anchoredPosition();
    const bool left = at.x <= 0, down = at.y <= 0;
    const Vec2 aside{left ? offset.x - half.x : half.x + offset.z, at.y};
    const Vec2 upright{at.x, down ? offset.w - half.y : half.y + offset.y};
    // On a tie the side edge wins.
    if (std::abs(aside.x - at.x) <= std::abs(upright.y - at.y))
        startRoutine(Move(aside, left ? OnAdhereLeft : OnAdhereRight));
    else
        startRoutine(Move(upright, down ? OnAdhereDown : OnAdhereUp));
}

engine::Routine FloatingGraphic::Move(Vec2 target, Adhered callback) {
    co_await engine::nextFrame();
    object()->rect()->setAnchoredPosition(target);
    if (callback) callback(ObjectRef(object()));
}

}
