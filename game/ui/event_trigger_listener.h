#pragma once
#include "game/foundation/event_trigger_listener.h"

namespace zr {

/// The listener behind the game's own clickable things. Most are bound through `GameUtil::AddClickEvent` and its
/// kind.
class EventTriggerListener final : public PointerListener {
public:
    static engine::Ref<EventTriggerListener> Get(const engine::Ref<engine::Object>& go) {  ///< added when absent
        return go->getOrAdd<EventTriggerListener>();
    }
};

}
