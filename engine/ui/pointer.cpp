/*
 * Turns the touches of input() into pointer events for objects. EventSystem::step() keeps a
 * Pointer per finger from press to release or cancel and finds what lies below it, interface first
 * and colliders after. receiverFrom() then climbs to the nearest object that wants the event, and
 * sendPointer() delivers it. Handlers may disable the event system in the middle, which cancels
 * the pointers, so lists are copied and isDown is asked again after sending. Input::beginFrame()
 * has to come before step().
 */
#include "engine/ui/pointer.h"

#include "engine/draw/camera.h"
#include "engine/draw/visible.h"
#include "engine/ui/collider.h"
#include "engine/ui/graphic.h"
#include "engine/ui/input.h"

namespace engine {

namespace {

/// A finger on the screen.
struct Pointer {
    PointerEvent event;
    Ref<Object> entered, leaves, clicks;  // who took enter, who hears exit, who may be clicked
    bool isOverUi = false;
    bool isDown = true;  // false: over by now, kept until the next frame for those who ask where it was
};

struct Pointers {
    std::vector<Ref<EventSystem>> systems;  // active ones; the last counts
    std::vector<std::shared_ptr<Pointer>> all;
};
Static<Pointers> pointers;

template <class F>
bool anyReceiver(const Object& object, PointerKind kind, F&& visit) {
    // Goes over a copy, so the list may change during a visit. The first visitor to return true
    // ends the search.
    for (Component* c : std::vector(object.components())) {
        auto* receiver = componentCast<PointerReceiver>(c);
        if (receiver && c->isActiveAndEnabled() && receiver->receives(kind) && visit(*c, *receiver)) return true;
    }
    return false;
}

// The object itself or its nearest ancestor with an active receiver for this kind; none if nobody
// up to the root wants it.
Ref<Object> receiverFrom(Ref<Object> hit, PointerKind kind) {
    while (hit && !anyReceiver(*hit, kind, [](auto&, auto&) { return true; })) hit = hit->parent();
    return hit;
}

/// Whether a graphic that lies under a screen point also takes the touch.
bool takesTouch(const Graphic& graphic, const Canvas& canvas, Vec2 screen) {
    const Object& object = *graphic.object();
    const auto raycaster = canvas.get<Raycaster>();
    if (!raycaster || !raycaster->enabled() || !CanvasGroup::blocks(object)) return false;
    // Every enabled filter on the object has to agree; one that refuses lets the touch through to
    // what lies below.
    return std::ranges::none_of(object.components(), [&](Component* c) {
        const auto* filter = componentCast<RaycastFilter>(c);
        return filter && c->enabled() && !filter->isHit(screen, canvas.camera());
    });
}

std::vector<Ref<Object>> graphicsAt(Vec2 screen, size_t limit) {
    std::vector<Ref<Object>> found;
    const std::optional<Matrix> camera = worldToScreen();
    const Matrix overlay = overlayToScreen();
    const std::vector<Seen>& seen = seenThings();
    // Runs from the end of the list, so later entries are found first. The index is cut to the
    // list's size again after each round, as a filter may have made the list shorter.
    for (size_t i = seen.size(); i > 0 && found.size() < limit; i = std::min(i, seen.size())) {  // filters may ask too
        const Seen& thing = seen[--i];
        if (!thing.graphic || !thing.graphic->raycast || (!thing.overlay && !camera)) continue;
        if (thing.clip && !thing.clip->contains(screen)) continue;
        const Graphic& graphic = *thing.graphic;
        const Object& object = *graphic.object();
        if (!object.rect()) continue;
        // The screen point is brought into the object's own plane, so turned or tilted rectangles
        // are hit correctly; there may be no such point.
        const auto at = ((thing.overlay ? overlay : *camera) * object.toWorld()).onPlane(screen);
        if (!at || !object.rect()->rect().contains(*at)) continue;
        if (takesTouch(graphic, *thing.canvas, screen)) found.emplace_back(graphic.object());
    }
    return found;
}

void look(Pointer& pointer) {
    const std::vector<Ref<Object>> ui = graphicsAt(pointer.event.position, 1);
    pointer.isOverUi = !ui.empty();
    // Colliders are asked only when no graphic took the point, so the interface covers the world.
    pointer.event.hit = pointer.isOverUi ? ui[0] : colliderObjectAt(pointer.event.position);
}

void send(const Ref<Object>& object, PointerKind kind, Pointer& pointer) { sendPointer(object, kind, pointer.event); }

void moveOver(Pointer& pointer) {
    look(pointer);
    const Ref<Object> leaves = receiverFrom(pointer.event.hit, PointerKind::Exit);
    // Exit goes out before Enter. The two have separate receivers, since an object may want only
    // one of them, and nothing is sent while the finger moves between children of the same
    // receiver.
    if (leaves != pointer.leaves) send(std::exchange(pointer.leaves, leaves), PointerKind::Exit, pointer);
    const Ref<Object> entered = receiverFrom(pointer.event.hit, PointerKind::Enter);
    if (entered != pointer.entered) send(pointer.entered = entered, PointerKind::Enter, pointer);
}

void press(Pointer& pointer) {
    moveOver(pointer);
    PointerEvent& e = pointer.event;
    // Each kind climbs by itself: a press may go to a button and the drag to a list around it.
    e.press = receiverFrom(e.hit, PointerKind::Down);
    e.drag = receiverFrom(e.hit, PointerKind::Drag);
    pointer.clicks = receiverFrom(e.hit, PointerKind::Click);
    send(e.press, PointerKind::Down, pointer);
    // Without a taker for Down, the object to be clicked counts as pressed and so still hears Up.
    if (!e.press) e.press = pointer.clicks;
    // The Down handler may have cancelled this pointer.
    if (pointer.isDown) send(e.drag, PointerKind::PotentialDrag, pointer);
}

void move(Pointer& pointer, float threshold) {
    PointerEvent& e = pointer.event;
    moveOver(pointer);
    if (!e.drag || !pointer.isDown) return;
    if (!e.dragging) {
        const Vec2 now = e.position, way = now - e.pressPosition;
        if (way.length() < threshold) return;
        e.dragging = true;
        // Pressed at x 0 with threshold 10 and now at x 30, BeginDrag sees 10 and the Drag after
        // it sees 30, so the dragged object catches up with the full way.
        e.position = e.pressPosition + way.normalized() * threshold;  // where it began, however far this frame went
        send(e.drag, PointerKind::BeginDrag, pointer);
        e.position = now;
        // When another object takes the drag, the pressed one hears Up now and the click is given
        // up. Scrolling from a button thus does not click it.
        if (pointer.isDown && e.press != e.drag) {
            send(std::exchange(e.press, nullptr), PointerKind::Up, pointer);
            pointer.clicks = nullptr;
        }
    }
    if (pointer.isDown) send(e.drag, PointerKind::Drag, pointer);
}

void release(Pointer& pointer) {
    PointerEvent& e = pointer.event;
    if (!std::exchange(pointer.isDown, false)) return;  // from here on nothing can cancel it any more
    send(e.press, PointerKind::Up, pointer);
    // Clicks only if the finger is still above something that leads to the same click receiver as
    // at the press.
    if (pointer.clicks && receiverFrom(e.hit, PointerKind::Click) == pointer.clicks)
        send(pointer.clicks, PointerKind::Click, pointer);
    if (e.dragging) send(e.drag, PointerKind::EndDrag, pointer);
}

// Ends a touch without Up or Click: a running drag hears EndDrag, then the object below hears
// Exit. On a pointer that is already over it does nothing.
void cancel(Pointer& pointer) {
    if (!std::exchange(pointer.isDown, false)) return;
    if (pointer.event.dragging) send(pointer.event.drag, PointerKind::EndDrag, pointer);
    send(pointer.leaves, PointerKind::Exit, pointer);
}

}

Ref<EventSystem> EventSystem::current() { return pointers->systems.empty() ? nullptr : pointers->systems.back(); }

void EventSystem::onEnable() { pointers->systems.emplace_back(this); }
void EventSystem::onDisable() {
    // Asked before the erase, which would change the answer. Only losing the current system
    // cancels the touches; disabling one behind it leaves them alone.
    const bool wasCurrent = current() == this;
    std::erase(pointers->systems, Ref<EventSystem>(this));
    if (wasCurrent)
        for (const auto& pointer : std::vector(pointers->all)) cancel(*pointer);
}

void EventSystem::step() {
    // Pointers that ended in the last step stayed readable until here.
    std::erase_if(pointers->all, [](const auto& p) { return !p->isDown; });
    for (const Touch& touch : std::vector(input().touches())) {
        // Asked again for each touch, because a handler of the one before may have disabled the
        // system.
        const Ref<EventSystem> system = current();
        if (!system) return;
        std::shared_ptr<Pointer> pointer;
        // A cancelled pointer is not picked up again: the rest of that touch goes unheard until
        // the finger is pressed anew.
        for (const auto& p : pointers->all)
            if (p->event.pointer == touch.finger && p->isDown) pointer = p;
        if (touch.phase == TouchPhase::Began) {
            pointer = pointers->all.emplace_back(std::make_shared<Pointer>());
            pointer->event.pointer = touch.finger;
            pointer->event.position = pointer->event.pressPosition = touch.position;
            press(*pointer);
            continue;
        }
        if (!pointer) continue;  // went down while there was no event system
        pointer->event.delta = touch.delta;
        pointer->event.position = touch.position;
        if (touch.delta != Vec2())
            move(*pointer, float(system->dragThreshold));
        else
            moveOver(*pointer);  // things also move away below the finger
        // The move above comes first, so Up and Click see the final position and what lies there.
        if (touch.phase == TouchPhase::Ended) release(*pointer);
        if (touch.phase == TouchPhase::Cancelled) cancel(*pointer);
    }
}

bool isPointerOverUi(int pointer) {
    if (!EventSystem::current()) return false;
    for (const auto& p : pointers->all | std::views::reverse)
        if (p->event.pointer == pointer) return p->isOverUi;
    // A touch that step() has not seen yet has no pointer, so the screen is asked directly.
    const Touch* touch = input().touch(pointer);
    return touch && !graphicsAt(touch->position, 1).empty();
}
bool isPointerOverUi() {
    if (!EventSystem::current()) return false;
    // Any touch goes before the hover position; the first in the list answers.
    if (!input().touches().empty()) return isPointerOverUi(input().touches().front().finger);
    return !graphicsAt(input().position(), 1).empty();
}
std::vector<Ref<Object>> uiAt(Vec2 screen) { return graphicsAt(screen, 1000); }

Ref<Object> colliderObjectAt(Vec2 screen) {
    const Ref<Camera> camera = Camera::main();
    if (!camera) return nullptr;
    // The screen point is taken into the world of the main camera, and the first collider found
    // there wins.
    const auto found = collidersAlong(camera->screenToWorld(screen).xy());
    return found.empty() ? nullptr : Ref<Object>(found.front()->object());
}

// Sends a single Click to the object's own receivers, without Down, Up or a search through its
// parents.
void click(const Ref<Object>& object) {
    PointerEvent event;
    event.position = event.pressPosition = input().position();
    event.hit = event.press = object;
    sendPointer(object, PointerKind::Click, event);
}

void sendPointer(const Ref<Object>& object, PointerKind kind, PointerEvent& event) {
    // Callers rely on this: they send to receivers that may be empty.
    if (!object) return;
    // Receivers are collected before any is called, since handlers may change the components.
    // Returning false below makes anyReceiver() visit all of them.
    std::vector<Ref<Component>> all;
    anyReceiver(*object, kind, [&](Component& c, PointerReceiver&) {
        all.emplace_back(&c);
        return false;
    });
    for (const Ref<Component>& c : all) {
        // An earlier handler may have switched this one off.
        if (!c || !c->isActiveAndEnabled()) continue;
        guarded("a pointer event", *c, [&] { dynamic_cast<PointerReceiver&>(*c).onPointer(kind, event); });
    }
}

}
