/*
 * Hands each pointer event to the callback list of its kind, and lets callers fetch, fill and
 * remove the listener on an object. An event whose list is empty still arrives here and has no
 * effect.
 */
#include "game/foundation/event_trigger_listener.h"

namespace zr {

void PointerListener::onPointer(engine::PointerKind kind, engine::PointerEvent& event) {
    const engine::Ref<engine::Object> self = object();
    switch (kind) {
        case engine::PointerKind::Click:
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

namespace TAMSOR::MODULE {

// The object must exist; there is no check here or in `Remove`.
engine::Ref<EventTriggerListener> EventTriggerListener::Get(const engine::Ref<engine::Object>& go) {
    return go->getOrAdd<EventTriggerListener>();
}

void EventTriggerListener::Remove(const engine::Ref<engine::Object>& go) {
    // Looks for this type only, so a plain `PointerListener` on the same object stays. The
    // callbacks go with the removed listener.
    if (const auto listener = go->get<EventTriggerListener>())
        engine::destroy(engine::Ref<engine::Component>(listener));
}

void EventTriggerListener::Remove(const engine::Ref<engine::Component>& graphic) {
    Remove(engine::Ref<engine::Object>(graphic->object()));
}

void EventTriggerListener::SetCommonClick(Event::Item onPointDown, Event::Item onPointUp) {
    // Clicks and drags keep their callbacks.
    OnDown = std::move(onPointDown);
    OnUp = std::move(onPointUp);
}

}
