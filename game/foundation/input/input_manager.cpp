/*
 * Turns raw input into events for things in the world. Each frame `InputManager` checks that
 * camera, event system and touch are available and that no canvas has the pointer, then runs one
 * of press, move or release. The press fixes the listener, and later moves and the end go to that
 * one even if the pointer leaves its collider. `InputMultiTouchManager` keeps no such course and
 * reports only where fingers go down.
 */
#include "game/foundation/input/input_manager.h"

#include "engine/draw/camera.h"
#include "engine/ui/collider.h"
#include "engine/ui/input.h"
#include "game/foundation/effects/mouse_effect.h"
#include "game/shell/p_base.h"
#include "game/ui/input/input_tool.h"

namespace zr {

namespace {

engine::Static<bool> s_IsTouchEnable([] { return true; });

// Searches only for what is still empty, and fails until both a camera and an event system exist.
bool lookUp(Ref<engine::Camera>& camera, Ref<engine::EventSystem>& events) {
    if (!camera) camera = engine::Camera::main();
    if (!events)
        if (const auto object = engine::find("EventSystem")) events = object->get<engine::EventSystem>();
    return camera && events;
}

// True means that some collider was hit, not that anybody listens on it, so callers still test for
// the listener. On failure `collider` is null.
template <class Listener>
bool colliderUnder(engine::Vec3 screen, Ref<engine::Collider2D>& collider) {
    collider = nullptr;
    const auto camera = engine::Camera::main();
    if (!camera) return false;
    const auto hits = engine::collidersAlong(camera->screenToWorld(screen.xy()).xy());
    if (hits.empty()) return false;
    const auto heard = std::ranges::find_if(hits, [](auto& hit) { return bool(hit->template get<Listener>()); });
    collider = heard == hits.end() ? hits.front() : *heard;
    return true;
}

engine::PointerEvent recordAt(engine::Vec3 world) {
    engine::PointerEvent record;
    record.position = world.xy();
    return record;
}

}

void InputManager::SetTouchEnable(bool isEnable) {
    PBase::SetSceneTouchEnable(isEnable);
    *s_IsTouchEnable = isEnable;
}

bool InputManager::GetTouchEnable() { return *s_IsTouchEnable; }

bool InputManager::TryRayCastCollider(engine::Vec3 screen, Ref<engine::Collider2D>& collider) {
    return colliderUnder<CustomEventTriggerListener>(screen, collider);
}

bool InputManager::CheckMouseOnUI() {
    if (engine::input().pressed() && engine::isPointerOverUi()) isOnGUGI = true;
    // The release is tested last, so the frame of the release already answers false.
    if (engine::input().released()) isOnGUGI = false;
    return isOnGUGI;
}

void InputManager::onFrame() {
    const engine::Input& input = engine::input();
    // Done before the early returns, so a press that is not handled cannot leave moves going to
    // the listener of the last one.
    if (input.pressed()) _CustomEventTriggerListener = nullptr;  // also when the press is on a canvas
    if (!lookUp(camera, mEventSystem) || !GetTouchEnable()) return;
    if (!input.pressed() && !input.held() && !input.released()) return;
    if (InputTool::CheckMouseOnUI()) return;
    if (input.pressed())
        press();
    else if (input.released())
        release();
    else if (input.held())
        move();
}

void InputManager::press() {
    // Without a listener the press is dropped here, and `release` later treats it as a tap on
    // nothing.
    if (!TryRayCastCollider(engine::input().position(), _mCollider)) return;
    const auto listener = _mCollider->get<CustomEventTriggerListener>();
    if (!listener) return;
    _CustomEventTriggerListener = listener;
    _mBeginPos = _mLastPos = camera->screenToWorld(engine::input().position());
    _mPointerEventData = recordAt(_mBeginPos);
    listener->OnPointerBegin(_mPointerEventData);
}

void InputManager::move() {
    if (!_mCollider || !_CustomEventTriggerListener) return;
    const engine::Vec3 world = camera->screenToWorld(engine::input().position());
    // A pointer at rest sends no moves. The distance is taken from the last reported point.
    if ((world - _mLastPos).length() < 1e-5f) return;
    _mLastPos = world;
    _mPointerEventData.position = world.xy();
    _CustomEventTriggerListener->OnPointerMove(_mPointerEventData);
}

void InputManager::release() {
    // Both are emptied before any callback runs, so a callback finds no press in progress.
    const auto listener = std::exchange(_CustomEventTriggerListener, nullptr);
    const auto collider = std::exchange(_mCollider, nullptr);
    if (!collider || !listener) return click();
    const engine::Vec3 world = camera->screenToWorld(engine::input().position());
    _mPointerEventData.position = world.xy();
    listener->OnPointerEnd(_mPointerEventData);
    // The listener is tested again because its end callback may have removed it. Only begin and
    // end points count: 0.3 to the side and 0.3 up is about 0.42 and clicks, 0.5 and 0.5 is about
    // 0.71 and does not.
    if (listener && (world - _mBeginPos).length() <= _mDistanceForClick) listener->OnPointerClick(_mPointerEventData);
}

void InputManager::click() {
    // Sought at the first tap on nothing and kept; while none is found, each such tap searches
    // again.
    if (!mouseEffect) mouseEffect = engine::findFirst<MouseEffect>();
    if (mouseEffect) mouseEffect->PlayClickParticle();
}

Once<> touchOff(engine::Component* page) {
    InputManager::SetTouchEnable(false);
    return {page, touchOn};
}

bool InputMultiTouchManager::TryRayCastCollider(engine::Vec3 screen, Ref<engine::Collider2D>& collider) {
    return colliderUnder<CustomMultiTouchEventTriggerListener>(screen, collider);
}

void InputMultiTouchManager::onFrame() {
    if (!lookUp(camera, mEventSystem)) return;
    // Walks over a copy, so callbacks cannot disturb the loop by changing the list of touches.
    for (const engine::Touch& touch : std::vector(engine::input().touches())) {
        if (touch.phase != engine::TouchPhase::Began) continue;
        // Ends the whole loop, so fingers later in the list are not looked at, whereas a finger
        // that hits nothing is merely skipped.
        if (engine::EventSystem::current() && !engine::uiAt(touch.position).empty()) return;
        Ref<engine::Collider2D> collider;
        if (!TryRayCastCollider(touch.position, collider)) continue;
        const auto listener = collider->get<CustomMultiTouchEventTriggerListener>();
        if (!listener) continue;
        _CustomEventTriggerListener = listener;
        auto record = recordAt(camera->screenToWorld(touch.position));
        listener->OnPointerBegin(record);
    }
}

}
