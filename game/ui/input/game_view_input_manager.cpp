/*
 * Turns one polled pointer into messages for world objects. onFrame calls press, move and release,
 * which refresh one shared touch record before tell sends out a copy of it. A press starts a new
 * record and a release clears it, so the pressed object is known throughout the touch.
 */
#include "game/ui/input/game_view_input_manager.h"

#include "engine/ui/collider.h"
#include "engine/ui/input.h"
#include "game/ui/input/input_tool.h"

namespace zr {

void GameViewInputManager::onFirstFrame() {
    if (!raycastCamera) raycastCamera = engine::Camera::main();
}

void GameViewInputManager::onFrame() {
    const engine::Input& input = engine::input();
    // Such frames are skipped whole, and isDown_ keeps its value across them.
    if (!raycastCamera || input.touches().size() > 1 || (isCheckOnUGUI && InputTool::CheckMouseOnUI())) return;
    if (input.pressed()) {
        isDown_ = true;
        press();
    } else if (isDown_ && input.released()) {
        isDown_ = false;
        release();
    }
    if (isDown_ && input.held()) move();
}

void GameViewInputManager::press() {
    pressTime_ = engine::clock().realSeconds;
    touch_ = {};
    touch_.pressPosition = touch_.position = pointer();
    touch_.pressObject = objectAt(touch_.position);
    if (touch_.pressObject) tell("OnDown");
}

void GameViewInputManager::move() {
    const engine::Vec3 now = pointer();
    touch_.delta = now - touch_.position;
    touch_.position = now;
    touch_.pointerOnObject = objectAt(now);
    tell("OnMove");
}

void GameViewInputManager::release() {
    touch_.position = pointer();
    touch_.pointerOnObject = objectAt(touch_.position);
    const bool isQuick = engine::clock().realSeconds - pressTime_ < clickDelta;
    // With a clickDelta of 0.5, a press of 0.3 seconds can be a click and one of exactly 0.5
    // cannot. Two empty places compare equal as well, which gives OnClickNone.
    if (isQuick && touch_.pointerOnObject == touch_.pressObject) tell(touch_.pressObject ? "OnClick" : "OnClickNone");
    tell("OnUp");
    touch_ = {};
}

engine::Vec3 GameViewInputManager::pointer() const { return raycastCamera->screenToWorld(engine::input().position()); }

ObjectRef GameViewInputManager::objectAt(engine::Vec3 world) const {
    const auto found = engine::collidersAlong(world.xy(), {}, layerMask);
    return found.empty() ? nullptr : ObjectRef(found.front()->object());
}

void GameViewInputManager::tell(std::string_view message) const {
    const TouchEvent touch = touch_;  // a receiver may end this component
    if (messageReceiver) {
        messageReceiver->send(message, touch);
        return;
    }
    if (touch.pointerOnObject) touch.pointerOnObject->send(message, touch);
    // During OnDown pointerOnObject is still empty, so the message goes out here. After a slide
    // from A to B both hear of it, B first; while the finger is still on A, the comparison keeps A
    // from hearing it twice.
    if (touch.pressObject && touch.pressObject != touch.pointerOnObject) touch.pressObject->send(message, touch);
}

}
