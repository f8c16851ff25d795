/*
 * Moves, scales, turns, hops and flies an object over the length of an action. A start call
 * records where the object stands, and update then turns a progress value, 0 at the start and 1 at
 * the end, into a place, size or angle. The variants that aim at a fixed goal let their base class
 * record the start and then derive the offset from it, so the base call has to come first. Without
 * a target, update does nothing.
 */
#include "game/foundation/actions/cc_moves.h"

#include "game/foundation/util/data_manager.h"

namespace zr {

using Target = const ObjectRef&;

void CCMoveBy::startWithTarget(Target target) {
    CCActionInterval::startWithTarget(target);
    if (_target) _startPosition = _previousPosition = _target->position();
}

void CCMoveBy::update(float time) {
    if (!_target) return;
    // Adds to the start whatever something else moved the object by since the last update. With a
    // start of 0 and an offset of 10, progress 0.5 writes 5; if the object is then pushed to 7,
    // the start becomes 2 and the flight ends at 12.
    _startPosition += _target->position() - _previousPosition;
    _previousPosition = _startPosition + _positionDelta * time;
    _target->setPosition(_previousPosition);
}

std::shared_ptr<CCMoveTo> CCMoveTo::create(float duration, engine::Vec3 position) {
    auto action = std::make_shared<CCMoveTo>();
    action->initWithDuration(duration, position);
    return action;
}
bool CCMoveTo::initWithDuration(float d, engine::Vec3 position) {
    _endPosition = position;
    return CCActionInterval::initWithDuration(d);
}
void CCMoveTo::startWithTarget(Target target) {
    CCMoveBy::startWithTarget(target);
    // Needs the start that the base call has just recorded. The offset is fixed here, so a push
    // during the flight shifts the end point too.
    _positionDelta = _endPosition - _startPosition;
}

std::shared_ptr<CCScaleTo> CCScaleTo::create(float duration, engine::Vec3 scale) {
    auto action = std::make_shared<CCScaleTo>();
    action->initWithDuration(duration, scale);
    return action;
}
std::shared_ptr<CCScaleTo> CCScaleTo::create(float duration, float scale) {
    return create(duration, engine::Vec3(scale, scale, scale));
}
std::shared_ptr<CCScaleTo> CCScaleTo::create(float duration, float x, float y, float z) {
    return create(duration, engine::Vec3(x, y, z));
}
bool CCScaleTo::initWithDuration(float d, engine::Vec3 scale) {
    _end = scale;
    return CCActionInterval::initWithDuration(d);
}
void CCScaleTo::startWithTarget(Target target) {
    CCActionInterval::startWithTarget(target);
    if (_target) _start = DataManagerShortcuts::RestingLocalScale(_target);
    _delta = _end - _start;
}
void CCScaleTo::update(float time) {
    if (_target) _target->setLocalScale(_start + _delta * time);
}

void CCScaleBy::startWithTarget(Target target) {
    CCScaleTo::startWithTarget(target);
    // Here _end holds factors, not a size, so the offset that the base class worked out is
    // replaced. A size of 2 with a factor of 1.5 gives 2 * 1.5 - 2 = 1, and the action ends at 3.
    _delta = _start * _end - _start;
}

void CCRotateBy::startWithTarget(Target target) {
    CCActionInterval::startWithTarget(target);
    if (_target) _startAngle = _target->localAngles();
}
void CCRotateBy::update(float time) {
    if (_target) _target->setLocalAngles(_startAngle + _deltaAngle * time);
}
void CCRotateTo::startWithTarget(Target target) {
    CCRotateBy::startWithTarget(target);
    // A plain difference on each axis, with no wrap to the shorter way: from 350 to 10 it is -340.
    _deltaAngle = _dstAngle - _startAngle;
}

CCJumpBy::CCJumpBy(float duration, engine::Vec2 delta, float height, int jumps)
    : _delta(delta), _height(height), _jumps(jumps) {
    initWithDuration(duration);
}
void CCJumpBy::startWithTarget(Target target) {
    CCActionInterval::startWithTarget(target);
    if (_target) _startPosition = _target->position().xy();
}
void CCJumpBy::update(float time) {
    if (!_target) return;
    // The fraction of the current hop. With 2 jumps, progress 0.75 gives 1.5 and so 0.5, where 4 *
    // 0.5 * 0.5 = 1 puts the object at full height; progress 1 gives 0, so it lands exactly on the
    // offset.
    const float hop = std::fmod(time * float(_jumps), 1.f);
    _target->setPosition(_startPosition + _delta * time + engine::Vec2(0, _height * 4 * hop * (1 - hop)));
}
void CCJumpTo::startWithTarget(Target target) {
    CCJumpBy::startWithTarget(target);
    _delta = _endPosition - _startPosition;
}

void CCBezierBy::startWithTarget(Target target) {
    CCActionInterval::startWithTarget(target);
    if (_target) _startPosition = _previousPosition = _target->position().xy();
}
void CCBezierBy::update(float time) {
    if (!_target) return;
    const float t = time, u = 1 - time;
    // The same correction for outside moves as in CCMoveBy.
    _startPosition += _target->position().xy() - _previousPosition;
    // The curve's first point is the start itself, an offset of zero, so its term is left out. At
    // progress 0.5 the weights are 0.375, 0.375 and 0.125.
    _previousPosition = _startPosition + _config.controlPoint_1 * (3 * t * u * u) +
                        _config.controlPoint_2 * (3 * t * t * u) + _config.endPosition * (t * t * t);
    _target->setPosition(_previousPosition);
}

std::shared_ptr<CCBezierTo> CCBezierTo::create(float duration, const CCBezierConfig& config) {
    auto action = std::make_shared<CCBezierTo>();
    action->initWithDuration(duration, config);
    return action;
}
bool CCBezierTo::initWithDuration(float d, const CCBezierConfig& config) {
    _toConfig = config;
    return CCActionInterval::initWithDuration(d);
}
void CCBezierTo::startWithTarget(Target target) {
    CCBezierBy::startWithTarget(target);
    // The values follow the field order of CCBezierConfig, where the end comes before the control
    // points.
    _config = {_toConfig.endPosition - _startPosition, _toConfig.controlPoint_1 - _startPosition,
               _toConfig.controlPoint_2 - _startPosition};
}

std::shared_ptr<CCBezierTo2> CCBezierTo2::create(float duration, const CCBezierConfig2& config) {
    auto action = std::make_shared<CCBezierTo2>();
    action->initWithDuration(duration, config);
    return action;
}
bool CCBezierTo2::initWithDuration(float d, const CCBezierConfig2& config) {
    _config = config;
    return CCActionInterval::initWithDuration(d);
}
void CCBezierTo2::update(float time) {
    if (!_target) return;
    const float t = time, u = 1 - time;
    _target->setPosition(_config.startPoint * (u * u) + _config.controlPoint * (2 * t * u) +
                         _config.endPoint * (t * t));
}

}
