/*
 * Ties an ease to the action inside it: the wrapper takes over its duration and passes each start
 * and stop on to it.
 */
#include "game/foundation/actions/cc_ease.h"

namespace zr {

bool CCActionEase::initWithAction(CCActionIntervalPtr action) {
    if (!action) {
        engine::logError("ccAction is null");
        return false;
    }
    _inner = std::move(action);
    return initWithDuration(_inner->getDuration());
}

void CCActionEase::startWithTarget(const ObjectRef& target) {
    CCActionInterval::startWithTarget(target);
    _inner->startWithTarget(target);
}

void CCActionEase::stop() {
    _inner->stop();
    CCActionInterval::stop();
}

bool CCEaseRateAction::initWithAction(CCActionIntervalPtr action, float rate) {
    // Without an action the rate stays untouched and the caller is told by false.
    if (!CCActionEase::initWithAction(std::move(action))) return false;
    _rate = rate;
    return true;
}

}
