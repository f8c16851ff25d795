#pragma once
#include <array>

#include "engine/core/math.h"

namespace engine {

class Object;

/// The frame of a UI object: where its edges lie between the edges of its parent. Objects without one have a plain
/// transform. Units are canvas units.
class UiRect {
public:
    Vec2 anchorMin() const { return min_; }
    Vec2 anchorMax() const { return max_; }
    Vec2 pivot() const { return pivot_; }
    Vec2 anchoredPosition() const { return position_; }  ///< of the pivot, from the anchors' reference point
    Vec2 sizeDelta() const { return delta_; }            ///< the size beyond the distance of the anchors
    void setAnchors(Vec2 min, Vec2 max);
    void setPivot(Vec2 pivot);
    void setAnchoredPosition(Vec2 position);
    void setSizeDelta(Vec2 delta);
    Vec2 offsetMin() const;  ///< lower left corner, from the lower left anchor
    Vec2 offsetMax() const;
    void setOffsets(Vec2 min, Vec2 max);

    Vec2 size() const;        ///< the actual one
    Rect rect() const;        ///< in the object's own space, the pivot at (0, 0)
    void setSize(Vec2 size);  ///< with the current anchors
    void setWidth(float width);
    void setHeight(float height);
    std::array<Vec3, 4> worldCorners() const;  ///< bottom left, top left, top right, bottom right

private:
    friend class Object;
    friend class World;
    explicit UiRect(Object& object) : object_(object) {}
    void changed();
    Vec2 anchorPoint() const;  ///< where an anchored position of (0, 0) lies, in the parent's space
    Rect parentRect() const;
    Object& object_;
    Vec2 min_{0.5f, 0.5f}, max_{0.5f, 0.5f}, pivot_{0.5f, 0.5f}, position_, delta_{100, 100};
    mutable Vec2 size_;
    mutable int sizeVersion_ = -1;
};

}
