#pragma once
#include "engine/ui/pointer.h"
#include "game/prelude.h"

namespace zr {

/// Hears touches of an object in the world. The object needs a 2D collider; positions are world units.
class WorldTouchListener : public engine::Component {
public:
    using KPVoidDelegate = engine::Handlers<const ObjectRef&, engine::PointerEvent&>;
    bool touchenable = true;  ///< off: the touch is still taken, but nobody hears of it
    KPVoidDelegate OnClick, OnBegin, OnMove, OnEnd;

    void OnPointerClick(engine::PointerEvent& eventData) { tell(OnClick, eventData); }
    void OnPointerBegin(engine::PointerEvent& eventData) { tell(OnBegin, eventData); }
    void OnPointerMove(engine::PointerEvent& eventData) { tell(OnMove, eventData); }
    void OnPointerEnd(engine::PointerEvent& eventData) { tell(OnEnd, eventData); }
    FIELDS_OF(engine::Component, touchenable)

private:
    void tell(const KPVoidDelegate& event, engine::PointerEvent& eventData) {
        if (touchenable) event(ObjectRef(object()), eventData);
    }
};

/// Follows the primary pointer: begin, moves, end, and a click when it stayed near.
class CustomEventTriggerListener final : public WorldTouchListener {
public:
    static Ref<CustomEventTriggerListener> Get(const ObjectRef& go) {
        return go ? go->getOrAdd<CustomEventTriggerListener>() : nullptr;
    }
};

/// Hears the begin of every finger's touch, and nothing else.
class CustomMultiTouchEventTriggerListener final : public WorldTouchListener {
public:
    static Ref<CustomMultiTouchEventTriggerListener> Get(const ObjectRef& go) {
        return go ? go->getOrAdd<CustomMultiTouchEventTriggerListener>() : nullptr;
    }
};

}
