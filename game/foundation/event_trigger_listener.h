#pragma once
#include "engine/engine.h"
#include "engine/ui/pointer.h"

namespace zr {

/// Turns the pointer events on one object into lists of callbacks. Each gets the listener's own object and the event.
/// Switched off, it neither hears nor absorbs anything. For a tap: down, up, click.
class PointerListener : public engine::Component, public engine::PointerReceiver {
public:
    using Event = engine::Handlers<const engine::Ref<engine::Object>&, engine::PointerEvent&>;
    Event OnClick, OnDown, OnEnter, OnExit, OnUp;
    Event OnDragging, OnBeginDragging, OnEndDragging, OnInitializePotentialDragging;
    engine::Handlers<> OnVestaClick;  ///< after `OnClick`

    bool receives(engine::PointerKind) const override { return true; }
    void onPointer(engine::PointerKind kind, engine::PointerEvent& event) override;
};

}

namespace TAMSOR::MODULE {

/// The listener of the library's panels and settings pages. It may sit beside the game's own on one object.
class EventTriggerListener final : public zr::PointerListener {
public:
    static engine::Ref<EventTriggerListener> Get(const engine::Ref<engine::Object>& go);  ///< added when absent
    static void Remove(const engine::Ref<engine::Object>& go);
    static void Remove(const engine::Ref<engine::Component>& graphic);
    void SetCommonClick(Event::Item onPointDown, Event::Item onPointUp);  ///< in place of all others for down and up
};

}
