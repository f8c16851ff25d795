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

/// The place nearest to `wanted` that lies on the screen and clear of `obstacles`.
engine::Rect placeTipBox(const engine::Rect& wanted, std::span<const engine::Rect> obstacles,
                         const engine::Rect& screen);

float overlapArea(const engine::Rect& a, const engine::Rect& b);

}
