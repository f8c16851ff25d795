/*
 * Drives coroutines and timed repeating calls for components. start() runs a routine at once up to
 * its first wait; from then on step() and endFrame() resume it when the reason noted in its Run is
 * met. Nested routines form a stack of frames: the Run points at the top one, each promise at its
 * caller, and the loop in advance() alone resumes them. Calls into user code can start or stop
 * routines, so the lists are copied before they are walked.
 */
#include "engine/motion/routine.h"

#include <algorithm>
#include <string>
#include <vector>

#include "engine/core/guard.h"
#include "engine/scene/component.h"

namespace engine {

Routine::~Routine() {
    if (frame_) frame_.destroy();
}

void detail::Waiting::await_suspend(std::coroutine_handle<Routine::Promise> frame) {
    Run& run = *frame.promise().run;
    // All frames of one routine share this Run, so a wait deep inside a child is seen by the
    // driver.
    run.wait = wait;
    run.wake = clock().time + seconds;
    run.condition = std::move(condition);
}

void Routine::Promise::Child::await_suspend(std::coroutine_handle<Promise> caller) {
    frame.promise().run = caller.promise().run;
    frame.promise().parent = caller;
    caller.promise().run->top = frame;  // the driver goes on with it; no frame resumes another one
}
void Routine::Promise::Child::await_resume() {
    // A child's exception surfaces at the caller's co_await, where it can be caught. The frame is
    // null when an empty Routine was awaited.
    if (frame && frame.promise().failure) std::rethrow_exception(frame.promise().failure);
}

namespace {
using Frame = std::coroutine_handle<Routine::Promise>;

struct Running {
    std::shared_ptr<detail::Run> run;
    Frame outermost;  // owns all frames above it
    Ref<Component> owner;
    const Component* ownerKey;
};
struct Repeating {
    Ref<Component> owner;
    const Component* ownerKey;
    std::string name;
    std::function<void()> action;
    double due;
    Seconds interval;
    bool over = false;
};
}

struct Routines::Impl {
    std::vector<Running> running;
    std::vector<std::shared_ptr<Repeating>> repeating;

    void end(Running& r) {
        r.run->done = true;
        r.run->top = nullptr;
        // Destroying the outermost frame takes its children along, as each caller's frame holds
        // the Child that owns the next one.
        if (r.outermost) std::exchange(r.outermost, nullptr).destroy();
    }

    /// Runs one routine on to its next wait.
    void advance(Running r) {
        detail::Run& run = *r.run;
        run.running = true;
        run.wait = detail::Wait::None;
        while (run.top && !run.stop) {
            const Frame frame = run.top;
            frame.resume();
            if (frame.done()) {
                const Frame parent = frame.promise().parent;
                // Without a parent there is no co_await left to rethrow the failure, so it is
                // reported here.
                if (!parent && frame.promise().failure)
                    guarded("a routine", *r.ownerKey, [&] { std::rethrow_exception(frame.promise().failure); });
                run.top = parent;
                run.wait = detail::Wait::None;
                continue;
            }
            // A frame that neither finished nor waits has put a child on top, so the loop goes on
            // with that.
            if (run.wait != detail::Wait::None) break;
        }
        run.running = false;
        if (!run.top || run.stop) finish(run);
    }

    void finish(const detail::Run& run) {
        const auto it = std::ranges::find(running, &run, [](const Running& r) { return r.run.get(); });
        if (it == running.end()) return;
        // It leaves the list before its frame is destroyed, since destructors of its locals may
        // call back into this class.
        Running ended = std::move(*it);
        running.erase(it);
        end(ended);
    }
};

Routines::Routines() : impl_(std::make_unique<Impl>()) {}
Routines::~Routines() {
    for (Running& r : std::exchange(impl_->running, {})) impl_->end(r);
}

RoutineHandle Routines::start(Component& owner, Routine routine) {
    RoutineHandle handle;
    const Frame frame = std::exchange(routine.frame_, nullptr);
    if (!frame) return handle;
    if (!Ref(&owner)) return frame.destroy(), handle;  // started by a component that has just ended itself
    handle.run_ = std::make_shared<detail::Run>();
    handle.run_->top = frame;
    frame.promise().run = handle.run_;
    const Running r{handle.run_, frame, &owner, &owner};
    // It must be listed before it first runs, so that finish() finds it even when it ends without
    // waiting.
    impl_->running.push_back(r);
    impl_->advance(r);
    return handle;
}

void Routines::stop(RoutineHandle routine) {
    if (routine.done()) return;
    routine.run_->stop = true;  // one that is running ends at its next wait
    // A frame cannot be destroyed while it executes, so a running one is left to advance().
    if (!routine.run_->running) impl_->finish(*routine.run_);
}

void Routines::stopAll(const Component& owner) {
    // stop() edits the running list, hence the handles are gathered first.
    std::vector<RoutineHandle> mine;
    for (const Running& r : impl_->running)
        if (r.ownerKey == &owner) mine.emplace_back().run_ = r.run;
    for (const RoutineHandle& handle : mine) stop(handle);
}

void Routines::repeat(Component& owner, std::string name, std::function<void()> action, Seconds first,
                      Seconds interval) {
    stopRepeating(owner, name);
    impl_->repeating.push_back(std::make_shared<Repeating>(
        Repeating{&owner, &owner, std::move(name), std::move(action), clock().time + first, interval}));
}
void Routines::stopRepeating(const Component& owner, std::string_view name) {
    // The mark also reaches the copy that step() may be walking through, which erasing alone would
    // not.
    for (auto& r : impl_->repeating)
        if (r->ownerKey == &owner && (name.empty() || r->name == name)) r->over = true;
    std::erase_if(impl_->repeating, [](auto& r) { return r->over; });
}
bool Routines::isRepeating(const Component& owner, std::string_view name) const {
    return std::ranges::any_of(impl_->repeating, [&](auto& r) { return r->ownerKey == &owner && r->name == name; });
}

void Routines::step() {
    const double now = clock().time;
    auto isDue = [now](const Running& r) {
        switch (r.run->wait) {
            case detail::Wait::Frame: return true;
            case detail::Wait::Seconds: return r.run->wake <= now + 1e-9;
            case detail::Wait::Until: {
                bool met = true;  // a condition that fails ends the wait, and its routine goes on
                guarded("a routine's condition", *r.ownerKey, [&] { met = r.run->condition(); });
                return met;
            }
            default: return false;
        }
    };
    const std::vector<Running> all = impl_->running;
    for (const Running& r : all)
        if (!r.run->done && !r.run->stop && !r.run->running && isDue(r)) impl_->advance(r);

    const std::vector<std::shared_ptr<Repeating>> calls = impl_->repeating;
    for (const auto& r : calls) {
        if (r->over || !r->owner || r->due > now + 1e-9) continue;
        // One call per step, with the backlog cut to one interval: due at 10 with interval 1 and
        // now 15.5, the next is due at 14.5, not 11.
        if (r->interval > 0)
            r->due = std::max(r->due + r->interval, now - r->interval);
        else
            r->over = true;
        guarded(r->name, *r->owner, [&] { r->action(); });
    }
    std::erase_if(impl_->repeating, [](auto& r) { return r->over || !r->owner; });
}

void Routines::endFrame() {
    // Whoever waits for the end of the frame again during this walk is resumed by the next call,
    // as the copy holds each routine once.
    const std::vector<Running> all = impl_->running;
    for (const Running& r : all)
        if (!r.run->done && !r.run->stop && r.run->wait == detail::Wait::EndOfFrame) impl_->advance(r);
}

int Routines::count() const { return int(impl_->running.size()); }

}
