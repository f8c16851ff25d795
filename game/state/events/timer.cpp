#include "game/state/events/timer.h"

#include "game/foundation/util/game_util.h"
#include "game/state/events/event_dispatcher.h"

namespace zr {

namespace {
template <class List, class H>
auto findHandler(List& list, const H* handler) {
    // The entry of a destroyed handler stays until the next pass, and a new one may have got its address.
    return std::ranges::find_if(list,
                                [&](auto& listener) { return listener.handler == handler && listener.isAlive(); });
}

template <class List, class H>
void addHandler(List& list, H* handler, std::string_view complaint) {
    if (findHandler(list, handler) != list.end()) return engine::logError(complaint, typeid(*handler).name());
    const auto* tracked = dynamic_cast<const engine::Tracked*>(handler);
    list.push_back({handler, tracked != nullptr, tracked});
}

template <class List, class H>
void removeHandler(List& list, const H* handler) {
    if (auto found = findHandler(list, handler); found != list.end()) list.erase(found);
}

// By index, since handlers add, remove and stop the clock while they run.
template <class List, class F>
void callEach(List& list, F call) {
    std::erase_if(list, [](auto& listener) { return !listener.isAlive(); });
    for (size_t i = 0; i < list.size(); ++i)
        if (list[i].isAlive()) call(*list[i].handler);
}
}

void Timer::start() {
    resume();  // a replay begins from a clock that stands, and what stood still with it goes on
    _timerHandler.clear();
    _startTime = GameUtil::GetMonotonicMilliseconds();
    _elpasedTime = _totalPausedTime = _lastPauseTime = 0;
    _isUpdate = true;
}

void Timer::stop() {
    _isUpdate = false;
    _updateHandler.clear();
    _forceUpdateHandler.clear();
    _timerHandler.clear();
}

void Timer::pause() {
    if (_paused) return;
    _paused = true;
    _lastPauseTime = GameUtil::GetMonotonicMilliseconds();
    dispatch<TIMER_PAUSE>();
}

void Timer::resume() {
    if (!_paused) return;
    _paused = false;
    _totalPausedTime += GameUtil::GetMonotonicMilliseconds() - _lastPauseTime;
    dispatch<TIMER_RESUME>();
}

void Timer::setSpeedMult(float mult) {
    _speedMult = mult;
    engine::clock().scale = mult;
}

void Timer::addUpdateHandler(UpdateHandler* handler) {
    addHandler(_updateHandler, handler, "found duplicate update handler:");
}
bool Timer::hasUpdateHandler(const UpdateHandler* handler) const {
    return findHandler(_updateHandler, handler) != _updateHandler.end();
}
void Timer::removeUpdateHandler(const UpdateHandler* handler) { removeHandler(_updateHandler, handler); }
void Timer::addForceUpdateHandler(ForceUpdateHandler* handler) {
    addHandler(_forceUpdateHandler, handler, "found duplicate force update handler:");
}
bool Timer::hasForceUpdateHandler(const ForceUpdateHandler* handler) const {
    return findHandler(_forceUpdateHandler, handler) != _forceUpdateHandler.end();
}
void Timer::removeForceUpdateHandler(const ForceUpdateHandler* handler) { removeHandler(_forceUpdateHandler, handler); }

void Timer::onFrame() {
    if (!_isUpdate || _paused) return;
    const double before = _elpasedTime;
    _elpasedTime = GameUtil::GetMonotonicMilliseconds() - _startTime - _totalPausedTime;
    const double delta = before > 0 ? (_elpasedTime - before) * _speedMult : 0;
    const double elapsed = _elpasedTime;

    callEach(_updateHandler, [&](UpdateHandler& handler) { handler.update(elapsed, delta); });
    callEach(_forceUpdateHandler, [&](ForceUpdateHandler& handler) { handler.forceUpdate(elapsed, delta); });
    runDueActions();
}

void Timer::runDueActions() {
    for (size_t i = 0; i < _timerHandler.size(); ++i) {
        TimerAction& due = _timerHandler[i];
        if (due.done || !due.timeUp(_elpasedTime)) continue;
        due.done = true;
        due.execute();
    }
    std::erase_if(_timerHandler, [](const TimerAction& timer) { return timer.done; });
}

}
