/*
 * Bundles the values of one currency bar effect. The constructor's order differs from the fields':
 * end comes before start, and deltaTime fills interval, so swapped Vec3 arguments would still
 * compile.
 */
#pragma once
#include "game/prelude.h"

namespace zr {

/// A moving effect of the currency bar.
struct EffectContext {
    float param0, param1;
    Callback callBack;
    engine::Vec3 start, end;
    int count;
    float duration, interval;

    EffectContext(Callback cb, float param0, float param1, float deltaTime, float duration, int count, engine::Vec3 end,
                  engine::Vec3 start)
        : param0(param0),
          param1(param1),
          callBack(std::move(cb)),
          start(start),
          end(end),
          count(count),
          duration(duration),
          interval(deltaTime) {}
};

}
