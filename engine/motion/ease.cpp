/*
 * Turns a share of time into an eased share. Each family defines just its accelerating form in
 * in(); ease() gets the other two by mirroring that one in time and value.
 */
#include "engine/motion/ease.h"

#include <cmath>
#include <functional>

namespace engine {

namespace {
constexpr float kPi = 3.14159265f;

// Four parabolas, each with the time shifted to its own middle. The added constants join them: at
// t = 1 / d the first gives n / (d * d) = 1 and the second 0.25 + 0.75 = 1.
float bounceOut(float t) {
    constexpr float n = 7.5625f, d = 2.75f;
    if (t < 1 / d) return n * t * t;
    if (t < 2 / d) {
        t -= 1.5f / d;
        return n * t * t + 0.75f;
    }
    if (t < 2.5f / d) {
        t -= 2.25f / d;
        return n * t * t + 0.9375f;
    }
    t -= 2.625f / d;
    return n * t * t + 0.984375f;
}

enum class Family { Sine, Quad, Cubic, Quart, Quint, Expo, Circ, Back, Elastic, Bounce };

float in(Family family, float t) {
    switch (family) {
        case Family::Sine: return 1 - std::cos(t * kPi / 2);
        case Family::Quad: return t * t;
        case Family::Cubic: return t * t * t;
        case Family::Quart: return t * t * t * t;
        case Family::Quint: return t * t * t * t * t;
        // 2^-10 is not 0, so the start is pinned.
        case Family::Expo: return t <= 0 ? 0 : std::pow(2.f, 10 * (t - 1));
        case Family::Circ: return 1 - std::sqrt(std::max(0.f, 1 - t * t));
        case Family::Back: return t * t * (2.70158f * t - 1.70158f);
        case Family::Elastic:
            return t <= 0 ? 0 : t >= 1 ? 1 : -std::pow(2.f, 10 * (t - 1)) * std::sin((t - 1.075f) * 2 * kPi / 0.3f);
        case Family::Bounce: return 1 - bounceOut(1 - t);
    }
    return t;
}
}

float ease(Ease kind, float t) {
    if (kind == Ease::Linear) return t;
    // InOutQuad is 6, so index 5 gives family 1, Quad, and remainder 2; t = 0.25 then yields 0.5 *
    // 0.5 / 2 = 0.125.
    const int index = int(kind) - 1;  // families of three: in, out, in and out
    const auto family = Family(index / 3);
    switch (index % 3) {
        case 0: return in(family, t);
        case 1: return 1 - in(family, 1 - t);
        default: return t < 0.5f ? in(family, 2 * t) / 2 : 1 - in(family, 2 - 2 * t) / 2;
    }
}

}
