#pragma once
#include "engine/ui/canvas.h"
#include "engine/ui/pointer.h"
#include "game/prelude.h"

namespace TAMSOR::MODULE {

/// Can be dragged about, and sticks to the nearest edge of its parent when it is let go.
class FloatingGraphic : public engine::Component, public engine::PointerReceiver {
public:
    using Adhered = std::function<void(const ObjectRef&)>;
    Adhered OnAdhereLeft, OnAdhereRight, OnAdhereUp, OnAdhereDown;
    std::function<void(engine::PointerEvent&)> OnPotentialDrag;
    engine::Vec4 offset;  ///< from the left, top, right and bottom edge
    FIELDS_OF(engine::Component, offset)

    void AdhereEdge();
    bool receives(engine::PointerKind kind) const override;
    void onPointer(engine::PointerKind kind, engine::PointerEvent& event) override;

protected:
    void onFirstFrame() override;

private:
    engine::Routine Move(engine::Vec2 target, Adhered callback);
    Ref<engine::Canvas> _canvas;
};

}
