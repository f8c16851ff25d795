/*
 * Attaches, finds and removes the panel listener of an object, and sets its down and up handlers
 * in one call.
 */
#include "game/foundation/input/event_trigger_listener.h"

namespace TAMSOR::MODULE {

Ref<EventTriggerListener> EventTriggerListener::Get(const ObjectRef& go) {
    return go->getOrAdd<EventTriggerListener>();
}

void EventTriggerListener::Remove(const ObjectRef& go) {
    // An object without this listener is left as it is.
    if (const auto listener = go->get<EventTriggerListener>()) engine::destroy(Ref<engine::Component>(listener));
}

void EventTriggerListener::Remove(const Ref<engine::Component>& graphic) { Remove(ObjectRef(graphic->object())); }

void EventTriggerListener::SetCommonClick(Event::Item onPointDown, Event::Item onPointUp) {
    OnDown = std::move(onPointDown);
    OnUp = std::move(onPointUp);
}

}
