#pragma once
#include <span>

#include "engine/core/math.h"

// Keeps a guide's hand and tip box on the screen and off what they are about, whatever the screen's shape. All in the
// guide's canvas units.
namespace zr {

struct HandPose {
    engine::Vec2 fingertip;
    engine::Vec2 toWrist;  ///< of length 1

    engine::Rect bounds() const;  ///< with the room that it needs to tap
};

/// The pose nearest to `wanted` that points at `target` from outside and lies on the screen.
HandPose placeHand(HandPose wanted, engine::Vec2 target, const engine::Rect& screen);

/// What a tip box should leave in sight.
struct Sight {
    engine::Rect place;
    float weight = 1;  ///< of each covered bit, where the box finds no room that is free
};
float coveredBy(const engine::Rect& box, std::span<const Sight> sights);

/// The place nearest to `wanted` that lies on the screen and covers the least of `sights`.
engine::Rect placeTipBox(const engine::Rect& wanted, std::span<const Sight> sights, const engine::Rect& screen);

float overlapArea(const engine::Rect& a, const engine::Rect& b);

}
