/*
 * Hands each kind of pointer event to its own list of callbacks, together with the listener's
 * object.
 */
#include "game/foundation/input/pointer_listener.h"

namespace zr {

void PointerListener::onPointer(engine::PointerKind kind, engine::PointerEvent& event) {
    // A local reference, so the object can still be passed on while callbacks run.
    const ObjectRef self = object();
    switch (kind) {
        case engine::PointerKind::Click:
            // The order is fixed: `OnVestaClick` gets no arguments and runs once the `OnClick`
            // callbacks are through.
            OnClick(self, event);
            OnVestaClick();
            break;
        case engine::PointerKind::Down: OnDown(self, event); break;
        case engine::PointerKind::Up: OnUp(self, event); break;
        case engine::PointerKind::Enter: OnEnter(self, event); break;
        case engine::PointerKind::Exit: OnExit(self, event); break;
        case engine::PointerKind::Drag: OnDragging(self, event); break;
        case engine::PointerKind::BeginDrag: OnBeginDragging(self, event); break;
        case engine::PointerKind::EndDrag: OnEndDragging(self, event); break;
        case engine::PointerKind::PotentialDrag: OnInitializePotentialDragging(self, event); break;
    }
}

}
