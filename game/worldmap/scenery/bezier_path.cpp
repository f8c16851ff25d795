#include "game/worldmap/scenery/bezier_path.h"

#include <algorithm>
#include <span>

namespace zr {

using engine::Vec3;

namespace {

Vec3 pointOn(std::span<const Vec3> curve, float t) {
    const float s = 1 - t;
    return curve[0] * (s * s * s) + curve[1] * (3 * s * s * t) + curve[2] * (3 * s * t * t) + curve[3] * (t * t * t);
}

}

std::vector<Vec3> BezierPath::splitEvenly(float spacing, float accuracy) const {
    if (points.empty()) return {};
    std::vector<Vec3> samples{points.front()};
    for (size_t first = 0; first + 3 < points.size(); first += 3) {
        const auto curve = std::span(points).subspan(first, 4);
        const float atMost =
            (curve[1] - curve[0]).length() + (curve[2] - curve[1]).length() + (curve[3] - curve[2]).length();
        const int steps = std::max(1, int(std::ceil(atMost / spacing * accuracy)));
        for (int step = 1; step <= steps; ++step) samples.push_back(pointOn(curve, float(step) / float(steps)));
    }
    const VertexPath fine(std::move(samples));
    std::vector<Vec3> even;
    for (int n = 0; float(n) * spacing < fine.length(); ++n)
        even.push_back(fine.GetPointAtDistance(float(n) * spacing));
    even.push_back(fine.points().back());
    return even;
}

VertexPath::VertexPath(std::vector<Vec3> points) : points_(std::move(points)) {
    for (size_t i = 0; i < points_.size(); ++i)
        distances_.push_back(i == 0 ? 0 : distances_.back() + (points_[i] - points_[i - 1]).length());
}

Vec3 VertexPath::GetPointAtDistance(float distance) const {
    if (points_.empty()) return {};
    const size_t after = size_t(std::ranges::upper_bound(distances_, distance) - distances_.begin());
    if (after == 0) return points_.front();
    if (after == points_.size()) return points_.back();
    const float share = (distance - distances_[after - 1]) / (distances_[after] - distances_[after - 1]);
    return engine::lerp(points_[after - 1], points_[after], share);
}

}
