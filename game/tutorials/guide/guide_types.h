#pragma once
#include "game/prelude.h"

namespace zr {

enum class MASKSHAPE { square, circle };
enum class GuideTipType { None, CircleParticle, SquareParticle, CirclePng, CircleParticleNoExposure };
enum class EGuideFingerType { NormalClick, DoubleClick };
ENGINE_ENUM(GuideTipType, None, CircleParticle, SquareParticle, CirclePng, CircleParticleNoExposure)

/// Size and look of the circle around what a guide points at.
struct DisplayRect {
    float circleScale = -1;
    engine::Vec2 circleLocalPos;
    GuideTipType guideTipType = GuideTipType::CircleParticle;

    DisplayRect() = default;
    explicit DisplayRect(float scale) : circleScale(scale) {}
};

/// Runs once, as `action(target, parameter)`, when the player taps the guide's hole. Without an action it is none.
struct FilterAction {
    std::function<void(const ObjectRef&, const engine::Any&)> action;
    ObjectRef target;
    engine::Any parameter;
};

}
