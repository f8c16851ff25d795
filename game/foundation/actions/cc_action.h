#pragma once
#include <array>

#include "game/prelude.h"

/// Actions move, scale and time scene objects: made by `create`, given to an object by `CCNode::runAction`, and stepped
/// by `CCActionManager` until they are done.
///
///     CCNode::create(dish)->runAction(CCSequence::create({CCMoveTo::create(0.3f, tray), CCCallFunc::create(land)}));
namespace zr {

class CCAction {
public:
    static inline const std::string INVALID_TAG = "-1";
    static constexpr float kShortest = 1.1920929e-7f;  ///< stands for every duration that is not above 0

    virtual ~CCAction() = default;
    virtual bool isDone() const { return true; }
    virtual void startWithTarget(const ObjectRef& target);
    virtual void step(float dt);      ///< seconds
    virtual void update(float time);  ///< 0 to 1
    virtual void stop() { _target = nullptr; }

    const ObjectRef& getOriginalTarget() const { return _originalTarget; }
    const std::string& getTag() const { return _tag; }
    void setTag(std::string tag) { _tag = std::move(tag); }

protected:
    ObjectRef _originalTarget;  // stays after the stop
    ObjectRef _target;
    std::string _tag = INVALID_TAG;
};
using CCActionPtr = std::shared_ptr<CCAction>;

class CCFiniteTimeAction : public CCAction {
public:
    float getDuration() const { return _duration; }

protected:
    float _duration = 0;
};
using CCFiniteTimeActionPtr = std::shared_ptr<CCFiniteTimeAction>;

/// Done in one step.
class CCActionInstant : public CCFiniteTimeAction {
public:
    void step(float) override { update(1); }
    void update(float) override {}
};

class CCCallFunc : public CCActionInstant {
public:
    static std::shared_ptr<CCCallFunc> create(Callback callback);
    void update(float) override;

protected:
    bool initWithFunction(Callback callback);
    Callback _function;
};

class CCHide : public CCActionInstant {
public:
    void update(float) override;
};
class CCShow : public CCActionInstant {
public:
    void update(float) override;
};

class CCRemoveSelf : public CCActionInstant {
public:
    static std::shared_ptr<CCRemoveSelf> create() { return std::make_shared<CCRemoveSelf>(); }
    void update(float) override;
};

/// Fills the second place of a sequence or spawn of one.
class CCExtraAction : public CCFiniteTimeAction {
public:
    static std::shared_ptr<CCExtraAction> create() { return std::make_shared<CCExtraAction>(); }
    void step(float) override {}
    void update(float) override {}
};

/// Runs over its duration: update(0) in its first step, however long that frame was, update(1) in its last.
class CCActionInterval : public CCFiniteTimeAction {
public:
    float getElapsed() const { return _elapsed; }
    bool isDone() const override { return _elapsed >= _duration; }
    void startWithTarget(const ObjectRef& target) override;
    void step(float dt) override;

protected:
    bool initWithDuration(float d);
    float _elapsed = 0;
    bool _firstTick = true;
};
using CCActionIntervalPtr = std::shared_ptr<CCActionInterval>;

class CCDelayTime : public CCActionInterval {
public:
    static std::shared_ptr<CCDelayTime> create(float duration);
    void update(float) override {}
};

/// One after the other. Longer lists are pairs of pairs.
class CCSequence : public CCActionInterval {
public:
    using List = std::vector<CCFiniteTimeActionPtr>;
    static std::shared_ptr<CCSequence> create(const List& actions);  ///< none for an empty list
    static std::shared_ptr<CCSequence> createWithVariableList(const List& actions) { return create(actions); }
    static std::shared_ptr<CCSequence> variadicCreate(const List& actions) { return create(actions); }
    /// None when one of them is missing.
    static std::shared_ptr<CCSequence> createWithTwoActions(CCFiniteTimeActionPtr first, CCFiniteTimeActionPtr second);

    void startWithTarget(const ObjectRef& target) override;
    void update(float time) override;
    void stop() override;

protected:
    bool initWithTwoActions(CCFiniteTimeActionPtr a, CCFiniteTimeActionPtr b);
    std::array<CCFiniteTimeActionPtr, 2> _actions;
    float _split = 0;
    int _last = -1;
};

/// Side by side; as long as the longest.
class CCSpawn : public CCActionInterval {
public:
    using List = CCSequence::List;
    static std::shared_ptr<CCSpawn> create(const List& actions);
    static std::shared_ptr<CCSpawn> createWithVariableList(const List& actions) { return create(actions); }
    static std::shared_ptr<CCSpawn> variadicCreate(const List& actions) { return create(actions); }
    static std::shared_ptr<CCSpawn> createWithTwoActions(CCFiniteTimeActionPtr first, CCFiniteTimeActionPtr second);

    void startWithTarget(const ObjectRef& target) override;
    void update(float time) override;
    void stop() override;

protected:
    bool initWithTwoActions(CCFiniteTimeActionPtr a, CCFiniteTimeActionPtr b);
    CCFiniteTimeActionPtr _one, _two;
};

class CCRepeat : public CCActionInterval {
public:
    CCRepeat(CCFiniteTimeActionPtr action, int times);
    bool isDone() const override { return _total == _times; }
    void startWithTarget(const ObjectRef& target) override;
    void update(float time) override;
    void stop() override;

protected:
    int _times, _total = 0;
    float _nextDt = 0;
    bool _actionInstant;
    CCFiniteTimeActionPtr _innerAction;
};

class CCRepeatForever : public CCActionInterval {
public:
    explicit CCRepeatForever(CCActionIntervalPtr action);
    bool isDone() const override { return false; }
    void startWithTarget(const ObjectRef& target) override;
    void step(float dt) override;

protected:
    CCActionIntervalPtr _innerAction;
};

}
