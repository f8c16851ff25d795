#pragma once
#include "game/foundation/input/pointer_listener.h"
#include "game/prelude.h"

namespace zr {

/// The listener behind the game's own clickable things. Most are bound through `GameUtil::AddClickEvent` and its
/// kind.
class EventTriggerListener final : public PointerListener {
public:
    static Ref<EventTriggerListener> Get(const ObjectRef& go) {  ///< added when absent
        return go->getOrAdd<EventTriggerListener>();
    }
    using VoidDelegate1 = Event::Item;

    // Events by code
    void OnPointerClick(engine::PointerEvent& event) { onPointer(engine::PointerKind::Click, event); }
    void OnPointerDown(engine::PointerEvent& event) { onPointer(engine::PointerKind::Down, event); }
    void OnPointerEnter(engine::PointerEvent& event) { onPointer(engine::PointerKind::Enter, event); }
    void OnPointerExit(engine::PointerEvent& event) { onPointer(engine::PointerKind::Exit, event); }
    void OnPointerUp(engine::PointerEvent& event) { onPointer(engine::PointerKind::Up, event); }
    void OnDrag(engine::PointerEvent& event) { onPointer(engine::PointerKind::Drag, event); }
    void OnBeginDrag(engine::PointerEvent& event) { onPointer(engine::PointerKind::BeginDrag, event); }
    void OnEndDrag(engine::PointerEvent& event) { onPointer(engine::PointerKind::EndDrag, event); }
    void OnInitializePotentialDrag(engine::PointerEvent& event) {
        onPointer(engine::PointerKind::PotentialDrag, event);
    }
};

}

namespace TAMSOR::MODULE {

/// The listener of panels and settings pages. It may sit beside a `zr::EventTriggerListener` on one object.
class EventTriggerListener final : public zr::PointerListener {
public:
    static Ref<EventTriggerListener> Get(const ObjectRef& go);  ///< added when absent
    static void Remove(const ObjectRef& go);
    static void Remove(const Ref<engine::Component>& graphic);
    void SetCommonClick(Event::Item onPointDown, Event::Item onPointUp);  ///< in place of all others for down and up
};

}
