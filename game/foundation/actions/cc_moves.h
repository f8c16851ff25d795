#pragma once
#include "game/foundation/actions/cc_action.h"
#include "game/prelude.h"

namespace zr {

// Places are in the world. A flight on a curve or in hops leaves its object at z = 0.

/// By an offset; keeps what something else moves meanwhile.
class CCMoveBy : public CCActionInterval {
public:
    CCMoveBy() = default;
    CCMoveBy(float duration, engine::Vec3 delta) : _positionDelta(delta) { initWithDuration(duration); }
    void startWithTarget(const ObjectRef& target) override;
    void update(float time) override;

protected:
    engine::Vec3 _positionDelta, _startPosition, _previousPosition;
};

class CCMoveTo : public CCMoveBy {
public:
    static std::shared_ptr<CCMoveTo> create(float duration, engine::Vec3 position);
    void startWithTarget(const ObjectRef& target) override;

protected:
    bool initWithDuration(float d, engine::Vec3 position);
    engine::Vec3 _endPosition;
};

/// Starts from the size that the object had when the scene's first effect touched it, whatever its size is now: so a
/// pulse that is cut off and begun again does not creep.
class CCScaleTo : public CCActionInterval {
public:
    static std::shared_ptr<CCScaleTo> create(float duration, engine::Vec3 scale);
    static std::shared_ptr<CCScaleTo> create(float duration, float scale);
    static std::shared_ptr<CCScaleTo> create(float duration, float x, float y, float z);
    void startWithTarget(const ObjectRef& target) override;
    void update(float time) override;

protected:
    bool initWithDuration(float d, engine::Vec3 scale);
    engine::Vec3 _start, _end, _delta;
};

class CCScaleBy : public CCScaleTo {
public:
    CCScaleBy(float duration, engine::Vec3 factors) { initWithDuration(duration, factors); }
    void startWithTarget(const ObjectRef& target) override;
};

class CCRotateBy : public CCActionInterval {
public:
    CCRotateBy(float duration, engine::Vec3 angles) : _deltaAngle(angles) { initWithDuration(duration); }
    void startWithTarget(const ObjectRef& target) override;
    void update(float time) override;

protected:
    engine::Vec3 _deltaAngle, _startAngle;
};

class CCRotateTo : public CCRotateBy {
public:
    CCRotateTo(float duration, engine::Vec3 angles) : CCRotateBy(duration, {}), _dstAngle(angles) {}
    void startWithTarget(const ObjectRef& target) override;

protected:
    engine::Vec3 _dstAngle;
};

class CCJumpBy : public CCActionInterval {
public:
    CCJumpBy(float duration, engine::Vec2 delta, float height, int jumps);
    void startWithTarget(const ObjectRef& target) override;
    void update(float time) override;

protected:
    engine::Vec2 _startPosition, _delta;
    float _height;
    int _jumps;
};

class CCJumpTo : public CCJumpBy {
public:
    CCJumpTo(float duration, engine::Vec2 position, float height, int jumps)
        : CCJumpBy(duration, {}, height, jumps), _endPosition(position) {}
    void startWithTarget(const ObjectRef& target) override;

protected:
    engine::Vec2 _endPosition;
};

struct CCBezierConfig {
    engine::Vec2 endPosition, controlPoint_1, controlPoint_2;
};

/// A cubic flight; the points count from where the object starts.
class CCBezierBy : public CCActionInterval {
public:
    CCBezierBy() = default;
    CCBezierBy(float duration, const CCBezierConfig& config) : _config(config) { initWithDuration(duration); }
    void startWithTarget(const ObjectRef& target) override;
    void update(float time) override;

protected:
    CCBezierConfig _config;
    engine::Vec2 _startPosition, _previousPosition;
};

/// The same to points in the world.
class CCBezierTo : public CCBezierBy {
public:
    static std::shared_ptr<CCBezierTo> create(float duration, const CCBezierConfig& config);
    void startWithTarget(const ObjectRef& target) override;

protected:
    bool initWithDuration(float d, const CCBezierConfig& config);
    CCBezierConfig _toConfig;
};

struct CCBezierConfig2 {
    engine::Vec2 startPoint, controlPoint, endPoint;
};

/// A quadratic flight that begins at its own start point, wherever the object was.
class CCBezierTo2 : public CCActionInterval {
public:
    static std::shared_ptr<CCBezierTo2> create(float duration, const CCBezierConfig2& config);
    void update(float time) override;

protected:
    bool initWithDuration(float d, const CCBezierConfig2& config);
    CCBezierConfig2 _config;
};

}
