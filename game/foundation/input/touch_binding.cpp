/*
 * Binds callbacks to objects in three ways: through an `EventTriggerListener`, through the
 * engine's own button, or through `DragManager`, which takes over after the press. Bindings add to
 * what is already there, so binding twice calls twice; `ClearClick` takes them away. The enable
 * switch belongs to the whole component, so the last call decides for earlier bindings as well. A
 * null object is ignored.
 */
#include "game/foundation/input/touch_binding.h"

#include "engine/ui/controls.h"
#include "game/foundation/input/custom_event_trigger_listener.h"
#include "game/foundation/util/data_manager.h"
#include "game/sound/sound_manager.h"

namespace zr {

namespace {

using Object = const ObjectRef&;
using GameUtil::ClickCallback;

// Wraps a callback so that a click ending a drag is logged and dropped. Otherwise the sound comes
// first, if one is named. `callback` is called untested and must not be empty.
ClickCallback clickHandler(ClickCallback callback, const std::string& sound) {
    return [callback = std::move(callback), sound](Object go, engine::PointerEvent& event) {
        if (event.dragging) return engine::logInfo("is dragging cancel click event!");
        if (!sound.empty()) SoundManager::ExecuteEvent(sound);
        callback(go, event);
    };
}

void growBack(Object go) { engine::scaleTo(go, DataManagerShortcuts::RestingLocalScale(go), 0.1); }

void onExit(Object go, engine::PointerEvent&) {
    // Stops a shrink still under way, which would otherwise pull against the growth.
    engine::killTweensOf(go);
    growBack(go);
}
void onUp(Object go, engine::PointerEvent&) { growBack(go); }

}

void GameUtil::AddClickEvent(Object go, ClickCallback clickCallback, bool enable, const std::string& soundName) {
    if (!go) return;
    const auto listener = EventTriggerListener::Get(go);
    listener->OnClick.add(clickHandler(std::move(clickCallback), soundName));
    listener->setEnabled(enable);
}

void GameUtil::AddClickButtonEvent(Object go, ClickCallback clickCallback, bool enable, const std::string& soundEvent,
                                   ClickCallback onDownCallback) {
    if (!go) return;
    if (const auto button = go->get<engine::Button>())  // its own press animation would fight the one below
        button->transition = engine::Button::Transition::None;
    const auto listener = EventTriggerListener::Get(go);
    listener->OnClick.add(clickHandler(std::move(clickCallback), soundEvent));
    listener->OnDown.add([onDownCallback = std::move(onDownCallback)](Object pressed, engine::PointerEvent& event) {
        if (onDownCallback) onDownCallback(pressed, event);
        // The callback just called may have destroyed the object.
        if (!pressed) return;
        // Starts from the resting scale and not from the current one, so quick presses do not
        // shrink the object further and further: a rest of 1.5 goes to 1.2 each time.
        const engine::Vec3 rest = DataManagerShortcuts::RestingLocalScale(pressed);
        engine::killTweensOf(pressed);
        pressed->setLocalScale(rest);
        engine::scaleTo(pressed, rest * 0.8f, 0.1);
    });
    listener->OnExit.add(onExit);
    listener->OnUp.add(onUp);
    listener->setEnabled(enable);
}

// Uses the button that is there or adds one without a transition. An existing button keeps its
// transition unless `autoAni` asks for the animated one. Unlike `clickHandler`, the click is not
// tested for dragging.
Ref<engine::Button> GameUtil::AddVestaButtonClickEvent(Object go,
                                                       std::function<void(const Ref<engine::Button>&)> callback,
                                                       bool enable, const std::string& soundName, bool autoAni) {
    if (!go) return nullptr;
    auto button = go->get<engine::Button>();
    if (!button) {
        button = go->add<engine::Button>();
        button->transition = engine::Button::Transition::None;
    }
    button->onClick.add([button, callback = std::move(callback), soundName] {
        SoundManager::ExecuteEvent(soundName);
        callback(button);
    });
    button->setEnabled(enable);
    if (autoAni) button->transition = engine::Button::Transition::Animation;
    return button;
}

// Removes the components themselves, and with them every handler on them, including those from
// `AddTouchEventX`.
void GameUtil::ClearClick(Object go) {
    if (!go) return;
    auto remove = [](const Ref<engine::Component>& component) {
        if (component) engine::destroyNow(component);
    };
    remove(go->get<EventTriggerListener>());
    remove(go->get<CustomEventTriggerListener>());
    remove(go->get<engine::Button>());
}

// Reaches only the world listener; `EventTriggerListenerEnable` is the counterpart for
// `EventTriggerListener`.
void GameUtil::SetClickActive(Object go, bool value) {
    if (!go) return;
    if (const auto listener = go->get<CustomEventTriggerListener>()) listener->touchenable = value;
}

void GameUtil::EventTriggerListenerEnable(Object go, bool isEnable) {
    if (!go) return;
    if (const auto listener = go->get<EventTriggerListener>()) listener->setEnabled(isEnable);
}

// Only the press is heard here; it starts a drag in `DragManager`, which makes the later calls. A
// press runs `DragBegin`, then `TouchDown`; the end runs `TouchUp`, then `DragEnd`, then `Click`
// if the finger stayed near. While another drag runs, a press calls none of them.
Ref<EventTriggerListener> GameUtil::AddTouchEventX(Object go, TouchCallback TouchDown, TouchCallback DragBegin,
                                                   TouchCallback DragMove, TouchCallback DragEnd, TouchCallback TouchUp,
                                                   TouchCallback Click) {
    if (!go) return nullptr;
    // The joined callback is never empty, even if both parts are, which meets `DragManager`'s need
    // for a press callback.
    auto both = [](TouchCallback first, TouchCallback second) -> TouchCallback {
        return [first = std::move(first), second = std::move(second)](engine::Vec3 position, Object owner) {
            if (first) first(position, owner);
            if (second) second(position, owner);
        };
    };
    const auto listener = EventTriggerListener::Get(go);
    listener->OnDown.add([down = both(std::move(DragBegin), std::move(TouchDown)), move = std::move(DragMove),
                          up = both(std::move(TouchUp), std::move(DragEnd)),
                          click = std::move(Click)](Object pressed, engine::PointerEvent& event) {
        // The callbacks are copied into each new drag, so the binding serves any number of
        // presses.
        Sable::DragManager::Instance()->SetDragInfo({event.pointer, down, click, move, up, pressed});
    });
    return listener;
}

}

namespace Ex::Extensions {

Ref<zr::EventTriggerListener> AddTouchEvent(const ObjectRef& go, zr::GameUtil::TouchCallback TouchDown,
                                            zr::GameUtil::TouchCallback DragBegin, zr::GameUtil::TouchCallback DragMove,
                                            zr::GameUtil::TouchCallback DragEnd, zr::GameUtil::TouchCallback TouchUp,
                                            zr::GameUtil::TouchCallback Click) {
    return zr::GameUtil::AddTouchEventX(go, std::move(TouchDown), std::move(DragBegin), std::move(DragMove),
                                        std::move(DragEnd), std::move(TouchUp), std::move(Click));
}

// A click by way of `DragManager`: the distance between press and release decides, no sound is
// played, and the other callbacks stay empty.
Ref<zr::EventTriggerListener> AddClickEvent(const ObjectRef& go, zr::GameUtil::TouchCallback clickCallback) {
    return AddTouchEvent(go, /*TouchDown=*/{}, /*DragBegin=*/{}, /*DragMove=*/{}, /*DragEnd=*/{}, /*TouchUp=*/{},
                         std::move(clickCallback));
}

}
