/*
 * Names the easing curves and declares the function that evaluates them, with OutQuad as the
 * default.
 */
#pragma once
#include "engine/data/fields.h"

namespace engine {

// ease() calculates with these numbers: Linear must stay 0 and the rest in threes of in, out and
// in-out, following the order of Family in ease.cpp, or names would get other curves.
enum class Ease {
    Linear,
    InSine,
    OutSine,
    InOutSine,
    InQuad,
    OutQuad,
    InOutQuad,
    InCubic,
    OutCubic,
    InOutCubic,
    InQuart,
    OutQuart,
    InOutQuart,
    InQuint,
    OutQuint,
    InOutQuint,
    InExpo,
    OutExpo,
    InOutExpo,
    InCirc,
    OutCirc,
    InOutCirc,
    InBack,
    OutBack,
    InOutBack,
    InElastic,
    OutElastic,
    InOutElastic,
    InBounce,
    OutBounce,
    InOutBounce
};
ENGINE_ENUM(Ease, Linear, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InCubic, OutCubic, InOutCubic,
            InQuart, OutQuart, InOutQuart, InQuint, OutQuint, InOutQuint, InExpo, OutExpo, InOutExpo, InCirc, OutCirc,
            InOutCirc, InBack, OutBack, InOutBack, InElastic, OutElastic, InOutElastic, InBounce, OutBounce,
            InOutBounce)

constexpr Ease kDefaultEase = Ease::OutQuad;
float ease(Ease kind, float t);  ///< t from 0 to 1

}
