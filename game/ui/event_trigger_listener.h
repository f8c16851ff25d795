/*
 * Gives an object the component that receives its pointer events, and lets code raise those events
 * itself. `Get` finds or adds the listener. The `On...` methods differ just in the kind they pass
 * on: all of them end in the inherited `onPointer`, with the caller's own event object.
 */
#pragma once
#include "game/foundation/event_trigger_listener.h"

namespace zr {

/// The listener behind the game's own clickable things. Most are bound through `GameUtil::AddClickEvent` and its
/// kind.
class EventTriggerListener final : public PointerListener {
public:
    // `go` must not be null. Even a caller that just wants to look leaves the component on the
    // object.
    static engine::Ref<EventTriggerListener> Get(const engine::Ref<engine::Object>& go) {  ///< added when absent
        return go->getOrAdd<EventTriggerListener>();
    }
    using VoidDelegate1 = Event::Item;

    // Events by code
    void OnPointerClick(engine::PointerEvent& event) { onPointer(engine::PointerKind::Click, event); }
    void OnPointerDown(engine::PointerEvent& event) { onPointer(engine::PointerKind::Down, event); }
    void OnPointerEnter(engine::PointerEvent& event) { onPointer(engine::PointerKind::Enter, event); }
    void OnPointerExit(engine::PointerEvent& event) { onPointer(engine::PointerKind::Exit, event); }
    void OnPointerUp(engine::PointerEvent& event) { onPointer(engine::PointerKind::Up, event); }
    void OnDrag(engine::PointerEvent& event) { onPointer(engine::PointerKind::Drag, event); }
    void OnBeginDrag(engine::PointerEvent& event) { onPointer(engine::PointerKind::BeginDrag, event); }
    void OnEndDrag(engine::PointerEvent& event) { onPointer(engine::PointerKind::EndDrag, event); }
    void OnInitializePotentialDrag(engine::PointerEvent& event) {
        onPointer(engine::PointerKind::PotentialDrag, event);
    }
};

}
