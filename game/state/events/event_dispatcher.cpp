#include "game/state/events/event_dispatcher.h"

#include "game/state/util.h"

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

int ReadValue<int>::from(const engine::Any& argument) {
    return argument.isText() ? Util::toId(argument.get<std::string>()) : argument.get<int>();
}

void subscribe(const Subscriptions& all) {
    if (const auto bus = EventDispatcher::getInstance())  // null while the game ends
        for (const auto& [event, listener] : all) bus->addEventListener(event, listener);
}

void unsubscribe(const Subscriptions& all) {
    if (const auto bus = EventDispatcher::getInstance())
        for (const auto& [event, listener] : all) bus->removeEventListener(event, listener);
}

}
