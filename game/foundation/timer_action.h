#pragma once
#include "engine/core/handler.h"

namespace zr {

/// A callback that waits in level time, which stands still while the level's clock is paused.
struct TimerAction {
    double startTime;  ///< elapsed milliseconds of the clock when it was added
    float delay;       ///< milliseconds
    engine::Handler<> action;
    const void* target;  ///< its owner, only to find it again

    TimerAction(float delay, engine::Handler<> action, const void* target, double elapsedTime)
        : startTime(elapsedTime), delay(delay), action(std::move(action)), target(target) {}

    void execute() const { action(); }
    bool timeUp(double elapsedTime) const { return startTime + delay < elapsedTime; }
    bool equals(const engine::Handler<>& otherAction, const void* otherTarget) const {
        return target == otherTarget && action == otherAction;
    }
};

/// Hears every tick of the level's clock.
class ForceUpdateHandler {
public:
    virtual ~ForceUpdateHandler() = default;
    virtual void forceUpdate(double elpasedTime, double dtTimeMs) = 0;
};

}
