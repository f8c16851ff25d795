/*
 * Works out a UI object's size and frame from its anchors, pivot, position and size delta, all
 * relative to the parent's rect. Setters store these inputs and report through changed(); size()
 * combines them on demand, climbing to the parent, and rect() and worldCorners() build on it.
 */
#include "engine/scene/ui_rect.h"

#include "engine/scene/object.h"

namespace engine {

void UiRect::changed() { object_.moved(); }

Rect UiRect::parentRect() const {
    const Object* parent = object_.parent_;
    return parent && parent->rect_ ? parent->rect_->rect() : Rect();
}
Vec2 UiRect::anchorPoint() const {
    const Rect room = parentRect();
    return room.position() + room.size() * (min_ + (max_ - min_) * pivot_);
}
Vec2 UiRect::size() const {
    // A parent 800 wide, anchors at 0.25 and 0.75 and a delta of 100 give 800 * 0.5 + 100 = 500.
    // The result is kept until the object's version number differs.
    if (sizeVersion_ != object_.version_) {
        size_ = parentRect().size() * (max_ - min_) + delta_;
        sizeVersion_ = object_.version_;
    }
    return size_;
}
Rect UiRect::rect() const {
    const Vec2 s = size();
    return {-pivot_.x * s.x, -pivot_.y * s.y, s.x, s.y};
}

void UiRect::setAnchors(Vec2 min, Vec2 max) {
    min_ = min;
    max_ = max;
    changed();
}
void UiRect::setPivot(Vec2 pivot) {
    pivot_ = pivot;
    changed();
}
void UiRect::setAnchoredPosition(Vec2 position) {
    if (position_ == position) return;
    position_ = position;
    changed();
}
void UiRect::setSizeDelta(Vec2 delta) {
    if (delta_ == delta) return;
    delta_ = delta;
    changed();
}
Vec2 UiRect::offsetMin() const { return position_ - delta_ * pivot_; }
Vec2 UiRect::offsetMax() const { return position_ + delta_ * (Vec2(1, 1) - pivot_); }
void UiRect::setOffsets(Vec2 min, Vec2 max) {
    delta_ = max - min;
    // Offsets of 10 and -20 with a pivot of 0.5 give a delta of -30 and a position of -5;
    // offsetMin() then yields 10 again.
    position_ = min + delta_ * pivot_;
    changed();
}
void UiRect::setSize(Vec2 size) { setSizeDelta(size - parentRect().size() * (max_ - min_)); }
void UiRect::setWidth(float width) { setSize({width, size().y}); }
void UiRect::setHeight(float height) { setSize({size().x, height}); }

std::array<Vec3, 4> UiRect::worldCorners() const {
    const Rect r = rect();
    const Matrix& m = object_.toWorld();
    return {m.point({r.x, r.y}), m.point({r.x, r.top()}), m.point({r.right(), r.top()}), m.point({r.right(), r.y})};
}

}
