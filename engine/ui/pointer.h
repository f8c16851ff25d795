#pragma once
#include <vector>

#include "engine/scene/component.h"

namespace engine {

/// What pointers tell. Each event goes to the nearest object, from the hit upwards, that has an enabled receiver for
/// its kind, and to all such receivers of that object.
enum class PointerKind { Enter, Exit, Down, PotentialDrag, BeginDrag, Drag, EndDrag, Up, Click };

struct PointerEvent {
    int pointer = 0;  ///< finger; the mouse is the same finger as in the touch list
    int button = 0;
    Vec2 position;  ///< design pixels
    Vec2 pressPosition;
    Vec2 delta;
    bool dragging = false;
    Ref<Object> hit;    ///< the graphic's or collider's object under the pointer
    Ref<Object> press;  ///< the object that took the press
    Ref<Object> drag;   ///< the object that takes the drag
};

/// Mixed into a component that wants pointer events.
class PointerReceiver {
public:
    virtual ~PointerReceiver() = default;
    /// Whether this kind is taken. What is taken goes no further up, even when nothing comes of it.
    virtual bool receives(PointerKind kind) const = 0;
    virtual void onPointer(PointerKind kind, PointerEvent& event) = 0;
};

/// Turns touches into pointer events, once per frame. Sits on the object "EventSystem"; the one switched on last
/// counts, and without an active one there are no pointer events at all.
///
/// Hit is the topmost graphic that wants raycasts, lies inside its viewport, is not filtered out and whose canvas has
/// its own raycaster; what lies behind it is not asked. Where no graphic is hit, the topmost 2D collider's object is.
///
/// A press sends enter, down and potential drag. Release: up, click, end of drag, in one frame. Click: the nearest
/// click receiver under the press is also the nearest one under the release. When a drag begins and another object
/// takes it, the press ends with up and no click; otherwise the click still comes, with `dragging` set. Exit means the
/// pointer moved off: a finger lifted above sends none. Switched off during a press, the press ends with exit. There is
/// no hovering: the mouse is a finger, so it is nowhere while its button is up.
class EventSystem : public Component {
public:
    int dragThreshold = 10;  ///< design pixels
    static Ref<EventSystem> current();
    static void step();  ///< done by the frame
    FIELDS_OF(Component, dragThreshold)

protected:
    void onEnable() override;
    void onDisable() override;
};

/// Whether a pointer was over a canvas graphic when this frame's events were sent, also when it is lifted by now: the
/// world must not take a tap that has just closed a popup. Always false without an event system.
bool isPointerOverUi(int pointer);
bool isPointerOverUi();                      ///< the first finger, or where the mouse is
std::vector<Ref<Object>> uiAt(Vec2 screen);  ///< the objects of all graphics there, topmost first
Ref<Object> colliderObjectAt(Vec2 screen);

/// A click by code: all enabled click receivers of this one object, no bubbling, no down or up. Buttons still ask
/// whether they are interactable.
void click(const Ref<Object>& object);
/// Any other event by code, to the object's own receivers.
void sendPointer(const Ref<Object>& object, PointerKind kind, PointerEvent& event);

}
