#pragma once
#include "game/prelude.h"

namespace zr {

class ColliderEventChecker;

/// Callbacks of a thing in the world that has a collider. A press brings the click first, then down; up follows
/// wherever the finger is lifted. A collider knows no hovering and no dragging.
class ColliderEventTriggerListener : public engine::Component {
public:
    using Event = engine::Handlers<const ObjectRef&>;
    Event OnClick, OnDown, OnEnter, OnExit, OnUp, OnDragging;
    static engine::Static<Ref<ColliderEventChecker>> mChecker;  ///< ends with its scene; the next `Get` finds one

    static Ref<ColliderEventTriggerListener> Get(const ObjectRef& go);  ///< added when absent
    void FixedOnMouseUpAsButton() { OnClick(object()); }
    void FixedOnMouseDown() { OnDown(object()); }
    void FixedOnMouseUp() { OnUp(object()); }

private:
    static void InitChecker();
};

/// Finds the listener under the finger. One serves all.
class ColliderEventChecker : public engine::Component {
protected:
    void onFrame() override;

private:
    Ref<ColliderEventTriggerListener> mListener;  // the one that was pressed
};

}
