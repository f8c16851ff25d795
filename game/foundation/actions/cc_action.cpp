/*
 * Turns frame time into progress and passes it down through nested actions. An interval's step
 * adds up seconds and calls update with a fraction from 0 to 1; sequences, spawns and repeats
 * translate that fraction for their children, which they start, update and stop themselves but
 * never step. CCRepeatForever is the exception and drives its inner action through step. An action
 * has to be started before its first step, because the start sets the target and resets the
 * progress.
 */
#include "game/foundation/actions/cc_action.h"

namespace zr {

using Target = const ObjectRef&;

void CCAction::startWithTarget(Target target) { _originalTarget = _target = target; }
void CCAction::step(float) { engine::logInfo("[Action step]. override me"); }
void CCAction::update(float) { engine::logInfo("[Action update]. override me"); }

std::shared_ptr<CCCallFunc> CCCallFunc::create(Callback callback) {
    auto action = std::make_shared<CCCallFunc>();
    action->initWithFunction(std::move(callback));
    return action;
}
bool CCCallFunc::initWithFunction(Callback callback) {
    _function = std::move(callback);
    return true;
}
void CCCallFunc::update(float) {
    if (_function) _function();
}

void CCHide::update(float) {
    if (_target) _target->setActive(false);
}
void CCShow::update(float) {
    if (_target) _target->setActive(true);
}
void CCRemoveSelf::update(float) { engine::destroy(_target); }

bool CCActionInterval::initWithDuration(float d) {
    // A duration of 0 or less becomes the shortest one, so that the divisions by _duration further
    // down never meet a zero.
    _duration = d > 0 ? d : kShortest;
    _elapsed = 0;
    _firstTick = true;
    return true;
}

void CCActionInterval::startWithTarget(Target target) {
    CCAction::startWithTarget(target);
    _elapsed = 0;
    _firstTick = true;
}

void CCActionInterval::step(float dt) {
    // The first step counts no time. With a duration of 1 and steps of 0.4 the updates get 0, 0.4,
    // 0.8 and then 1, clamped from 1.2.
    if (std::exchange(_firstTick, false))
        _elapsed = 0;
    else
        _elapsed += dt;
    update(std::clamp(_elapsed / std::max(_duration, kShortest), 0.f, 1.f));
}

std::shared_ptr<CCDelayTime> CCDelayTime::create(float duration) {
    auto action = std::make_shared<CCDelayTime>();
    action->initWithDuration(duration);
    return action;
}

namespace {

/// pair(pair(pair(a, b), c), d): a list as nested pairs.
template <class Pair>
std::shared_ptr<Pair> fold(const std::vector<CCFiniteTimeActionPtr>& actions) {
    if (actions.empty()) return nullptr;
    // The filler has a duration of 0, so the pair lasts as long as its one real action.
    if (actions.size() == 1) return Pair::createWithTwoActions(actions[0], CCExtraAction::create());
    std::shared_ptr<Pair> all = Pair::createWithTwoActions(actions[0], actions[1]);
    // A missing action makes its pair null, and a null pair makes the next one null too, so one
    // gap anywhere in the list gives no action at all.
    for (size_t i = 2; i < actions.size(); ++i) all = Pair::createWithTwoActions(all, actions[i]);
    return all;
}

}

std::shared_ptr<CCSequence> CCSequence::create(const List& actions) { return fold<CCSequence>(actions); }

std::shared_ptr<CCSequence> CCSequence::createWithTwoActions(CCFiniteTimeActionPtr first,
                                                             CCFiniteTimeActionPtr second) {
    auto action = std::make_shared<CCSequence>();
    return action->initWithTwoActions(std::move(first), std::move(second)) ? action : nullptr;
}

bool CCSequence::initWithTwoActions(CCFiniteTimeActionPtr a, CCFiniteTimeActionPtr b) {
    if (!a || !b) return false;
    initWithDuration(a->getDuration() + b->getDuration());
    _actions = {std::move(a), std::move(b)};
    return true;
}

void CCSequence::startWithTarget(Target target) {
    CCActionInterval::startWithTarget(target);
    // The share of the whole that belongs to the first action: 1 second followed by 3 gives 0.25.
    // Two instants give 0, so the first is passed over in the very first update.
    _split = _actions[0]->getDuration() / _duration;
    // Neither child has been started yet.
    _last = -1;
}

void CCSequence::update(float time) {
    const int found = time < _split ? 0 : 1;
    float local = 1;
    if (found == 0) {
        // Stretches the first share to 0 to 1: with a split of 0.25, a time of 0.125 becomes 0.5.
        if (_split != 0) local = time / _split;
        if (_last == 1) {  // time went back
            _actions[1]->update(0);
            _actions[1]->stop();
        }
    } else {
        // The same for the second share: with a split of 0.25, a time of 0.625 becomes 0.375 /
        // 0.75 = 0.5. A split of 1 means a second action without length, which gets 1 at once and
        // avoids dividing by zero.
        if (_split != 1) local = (time - _split) / (1 - _split);
        if (_last == -1) _actions[0]->startWithTarget(_target);  // passed over within one step
        // The first action gets its final update and its stop before the second one starts, even
        // when a long frame jumped over its end.
        if (_last != 1) {
            _actions[0]->update(1);
            _actions[0]->stop();
        }
    }
    // An instant reports done at all times, so this keeps a callback from running again in later
    // updates. A plain interval child is never stepped here, so its elapsed time stays 0 and it
    // goes on being updated.
    if (found == _last && _actions[found]->isDone()) return;
    if (found != _last) _actions[found]->startWithTarget(_target);
    _last = found;  // before the update: a callback in it may fail, and must not run again for that
    _actions[found]->update(local);
}

void CCSequence::stop() {
    // Only the child that was started last needs a stop; the switch to the second has already
    // stopped the first.
    if (_last != -1) _actions[_last]->stop();
    CCActionInterval::stop();
}

std::shared_ptr<CCSpawn> CCSpawn::create(const List& actions) { return fold<CCSpawn>(actions); }

std::shared_ptr<CCSpawn> CCSpawn::createWithTwoActions(CCFiniteTimeActionPtr first, CCFiniteTimeActionPtr second) {
    auto action = std::make_shared<CCSpawn>();
    return action->initWithTwoActions(std::move(first), std::move(second)) ? action : nullptr;
}

bool CCSpawn::initWithTwoActions(CCFiniteTimeActionPtr a, CCFiniteTimeActionPtr b) {
    if (!a || !b) return false;
    const float first = a->getDuration(), second = b->getDuration();
    initWithDuration(std::max(first, second));
    // Both children get the same fraction, so the shorter one is followed by a delay. Of 1 and 3
    // seconds, the first becomes a sequence of 1 plus a delay of 2 and is not stretched to 3.
    auto padded = [](CCFiniteTimeActionPtr action, float rest) -> CCFiniteTimeActionPtr {
        if (rest <= 0) return action;
        return CCSequence::createWithTwoActions(std::move(action), CCDelayTime::create(rest));
    };
    _one = padded(std::move(a), second - first);
    _two = padded(std::move(b), first - second);
    return true;
}

void CCSpawn::startWithTarget(Target target) {
    CCActionInterval::startWithTarget(target);
    _one->startWithTarget(target);
    _two->startWithTarget(target);
}

void CCSpawn::update(float time) {
    _one->update(time);
    _two->update(time);
}

void CCSpawn::stop() {
    _one->stop();
    _two->stop();
    CCActionInterval::stop();
}

// Members are initialised in the order of their declaration, so the cast looks at the action
// before it is moved into _innerAction.
CCRepeat::CCRepeat(CCFiniteTimeActionPtr action, int times)
    : _times(times),
      _actionInstant(dynamic_cast<CCActionInstant*>(action.get()) != nullptr),
      _innerAction(std::move(action)) {
    initWithDuration(_innerAction->getDuration() * float(times));
}

void CCRepeat::startWithTarget(Target target) {
    _total = 0;
    // The fraction at which the current round ends, 0.25 for the first of four.
    _nextDt = _innerAction->getDuration() / _duration;
    CCActionInterval::startWithTarget(target);
    _innerAction->startWithTarget(target);
}

void CCRepeat::update(float time) {
    const float once = _innerAction->getDuration() / _duration;
    if (time < _nextDt) return _innerAction->update(std::fmod(time * float(_times), 1.f));
    // Completes every round that this step went past. With four rounds, a jump from 0 to 0.6
    // finishes two and leaves _nextDt at 0.75.
    while (time > _nextDt && _total < _times) {
        _innerAction->update(1);
        ++_total;
        _innerAction->stop();
        _innerAction->startWithTarget(_target);
        _nextDt = once * float(_total + 1);
    }
    // At exactly 1 the loop stops short of the last boundary, so the last round is counted here;
    // isDone compares the counts and would otherwise stay false.
    if (time >= 1 && _total < _times) ++_total;
    // An instant has already run once per round in the loop, and another update would run it once
    // too often.
    if (_actionInstant) return;
    if (_total == _times) {
        _innerAction->update(1);
        _innerAction->stop();
    } else {
        _innerAction->update(time - (_nextDt - once));
    }
}

void CCRepeat::stop() {
    _innerAction->stop();
    CCActionInterval::stop();
}

// The inner action advances through step alone, so this one has to be run directly and not inside
// a sequence or spawn, which call only update on their children.
CCRepeatForever::CCRepeatForever(CCActionIntervalPtr action) : _innerAction(std::move(action)) {
    initWithDuration(_innerAction->getDuration());
}

void CCRepeatForever::startWithTarget(Target target) {
    CCActionInterval::startWithTarget(target);
    _innerAction->startWithTarget(target);
}

void CCRepeatForever::step(float dt) {
    _innerAction->step(dt);
    if (!_innerAction->isDone()) return;
    const float length = _innerAction->getDuration();
    // The overrun is read before the restart, which sets the elapsed time back to 0.
    float over = _innerAction->getElapsed() - length;
    // Whole rounds that were missed are dropped: a length of 1 and an overrun of 2.5 leave 0.5.
    if (over > length) over = std::fmod(over, length);
    _innerAction->startWithTarget(_target);
    // The empty step uses up the first tick, which ignores its time; without it the overrun would
    // be lost and the loop would lag a little in every round.
    _innerAction->step(0);
    _innerAction->step(over);
}

}
