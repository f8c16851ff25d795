#pragma once
#include <vector>

#include "engine/scene/component.h"

namespace engine {

/// An area of an object that can be tapped. Follows the object; counts for nothing while disabled or inactive.
class Collider2D : public Component {
public:
    bool contains(Vec2 world) const;
    virtual Rect bounds() const = 0;  ///< in the world

protected:
    virtual bool containsLocal(Vec2 local) const = 0;
};

class BoxCollider2D : public Collider2D {
public:
    Vec2 offset, size{1, 1};
    Rect bounds() const override;
    FIELDS_OF(Collider2D, offset, size)

protected:
    bool containsLocal(Vec2 local) const override;
};

class CircleCollider2D : public Collider2D {
public:
    Vec2 offset;
    float radius = 0.5f;
    Rect bounds() const override;
    FIELDS_OF(Collider2D, offset, radius)

protected:
    bool containsLocal(Vec2 local) const override;
};

class PolygonCollider2D : public Collider2D {
public:
    std::vector<Vec2> points;
    Rect bounds() const override;
    FIELDS_OF(Collider2D, points)

protected:
    bool containsLocal(Vec2 local) const override;
};

// All answer the topmost drawn first. `layers` is a mask of object layers.
/// Along a ray; a direction of zero means: all that contain the point.
std::vector<Ref<Collider2D>> collidersAlong(Vec2 from, Vec2 direction = {}, int layers = -1);
std::vector<Ref<Collider2D>> collidersInCircle(Vec2 center, float radius, int layers = -1);
std::vector<Ref<Collider2D>> collidersInRect(const Rect& rect, int layers = -1);

}
