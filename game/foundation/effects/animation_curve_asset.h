#pragma once
#include "engine/data/asset.h"
#include "game/prelude.h"

namespace TAMSOR {

/// A packaged curve is the engine's own curve; a new one is the straight line from (0, 0) to (1, 1).
using AnimationCurveAsset = engine::Curve;

/// The curve, or a straight line for a missing one.
inline const engine::Curve& curveOf(const Ref<AnimationCurveAsset>& asset) {
    static const engine::Curve line;
    return asset ? *asset : line;
}

}
