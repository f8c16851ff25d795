/*
 * Passes presses and releases on colliders to their listeners. Get() attaches a listener to an
 * object and makes sure a checker exists. On a press the checker hit-tests and keeps the listener
 * it finds in mListener, so the release goes to that one wherever the pointer is by then.
 */
#include "game/ui/input/collider_event_trigger_listener.h"

#include "engine/draw/camera.h"
#include "engine/ui/collider.h"
#include "engine/ui/input.h"
#include "game/ui/input/input_tool.h"

namespace zr {

engine::Static<Ref<ColliderEventChecker>> ColliderEventTriggerListener::mChecker;

Ref<ColliderEventTriggerListener> ColliderEventTriggerListener::Get(const ObjectRef& go) {
    InitChecker();
    return go->getOrAdd<ColliderEventTriggerListener>();
}

void ColliderEventTriggerListener::InitChecker() {
    if (!*mChecker) *mChecker = engine::findFirst<ColliderEventChecker>();
    if (!*mChecker) *mChecker = engine::create("Checker")->add<ColliderEventChecker>();
}

void ColliderEventChecker::onFrame() {
    const auto camera = engine::Camera::main();
    if (engine::input().pressed() && !InputTool::CheckMouseOnUI()) {
        if (!camera) return;
        for (const auto& hit : engine::collidersAlong(camera->screenToWorld(engine::input().position()).xy())) {
            mListener = hit->get<ColliderEventTriggerListener>();
            if (!mListener) continue;  // what nobody listens to hides nothing
            const auto pressed = mListener;
            pressed->FixedOnMouseUpAsButton();
            // Tested again because the call before it may have destroyed the listener.
            if (pressed) pressed->FixedOnMouseDown();
            break;
        }
    } else if (engine::input().released() && mListener) {
        // mListener is emptied before the call, so the handler already sees no pressed listener
        // and a further release does nothing.
        std::exchange(mListener, nullptr)->FixedOnMouseUp();
    }
}

}
