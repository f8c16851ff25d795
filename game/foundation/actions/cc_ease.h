/*
 * Changes the pace of an interval action without changing its length. The wrapper is stepped like
 * any interval, bends its fraction with a curve from CCTweenfunc and hands the result to the inner
 * action's update. The inner action is never stepped itself, so its own elapsed time plays no
 * part.
 */
#pragma once
#include "game/foundation/actions/cc_action.h"
#include "game/prelude.h"

namespace zr {

struct CCTweenfunc {
    // Starts at 0 and ends at 1 but dips below 0 until t is about 0.63; at 0.5 it gives about
    // -0.088. The inner action must therefore cope with a negative time.
    static float backEaseIn(float t) { return t * t * (2.70158f * t - 1.70158f); }
    static float easeIn(float t, float rate) { return std::pow(t, rate); }
    // The inverse of easeIn, so the rate must not be 0. At 0.5 a rate of 2 gives about 0.71, where
    // easeIn gives 0.25.
    static float easeOut(float t, float rate) { return std::pow(t, 1 / rate); }
    static float easeInOut(float t, float rate) {
        const float u = 2 * t;
        // The two halves mirror each other and meet at 0.5. With a rate of 2, 0.25 becomes 0.125
        // and 0.75 becomes 0.875.
        return u < 1 ? 0.5f * std::pow(u, rate) : 1 - 0.5f * std::pow(2 - u, rate);
    }
};

/// Passes another action's time through a curve.
class CCActionEase : public CCActionInterval {
public:
    void startWithTarget(const ObjectRef& target) override;
    void update(float time) override { _inner->update(time); }
    void stop() override;

protected:
    bool initWithAction(CCActionIntervalPtr action);
    CCActionIntervalPtr _inner;
};

class CCEaseRateAction : public CCActionEase {
protected:
    /// None when the action is missing.
    template <class T>
    static std::shared_ptr<T> make(CCActionIntervalPtr action, float rate) {
        auto ease = std::make_shared<T>();
        return static_cast<CCEaseRateAction&>(*ease).initWithAction(std::move(action), rate) ? ease : nullptr;
    }
    bool initWithAction(CCActionIntervalPtr action, float rate);
    float _rate = 1;
};

class CCEaseIn : public CCEaseRateAction {
public:
    static std::shared_ptr<CCEaseIn> create(CCActionIntervalPtr action, float rate) {
        return make<CCEaseIn>(std::move(action), rate);
    }
    void update(float time) override { _inner->update(CCTweenfunc::easeIn(time, _rate)); }
};

class CCEaseOut : public CCEaseRateAction {
public:
    static std::shared_ptr<CCEaseOut> create(CCActionIntervalPtr action, float rate) {
        return make<CCEaseOut>(std::move(action), rate);
    }
    void update(float time) override { _inner->update(CCTweenfunc::easeOut(time, _rate)); }
};

class CCEaseInOut : public CCEaseRateAction {
public:
    static std::shared_ptr<CCEaseInOut> create(CCActionIntervalPtr action, float rate) {
        return make<CCEaseInOut>(std::move(action), rate);
    }
    void update(float time) override { _inner->update(CCTweenfunc::easeInOut(time, _rate)); }
};

class CCEaseBackIn : public CCActionEase {
public:
    // Needs an existing action, since a constructor cannot answer with none as make does.
    explicit CCEaseBackIn(CCActionIntervalPtr action) { initWithAction(std::move(action)); }
    void update(float time) override { _inner->update(CCTweenfunc::backEaseIn(time)); }
};

class CCEaseBackOut : public CCEaseBackIn {  ///< the same curve
public:
    using CCEaseBackIn::CCEaseBackIn;
};

}
