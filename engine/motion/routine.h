#pragma once
#if !defined(__clang__)
#error "build with clang++-16: gcc 12 miscompiles co_await"
#endif
#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <utility>

#include "engine/core/clock.h"

/// Routines: functions that wait without blocking. A component starts them and they end with it.
///
///     engine::Routine Door::open(int times) {      // parameters by value, never by reference
///         while (times--) {
///             swing();
///             co_await engine::seconds(0.5);       // afterwards test references again
///         }
///     }
///     startRoutine(open(3));
///
/// What can be waited for: nextFrame, endOfFrame, seconds, until, another routine or the handle of a running one, and
/// everything with `done()`: a tween, a scene load, a web request. Never start a lambda that captures: it dies at once.
namespace engine {

class Component;
class Routines;

class [[nodiscard]] Routine {
public:
    struct Promise;
    using promise_type = Promise;
    Routine(Routine&& other) noexcept : frame_(std::exchange(other.frame_, nullptr)) {}
    Routine& operator=(Routine&&) = delete;
    ~Routine();  // one that was never started just goes

private:
    friend class Routines;
    friend struct Promise;
    explicit Routine(std::coroutine_handle<Promise> frame) : frame_(frame) {}
    std::coroutine_handle<Promise> frame_;
};

namespace detail {
enum class Wait : uint8_t { None, Frame, EndOfFrame, Seconds, Until };
struct Run {  // one started routine with all that it called
    std::coroutine_handle<Routine::Promise> top;
    Wait wait = Wait::None;
    double wake = 0;
    std::function<bool()> condition;
    bool stop = false, running = false, done = false;
};
struct Waiting {  // suspends the running routine with this reason
    Wait wait;
    double seconds = 0;
    std::function<bool()> condition;
    bool await_ready() const noexcept { return false; }
    void await_suspend(std::coroutine_handle<Routine::Promise> frame);
    void await_resume() const noexcept {}
};
}

/// A started routine. Empty handles count as over.
class RoutineHandle {
public:
    bool done() const { return !run_ || run_->done; }
    explicit operator bool() const { return !done(); }

private:
    friend class Routines;
    std::shared_ptr<detail::Run> run_;
};

inline detail::Waiting nextFrame() { return {detail::Wait::Frame, 0, {}}; }
inline detail::Waiting endOfFrame() { return {detail::Wait::EndOfFrame, 0, {}}; }
inline detail::Waiting seconds(Seconds scaled) { return {detail::Wait::Seconds, scaled, {}}; }
/// Asked once per frame, for the first time in the next step.
inline detail::Waiting until(std::function<bool()> condition) { return {detail::Wait::Until, 0, std::move(condition)}; }

template <class T>
concept Finishable = requires(const T& t) {
    { t.done() } -> std::convertible_to<bool>;
};

struct Routine::Promise {
    std::shared_ptr<detail::Run> run;
    std::coroutine_handle<Promise> parent;
    std::exception_ptr failure;

    Routine get_return_object() { return Routine(std::coroutine_handle<Promise>::from_promise(*this)); }
    std::suspend_always initial_suspend() noexcept { return {}; }
    std::suspend_always final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception() { failure = std::current_exception(); }

    struct Child {  // a routine called by a routine: runs on top of it
        std::coroutine_handle<Promise> frame;
        bool await_ready() const noexcept { return !frame; }
        void await_suspend(std::coroutine_handle<Promise> caller);
        void await_resume();
        Child(std::coroutine_handle<Promise> frame) : frame(frame) {}
        Child(const Child&) = delete;
        ~Child() {
            if (frame) frame.destroy();
        }
    };
    Child await_transform(Routine&& routine) { return Child(std::exchange(routine.frame_, nullptr)); }
    detail::Waiting await_transform(detail::Waiting waiting) { return waiting; }
    template <Finishable T>
    detail::Waiting await_transform(T thing) {
        return {detail::Wait::Until, 0, [thing = std::move(thing)] { return bool(thing.done()); }};
    }
    template <class T>
        requires requires(T& t) { t.wait(); }
    detail::Waiting await_transform(T thing) {
        return thing.wait();
    }
};

/// All running routines and repeating calls of a game.
class Routines {
public:
    RoutineHandle start(Component& owner, Routine routine);
    void stop(RoutineHandle routine);
    void stopAll(const Component& owner);
    void repeat(Component& owner, std::string name, std::function<void()> action, Seconds first, Seconds interval);
    void stopRepeating(const Component& owner, std::string_view name);  ///< "" stops all of the owner
    bool isRepeating(const Component& owner, std::string_view name) const;

    void step();      ///< resumes the routines that are due, then runs the repeating calls
    void endFrame();  ///< those that wait for the end of the frame
    int count() const;
    Routines();
    ~Routines();

private:
    struct Impl;
    std::unique_ptr<Impl> impl_;
};

Routines& routines();

}
