#pragma once
#include "game/state/events/event_dispatcher.h"

namespace zr {

/// All that a component listens to while it is enabled: one list for its coming and its going.
using Subscriptions = std::vector<std::pair<CommonEvent, EventListener>>;

inline void subscribe(const Subscriptions& all) {
    for (const auto& [event, listener] : all) EventDispatcher::getInstance()->addEventListener(event, listener);
}

inline void unsubscribe(const Subscriptions& all) {
    if (const auto bus = EventDispatcher::getInstance())  // null while the game ends
        for (const auto& [event, listener] : all) bus->removeEventListener(event, listener);
}

}
