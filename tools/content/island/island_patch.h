#pragma once
#include <vector>

#include "tools/content/island/island_plan.h"

namespace content {

using Line = std::vector<engine::Vec2>;

/// A round shape with an uneven edge. `squareness`: 2 is an ellipse, more fills its corners.
Line blob(engine::Vec2 middle, engine::Vec2 radius, int seed, float squareness = 2);
Line moved(Line line, engine::Vec2 by);

/// A part of the land that is not plain ground: an entry of a stretch's "waters", "fields" or "terraces".
class Patch {
public:
    enum class Kind { Lake, River, Field, Terraces };
    static constexpr float kWall = 24;  ///< height of one terrace

    static std::vector<Patch> allOf(const IslandPlan& plan);

    Kind kind = Kind::Field;
    engine::Any source;
    engine::Vec2 middle, radius;

    bool isWater() const { return kind == Kind::Lake || kind == Kind::River; }
    Line edge(float swell = 0) const;  ///< anticlockwise, `swell` further out
    bool contains(engine::Vec2 point) const;
    int steps() const { return source["steps"].get<int>(); }
    Line terrace(int step, float swell = 0) const;  ///< the edge of its top; 0 is the lowest

private:
    int seed() const { return int(middle.x) % 97; }

    Line edge_;
    const IslandPlan* plan_ = nullptr;
};

bool isInside(engine::Vec2 point, const Line& ring);

}
