/*
 * Finds room on the screen for a tutorial's pointing hand and its tip box. `placeHand` turns the
 * wanted pose around its target until the bounds of the hand fit the screen. `placeTipBox` tries
 * places beside the sights, pushes each inside the screen and takes the one that `coveredBy` rates
 * lowest. Everything is computed from the arguments, with y growing upwards, and nothing is kept
 * between calls.
 */
#include "game/tutorials/guide/guide_layout.h"

#include <algorithm>
#include <utility>
#include <vector>

namespace zr {

using engine::Rect;
using engine::Vec2;

namespace {

constexpr float kHandLength = 196, kHandHalfWidth = 56;
constexpr float kLeastHandDistance = 44;  // of the fingertip from the target's centre
constexpr float kLeastAim = 0.9f;         // cosine of the angle by which the hand may point past it
constexpr float kTurnStep = 15;
constexpr float kMargin = 16;

// Positive angles turn counter-clockwise: (1, 0) by 90 degrees becomes (0, 1).
Vec2 turned(Vec2 v, float degrees) {
    const float cos = std::cos(degrees / engine::kDegrees), sin = std::sin(degrees / engine::kDegrees);
    return {v.x * cos - v.y * sin, v.x * sin + v.y * cos};
}

bool liesInside(const Rect& inner, const Rect& outer) {
    return inner.x >= outer.x && inner.y >= outer.y && inner.right() <= outer.right() && inner.top() <= outer.top();
}

Rect pushedInside(Rect box, const Rect& screen) {
    // The lower bound is applied last and wins when the box is too large: 90 wide on a screen from
    // 0 to 100, it starts at 16 and runs out on the right.
    box.x = std::max(std::min(box.x, screen.right() - kMargin - box.width), screen.x + kMargin);
    box.y = std::max(std::min(box.y, screen.top() - kMargin - box.height), screen.y + kMargin);
    return box;
}

}

float overlapArea(const Rect& a, const Rect& b) {
    const float width = std::min(a.right(), b.right()) - std::max(a.x, b.x);
    const float height = std::min(a.top(), b.top()) - std::max(a.y, b.y);
    // Each side is cut at 0 before multiplying; two boxes apart in both directions would otherwise
    // give a positive area from two negative sides.
    return std::max(width, 0.f) * std::max(height, 0.f);
}

Rect HandPose::bounds() const {
    // The hand counts as a triangle from the fingertip to two corners at the wrist, and `toWrist`
    // must have length 1. With the fingertip at (0, 0) and `toWrist` (0, -1), the bounds run from
    // -56 to 56 across and from -196 to 0 upwards.
    const Vec2 wrist = fingertip + toWrist * kHandLength, across = Vec2(-toWrist.y, toWrist.x) * kHandHalfWidth;
    const auto [left, right] = std::minmax({fingertip.x, wrist.x + across.x, wrist.x - across.x});
    const auto [bottom, top] = std::minmax({fingertip.y, wrist.y + across.y, wrist.y - across.y});
    return {left, bottom, right - left, top - bottom};
}

HandPose placeHand(HandPose wanted, Vec2 target, const Rect& screen) {
    const float distance = (wanted.fingertip - target).length();
    // A fingertip practically on the target gives no usable direction, and dividing by its
    // distance could mean dividing by 0.
    const Vec2 outwards = distance < 1 ? wanted.toWrist : (wanted.fingertip - target) / distance;
    const Vec2 offset = outwards * std::max(distance, kLeastHandDistance);
    // 0.9 allows about 26 degrees between the hand and the line through the target; beyond that
    // the hand is turned to point straight at it.
    const bool isAimed = outwards.x * wanted.toWrist.x + outwards.y * wanted.toWrist.y >= kLeastAim;
    const Vec2 toWrist = isAimed ? wanted.toWrist : outwards;

    // Tries 0, 15, -15, 30 degrees and so on up to half a turn, so the smallest turn that fits
    // wins. Fingertip and wrist turn together, which keeps the aim.
    for (int step = 0; step * kTurnStep <= 180; ++step)
        for (const float degrees : {step * kTurnStep, -step * kTurnStep}) {
            const HandPose pose{target + turned(offset, degrees), turned(toWrist, degrees)};
            if (liesInside(pose.bounds(), screen)) return pose;
        }
    // No angle fits, so the unturned pose is used even though part of it lies outside.
    return {target + offset, toWrist};
}

float coveredBy(const Rect& box, std::span<const Sight> sights) {
    float covered = 0;
    // Where sights overlap, the shared area counts for each of them.
    for (const Sight& sight : sights) covered += sight.weight * overlapArea(box, sight.place);
    return covered;
}

Rect placeTipBox(const Rect& wanted, std::span<const Sight> sights, const Rect& screen) {
    // Columns and rows are combined freely, so a box may stand right of one sight and above
    // another. Two sights give 5 columns and 5 rows, thus 25 places; without sights the wanted
    // place alone remains, so the list is never empty.
    std::vector<float> columns{wanted.x}, rows{wanted.y};
    for (const auto& [place, weight] : sights) {
        columns.insert(columns.end(), {place.right() + kMargin, place.x - kMargin - wanted.width});
        rows.insert(rows.end(), {place.top() + kMargin, place.y - kMargin - wanted.height});
    }
    std::vector<Rect> places;
    for (const float x : columns)
        for (const float y : rows) places.push_back(pushedInside({x, y, wanted.width, wanted.height}, screen));

    // The pair compares the covered area first; the distance from the wanted place decides only
    // between equal areas.
    return std::ranges::min(places, {}, [&](const Rect& place) {
        return std::pair(coveredBy(place, sights), (place.position() - wanted.position()).length());
    });
}

}
