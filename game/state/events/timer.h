#pragma once
#include "game/foundation/singletons.h"

namespace zr {

/// What moves with the level clock. One that is a component, or otherwise tracked, is passed over after its end.
class UpdateHandler {
public:
    virtual ~UpdateHandler() = default;
    virtual void update(double elapsed, double dtMs) = 0;  ///< milliseconds of the level; the second one is scaled
};
/// The same for what has to move after all others.
class ForceUpdateHandler {
public:
    virtual ~ForceUpdateHandler() = default;
    virtual void forceUpdate(double elapsed, double dtMs) = 0;
};

/// The clock of a running level. Everything in the level moves with it, so that a popup which pauses it freezes the
/// level as a whole. It is steady: changes of the device's clock do not reach it.
class Timer : public ZRMonoSingleton<Timer, endsWithSave(26)> {
public:
    void start();  ///< from 0; forgets the pending actions
    void stop();   ///< forgets the handlers too
    void pause();
    void resume();
    bool getPaused() const { return _paused; }
    bool TimerEnable() const { return _isUpdate; }
    double elapsedTime() const { return _elpasedTime; }  ///< milliseconds without the pauses
    void setSpeedMult(float mult);                       ///< for developers: also speeds all animations up
    float getSpeedMult() const { return _speedMult; }

    void addUpdateHandler(UpdateHandler* handler);
    bool hasUpdateHandler(const UpdateHandler* handler) const;
    void removeUpdateHandler(const UpdateHandler* handler);
    void addForceUpdateHandler(ForceUpdateHandler* handler);
    bool hasForceUpdateHandler(const ForceUpdateHandler* handler) const;
    void removeForceUpdateHandler(const ForceUpdateHandler* handler);

    /// Runs `action` once, after that many milliseconds of the level; never when `owner` is gone.
    template <class T>
    void addTimer(float delay, engine::Handler<> action, T* owner) {
        if constexpr (std::is_base_of_v<engine::Tracked, T>) action = action.ownedBy(owner);
        _timerHandler.push_back({_elpasedTime, delay, std::move(action), addressOf(owner)});
    }
    template <class T>
    void removeTimer(const engine::Handler<>& action, T* owner) {
        const void* address = addressOf(owner);
        std::erase_if(_timerHandler, [&](const TimerAction& t) { return t.equals(action, address); });
    }

protected:
    void Initialize() override {}
    void onFrame() override;

private:
    template <class H>
    struct Listener {
        H* handler;
        bool tracked;
        Ref<const engine::Tracked> life;  // of a tracked one
        bool isAlive() const { return !tracked || life; }
    };
    struct TimerAction {
        double startTime;
        float delay;
        engine::Handler<> action;
        const void* owner;
        bool done = false;

        void execute() const {
            const engine::Handler<> call = action;  // a copy: it may change the list
            call();
        }
        bool timeUp(double elapsedTime) const { return startTime + delay < elapsedTime; }
        bool equals(const engine::Handler<>& call, const void* target) const {
            return owner == target && action == call;
        }
    };
    template <class T>
    static const void* addressOf(T* owner) {  // the same, whatever class the caller sees
        if constexpr (std::is_polymorphic_v<T>)
            return dynamic_cast<const void*>(owner);
        else
            return owner;
    }
    void runDueActions();

    double _startTime = 0, _elpasedTime = 0, _totalPausedTime = 0, _lastPauseTime = 0;
    bool _paused = false, _isUpdate = false;
    float _speedMult = 1;
    std::vector<Listener<UpdateHandler>> _updateHandler;
    std::vector<Listener<ForceUpdateHandler>> _forceUpdateHandler;
    std::vector<TimerAction> _timerHandler;
};

}
