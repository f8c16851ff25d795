#pragma once
#include <vector>

#include "engine/scene/component.h"

namespace engine {

/// An area of an object that can be tapped. Follows the object; counts for nothing while disabled or inactive.
class Collider2D : public Component {
public:
    bool contains(Vec2 world) const;
    Rect bounds() const;  ///< in the world
    /// The corners around the area, in the object's own space.
    virtual std::vector<Vec2> outline() const = 0;

protected:
    virtual bool containsLocal(Vec2 local) const;
    void onEnable() override;
    void onDisable() override;
};

class BoxCollider2D : public Collider2D {
public:
    Vec2 offset, size{1, 1};
    std::vector<Vec2> outline() const override;
    FIELDS_OF(Collider2D, offset, size)
};

class CircleCollider2D : public Collider2D {
public:
    Vec2 offset;
    float radius = 0.5f;
    std::vector<Vec2> outline() const override;
    FIELDS_OF(Collider2D, offset, radius)

protected:
    bool containsLocal(Vec2 local) const override;
};

class PolygonCollider2D : public Collider2D {
public:
    std::vector<Vec2> points;
    std::vector<Vec2> outline() const override { return points; }
    FIELDS_OF(Collider2D, points)
};

// All answer the topmost drawn first. `layers` is a mask of object layers.
/// Along a ray; a direction of zero means: all that contain the point.
std::vector<Ref<Collider2D>> collidersAlong(Vec2 from, Vec2 direction = {}, int layers = -1);
std::vector<Ref<Collider2D>> collidersInCircle(Vec2 center, float radius, int layers = -1);
std::vector<Ref<Collider2D>> collidersInRect(const Rect& rect, int layers = -1);

}
