#pragma once
#include <vector>

#include "engine/core/math.h"
#include "engine/data/fields.h"

namespace zr {

/// Cubic curves in a row: an anchor, two handles, the next anchor, and so on.
struct BezierPath {
    std::vector<engine::Vec3> points;
    FIELDS(points)

    /// Points along it that are `spacing` apart, and its end. `accuracy`: samples for each such step.
    std::vector<engine::Vec3> splitEvenly(float spacing, float accuracy) const;
};

/// A line through points, measured along its length.
class VertexPath {
public:
    explicit VertexPath(std::vector<engine::Vec3> points);

    const std::vector<engine::Vec3>& points() const { return points_; }
    float length() const { return distances_.empty() ? 0 : distances_.back(); }
    engine::Vec3 GetPointAtDistance(float distance) const;  ///< stops at both ends

private:
    std::vector<engine::Vec3> points_;
    std::vector<float> distances_;
};

}
