/*
 * Moves a content inside a frame by finger, spring and code, and reports its place to the
 * scrollbars and `moved`. drag() sets the position from pointer events; onLateFrame() measures the
 * speed meanwhile, and once the finger is gone run() uses it up. overshoot() is their shared
 * measure of how far the content lies beyond its ends. `placed_` keeps the position of the last
 * frame, so that a move from elsewhere is noticed.
 */
#include "engine/ui/scroll_view.h"

#include "engine/draw/camera.h"

namespace engine {

namespace {
float& part(Vec2& v, int axis) { return axis == 0 ? v.x : v.y; }
float part(const Vec2& v, int axis) { return axis == 0 ? v.x : v.y; }

/// Beyond an end the content follows the finger less and less, and never by the whole viewport.
float stretched(float beyond, float room) {
    if (room <= 0) return 0;
    // 100 beyond with a room of 400 gives 1 - 1 / 1.1375, about 0.12 of the room, so 48. The sign
    // of `beyond` is kept.
    return (1 - 1 / (std::abs(beyond) * 0.55f / room + 1)) * room * (beyond < 0 ? -1.f : 1.f);
}
}

void Scrollbar::set(float value, float size) {
    value_ = std::clamp(value, 0.f, 1.f);
    size_ = std::clamp(size, 0.f, 1.f);
    if (!handle || !handle->rect()) return;
    // The handle travels only over the part it does not fill: value 0.5 and size 0.2 give 0.4 to
    // 0.6, value 1 gives 0.8 to 1.
    const float from = value_ * (1 - size_), to = from + size_;
    UiRect& rect = *handle->rect();
    const Vec2 min = rect.anchorMin(), max = rect.anchorMax();
    const Vec2 newMin = vertical ? Vec2(min.x, from) : Vec2(from, min.y);
    const Vec2 newMax = vertical ? Vec2(max.x, to) : Vec2(to, max.y);
    if (min != newMin || max != newMax) rect.setAnchors(newMin, newMax);
}

Rect ScrollView::window() const { return frame().rect() ? frame().rect()->rect() : Rect(); }

Rect ScrollView::contentBox() const {
    if (!content || !content->rect()) return {};
    const Rect r = content->rect()->rect();
    // Not by way of the world where it can be helped: there is no way back from it while a popup opens at scale 0.
    const auto inFrame = [&](Vec2 corner) {
        if (content->parent().get() != &frame()) return content->toSpaceOf(frame(), Vec3(corner.x, corner.y)).xy();
        return content->localPosition().xy() + corner * content->localScale().xy();
    };
    // A negative scale swaps the corners, hence min and abs.
    const Vec2 a = inFrame({r.x, r.y}), b = inFrame({r.right(), r.top()});
    return {std::min(a.x, b.x), std::min(a.y, b.y), std::abs(b.x - a.x), std::abs(b.y - a.y)};
}

// Needs a content with a frame. The result is to be added on top of `move`; an axis that is
// switched off gives 0.
Vec2 ScrollView::overshoot(Vec2 move) const {
    const Rect view = window(), box = contentBox();
    const Vec2 pivot = content->rect()->pivot();
    Vec2 back;
    for (const int axis : {0, 1}) {
        if (!(axis == 0 ? horizontal : vertical)) continue;
        const float viewLow = part(view.position(), axis), viewSize = part(view.size(), axis);
        float low = part(box.position(), axis) + part(move, axis), size = part(box.size(), axis);
        // Content smaller than the window is treated as filling it, which leaves one place without
        // overshoot. Window 400, content 100, pivot 1: `low` drops by 300, so the content rests
        // 300 above the lower edge, at the top.
        if (const float spare = viewSize - size; spare > 0) {
            low -= spare * part(pivot, axis);
            size = viewSize;
        }
        if (low > viewLow)
            part(back, axis) = viewLow - low;
        else if (low + size < viewLow + viewSize)
            part(back, axis) = viewLow + viewSize - low - size;
    }
    return back;
}

Vec2 ScrollView::normalizedPosition() const {
    const Rect view = window(), box = contentBox();
    // Not clamped: content pulled beyond an end gives less than 0 or more than 1. Content that
    // fits has nothing to scroll and gives just 0 or 1.
    auto share = [](float viewLow, float viewSize, float low, float size) {
        if (size <= viewSize) return viewLow > low ? 1.f : 0.f;
        return (viewLow - low) / (size - viewSize);
    };
    return {share(view.x, view.width, box.x, box.width), share(view.y, view.height, box.y, box.height)};
}

void ScrollView::setNormalizedPosition(Vec2 position) {
    if (!content || !content->rect()) return;
    const Rect view = window(), box = contentBox();
    // The reverse of normalizedPosition(): content 1000, window 400 and position 0.5 put the lower
    // edge of the content 300 below that of the window.
    Vec2 move = view.position() - (box.size() - view.size()) * position - box.position();
    if (!horizontal || box.width <= view.width) move.x = 0;
    if (!vertical || box.height <= view.height) move.y = 0;
    content->rect()->setAnchoredPosition(content->rect()->anchoredPosition() + move);
    stop();
}

void ScrollView::settle() {
    if (!content || !content->rect()) return;
    content->rect()->setAnchoredPosition(content->rect()->anchoredPosition() + overshoot({}));
    stop();
}

// --- Dragging

bool ScrollView::receives(PointerKind kind) const {
    using enum PointerKind;
    return kind == PotentialDrag || kind == BeginDrag || kind == Drag || kind == EndDrag;
}

void ScrollView::onPointer(PointerKind kind, PointerEvent& event) {
    using enum PointerKind;
    if (kind == PotentialDrag) stop();  // a touch holds the running content
    if (kind == BeginDrag) beginDrag(event);
    if (kind == Drag) drag(event);
    if (kind == EndDrag) endDrag(event);
}

void ScrollView::beginDrag(const PointerEvent& event) {
    // The first finger keeps the drag; a second one is turned down until it ends.
    if (dragging_ || !isActiveAndEnabled() || !content || !content->rect()) return;
    const auto at = screenToRect(frame(), event.position);
    if (!at) return;
    dragging_ = true;
    finger_ = event.pointer;
    dragStart_ = *at;
    contentStart_ = content->rect()->anchoredPosition();
    velocity_ = {};
}

void ScrollView::drag(const PointerEvent& event) {
    if (!dragging_ || event.pointer != finger_ || !content) return;
    const auto at = screenToRect(frame(), event.position);
    if (!at) return;
    const Vec2 now = content->rect()->anchoredPosition();
    // Counted from the start of the drag, not from the present position, which may already be
    // stretched and would be stretched again.
    Vec2 to = contentStart_ + *at - dragStart_;
    if (!horizontal) to.x = now.x;
    if (!vertical) to.y = now.y;
    // `back` leads to the end, and a stretched share of it is then given away again: 100 too far
    // in a window of 400 leaves the content 48 beyond. Without `elastic` it stops at the end.
    const Vec2 back = overshoot(to - now);
    to += back;
    if (elastic) to -= Vec2(stretched(back.x, window().width), stretched(back.y, window().height));
    content->rect()->setAnchoredPosition(to);
}

void ScrollView::endDrag(const PointerEvent& event) {
    if (event.pointer == finger_) dragging_ = false;
}

void ScrollView::onDisable() {
    // Left set, this would make beginDrag() turn down the next finger.
    dragging_ = false;
    stop();
}

// --- Every frame

void ScrollView::onLateFrame() {
    if (!content || !content->rect()) return;
    const float seconds = clock().unscaledDelta;
    const Vec2 now = content->rect()->anchoredPosition();
    if (dragging_) {
        // The speed is the way made since the last frame, smoothed: at 0.02 s a frame it goes a
        // fifth of the way to the new value.
        const Vec2 speed = seconds > 0 && inertia ? (now - placed_) / seconds : Vec2();
        velocity_ = lerp(velocity_, speed, std::min(1.f, seconds * 10));
    } else if (now != placed_) {
        stop();
    } else {
        run(seconds);
    }
    placed_ = content->rect()->anchoredPosition();
    report();
}

void ScrollView::run(float seconds) {
    const Vec2 back = overshoot({});
    if ((back == Vec2() && velocity_ == Vec2()) || seconds <= 0) return;
    Vec2 to = content->rect()->anchoredPosition();
    for (const int axis : {0, 1}) {
        float& at = part(to, axis);
        float& speed = part(velocity_, axis);
        const float rest = part(back, axis);
        if (rest != 0 && elastic) {
            // A critically damped spring that takes about 0.1 s; it keeps the speed with which the end was passed.
            constexpr float kStiffness = 20;
            // The closed formula holds for a frame of any length. 50 beyond the end (`rest` is
            // -50), speed 0 and 0.05 s: pull is 1000, fade 0.37, distance 100 * 0.37 = 37, so the
            // content comes 13 back.
            const float pull = speed - kStiffness * rest, fade = std::exp(-kStiffness * seconds);
            const float distance = (-rest + pull * seconds) * fade;
            speed = (speed - kStiffness * pull * seconds) * fade;
            at += rest + distance;
            if (std::abs(distance) < 0.1f && std::abs(speed) < 1) {
                at -= distance;
                speed = 0;
            }
        } else if (inertia) {
            // A power of the time, so the frame rate does not matter: at 0.135 a speed of 1000 is
            // 135 after one second.
            speed *= std::pow(deceleration, seconds);
            if (std::abs(speed) < 1) speed = 0;
            at += speed * seconds;
        } else {
            speed = 0;
        }
    }
    if (!elastic) {
        const Vec2 stuck = overshoot(to - content->rect()->anchoredPosition());
        to += stuck;
        if (stuck.x != 0) velocity_.x = 0;
        if (stuck.y != 0) velocity_.y = 0;
    }
    content->rect()->setAnchoredPosition(to);
}

void ScrollView::report() {
    const Rect view = window(), box = contentBox();
    // Both boxes are compared, so a resized window or content is reported as well as a scroll.
    if (reported_ && reported_->first == view && reported_->second == box) return;
    reported_ = {view, box};
    const Vec2 position = normalizedPosition();
    auto seen = [](float part, float whole) { return whole > 0 ? part / whole : 1; };
    if (horizontalBar) horizontalBar->set(position.x, seen(view.width, box.width));
    if (verticalBar) verticalBar->set(position.y, seen(view.height, box.height));
    moved(position);
}

}
