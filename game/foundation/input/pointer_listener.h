#pragma once
#include "engine/ui/pointer.h"
#include "game/prelude.h"

namespace zr {

/// Turns the pointer events on one object into lists of callbacks. Each gets the listener's own object and the event.
/// Switched off, it neither hears nor absorbs anything. For a tap: down, up, click.
class PointerListener : public engine::Component, public engine::PointerReceiver {
public:
    using Event = engine::Handlers<const ObjectRef&, engine::PointerEvent&>;
    Event OnClick, OnDown, OnEnter, OnExit, OnUp;
    Event OnDragging, OnBeginDragging, OnEndDragging, OnInitializePotentialDragging;
    engine::Handlers<> OnVestaClick;  ///< after `OnClick`

    bool receives(engine::PointerKind) const override { return true; }
    void onPointer(engine::PointerKind kind, engine::PointerEvent& event) override;
};

}
