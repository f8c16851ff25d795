#include "game/state/events/event_dispatcher.h"

namespace zr {

void EventDispatcher::addEventListener(CommonEvent event, EventListener listener) {
    auto& listeners = OnEventDispatcherDelegate[event];
    listeners.remove(listener);
    listeners.add(std::move(listener));
}

void EventDispatcher::removeEventListener(CommonEvent event, const EventListener& listener) {
    if (auto found = OnEventDispatcherDelegate.find(event); found != OnEventDispatcherDelegate.end())
        found->second.remove(listener);
}

void EventDispatcher::dispatchEvent(CommonEvent event, const engine::Any& argument) {
    if (auto found = OnEventDispatcherDelegate.find(event); found != OnEventDispatcherDelegate.end())
        found->second(argument);
}

void dispatch(CommonEvent event, const engine::Any& argument) {
    if (const auto bus = EventDispatcher::getInstance()) bus->dispatchEvent(event, argument);
}

}
