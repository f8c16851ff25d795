/*
 * Moves values over time and tells callbacks about it. Factories such as moveTo wrap a getter and
 * a setter in a Motion, put it into a shared TweenState and add that to the running list; the
 * Tween handle then changes the same state. Tweens::step advances the list, and seek() turns
 * elapsed time into a turn and a share for the motion. A sequence is a tween whose steps are other
 * tweens: it seeks them itself, and the running list drops them. Callbacks may make, kill or
 * replace tweens at nearly every point, which explains the many copies and repeated checks for
 * done.
 */
#include "engine/motion/tween.h"

#include <algorithm>
#include <deque>

#include "engine/core/guard.h"
#include "engine/core/random.h"
#include "engine/scene/object.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"

namespace engine {

namespace {
/// What a tween moves: reads its start, then takes shares from 0 to 1 (eases may leave that range).
struct Motion {
    virtual ~Motion() = default;
    virtual void begin(bool relative) = 0;
    virtual void apply(float share) = 0;
};

template <class V, class Get, class Set>
struct Towards final : Motion {
    Get get;
    Set set;
    V from{}, to;
    Towards(V to, Get get, Set set) : get(std::move(get)), set(std::move(set)), to(to) {}
    void begin(bool relative) override {
        // The start is read when the tween begins, after its delay, not when it is made. Relative
        // ends are added up here once, so a repeated turn does not drift on. Colors ignore
        // relative.
        from = get();
        if constexpr (!std::is_same_v<V, Color>)
            if (relative) to = from + to;
    }
    // Share 1 sets the end itself, free of the rounding a lerp could leave.
    void apply(float share) override { set(share == 1 ? to : lerp(from, to, share)); }
};

template <class Begin, class Apply>
struct Free final : Motion {
    Begin start;
    Apply move;
    Free(Begin start, Apply move) : start(std::move(start)), move(std::move(move)) {}
    void begin(bool) override { start(); }
    void apply(float share) override { move(share); }
};
}

struct detail::TweenState {
    // One tween of a sequence with its offset from the start of a turn; `passed` means that its
    // completion has been told in this pass.
    struct Step {
        Seconds at;
        std::shared_ptr<TweenState> tween;
        bool passed = false;
    };
    std::unique_ptr<Motion> motion;
    std::vector<Step> steps;  // of a sequence, by their time
    Seconds duration = 0, wait = 0, elapsed = 0, lastStep = 0, lastInserted = 0;
    Ease ease = kDefaultEase;
    Ref<Curve> curve;
    int loops = 1, loop = 0;
    Loop kind = Loop::Restart;
    TweenId id;
    Ref<Tracked> target, owner;
    // These flags tell a reference that was never set from one whose object has gone, as both read
    // as empty.
    bool hasTarget = false, hasOwner = false, relative = false;
    bool isSequence = false, inSequence = false, started = false, paused = false, done = false;
    using Callback = std::shared_ptr<const std::function<void()>>;
    Callback onStart, onUpdate, onComplete, onKill;

    void call(const Callback& function) const {
        // Once the owner is gone its callbacks stay silent, since they may have captured it.
        if (!function || !*function || (hasOwner && !owner)) return;
        const Callback keep = function;  // a callback may replace itself
        guarded("a tween's callback", "", *keep);
    }
    bool isDead() const { return (hasTarget && !target) || (hasOwner && !owner); }
    // Negative loops run endlessly. The huge but finite number keeps the subtractions and
    // comparisons elsewhere meaningful.
    Seconds total() const { return loops < 0 ? 1e300 : duration * loops; }
    /// How long ago the first thing fell due that nobody was told yet; negative when there is none.
    Seconds overdue() const {
        // A sequence of 2 seconds with a step that ends at 1 is 0.5 overdue at 1.5. When that step
        // has passed, the end at 2 counts and the answer is -0.5.
        Seconds first = total();
        for (const Step& step : steps)
            if (!step.passed)
                first = std::min(first, loop * duration + step.at + step.tween->wait + step.tween->total());
        return elapsed - wait - first;
    }
    // A curve with keys wins over the named ease; an empty one is ignored.
    float eased(float t) const { return curve && !curve->keys.empty() ? curve->evaluate(t) : engine::ease(ease, t); }

    /// Puts everything to the state at `time` since its start, delay included. Answers how far beyond the end that is,
    /// or a negative number before it.
    Seconds seek(Seconds time) {
        const Seconds at = time - wait;
        // Nothing starts during the delay. The small tolerance here and below absorbs the rounding
        // of summed frame times.
        if (at < -1e-9) return at;
        if (isDead() || done) return at - total();
        if (!started) {
            started = true;
            if (motion) guarded("a tween's start", "", [&] { motion->begin(relative); });
            call(onStart);
            // onStart may have killed this tween, and then it must not move anything.
            if (done) return at - total();
        }
        const Seconds end = total();
        const bool over = at >= end - 1e-9;
        // With duration 2 and 3 loops, 5 seconds give turn 2 and share 0.5. A tween without
        // duration goes straight to share 1.
        int turn = duration > 0 ? int(std::min(at, end) / duration) : 0;
        float share = duration > 0 ? float((at - turn * duration) / duration) : 1;
        if (over) {
            // At exactly 6 seconds the division would give turn 3 with share 0, a jump back to the
            // start; this holds the end of turn 2 instead.
            turn = std::max(0, loops - 1);
            share = 1;
        }
        if (isSequence) run(turn, share);
        // The steps and callbacks above may have ended the target, so it is tested again. Odd
        // turns of BackAndForth run in reverse: duration 1 at 1.25 seconds is turn 1, share 0.25,
        // applied as 0.75.
        if (motion && !isDead())
            guarded("a tween", "",
                    [&] { motion->apply(eased(kind == Loop::BackAndForth && turn % 2 ? 1 - share : share)); });
        call(onUpdate);
        // The tolerance can call it over slightly early; clamping to 0 keeps callers, who test for
        // a negative number, from taking it as unfinished.
        return over ? std::max(0.0, at - end) : at - end;
    }

    void run(int turn, float share) {
        // A long frame may skip whole turns. Each is still played to its end, so that the
        // callbacks of its steps run.
        while (loop < turn) {  // finish each turn that this step leaves behind
            runSteps(kind == Loop::BackAndForth && loop % 2 ? 0 : duration);
            ++loop;
            if (kind == Loop::Restart) rewind();
        }
        const float part = ease == Ease::Linear && !curve ? share : eased(share);
        runSteps(kind == Loop::BackAndForth && turn % 2 ? duration * (1 - part) : duration * part);
    }
    void runSteps(Seconds at) {
        // Steps are walked by time when going forwards and in reverse when going back, so that the
        // later of two steps on one property is undone before the earlier.
        const bool forwards = at >= lastStep;
        lastStep = at;
        for (size_t i = 0; i < steps.size(); ++i) {
            Step& step = steps[forwards ? i : steps.size() - 1 - i];
            // Tested for each step, because the callback of the one before may have killed the
            // sequence or ended its owner.
            if (done || isDead()) return;
            if (forwards) {
                if (step.passed || at < step.at - 1e-9) continue;
                // The copy keeps the step's tween alive while its callbacks run.
                const std::shared_ptr<TweenState> tween = step.tween;
                if (tween->seek(at - step.at) < 0) continue;
                step.passed = true;
                // Completion of a step is told here; Tweens::step tells it for tweens outside
                // sequences.
                if (!tween->isDead()) tween->call(tween->onComplete);
            } else if (step.tween->started && at <= step.at + step.tween->wait + step.tween->duration) {
                // Clearing the mark lets the step complete again on the next way forwards.
                step.passed = false;
                // Going back beyond the beginning of a step still has to restore its start value.
                // A step at 1 without delay, with the sequence now at 0.5, is sought at 0 rather
                // than -0.5, which seek() would take for a delay.
                step.tween->seek(std::max(step.tween->wait, at - step.at));
            }
        }
    }
    void rewind() {
        lastStep = 0;
        // Last to first, so that the earliest start value is the one that stays: steps moving x
        // from 0 to 1 and then 1 to 2 are set back to 1, then to 0. They remain started, so the
        // next turn neither reads new start values nor calls onStart again.
        for (size_t i = steps.size(); i-- > 0;) {
            steps[i].passed = false;
            TweenState& tween = *steps[i].tween;
            if (tween.motion && tween.started && !tween.isDead())
                guarded("a tween", "", [&] { tween.motion->apply(0); });
            tween.loop = 0;
            if (tween.isSequence) tween.rewind();
        }
    }
    void finish(bool withComplete) {
        if (done) return;
        // Set before the callbacks, so that a kill from inside one of them does nothing.
        done = true;
        if (withComplete) call(onComplete);
        call(onKill);
    }
    /// Drops all that the callbacks captured: it often holds a handle of this very tween.
    void release() {
        done = true;
        motion = nullptr;
        onStart = onUpdate = onComplete = onKill = nullptr;
        for (const Step& step : std::exchange(steps, {})) step.tween->release();
    }
};

struct Tweens::Impl {
    std::vector<std::shared_ptr<detail::TweenState>> running;
};
std::vector<std::shared_ptr<detail::TweenState>>& Tweens::running() { return impl_->running; }
namespace {
auto& running() { return tweens().running(); }
}

Tweens::Tweens() : impl_(std::make_unique<Impl>()) {}
Tweens::~Tweens() {
    // The list is emptied first, because destroying captured objects may reach back into it. Steps
    // are skipped, as their sequence releases them.
    for (const auto& tween : std::exchange(impl_->running, {}))
        if (!tween->inSequence) tween->release();
}

// Works in three passes: advance everything and note what is due, tell completions in the order
// they fell due, then drop what has ended. Callbacks in the first two may change the list, so
// nothing is erased until the third.
void Tweens::step(float delta) {
    struct Due {
        std::shared_ptr<detail::TweenState> tween;
        Seconds overdue;
    };
    auto rests = [](detail::TweenState& tween) {
        if (tween.done || tween.inSequence || tween.paused) return true;
        return tween.done = tween.isDead();  // quietly
    };
    std::vector<Due> due;
    const size_t count = impl_->running.size();  // what is made during this step begins with the next one
    for (size_t i = 0; i < count; ++i) {
        // A copy of the pointer, as a callback that adds a tween may reallocate the list.
        const std::shared_ptr<detail::TweenState> tween = impl_->running[i];
        if (rests(*tween)) continue;
        tween->elapsed += delta;
        const Seconds overdue = tween->overdue();
        if (overdue >= -1e-9) due.push_back({tween, overdue});
        // A sequence with something due is not moved yet: its steps tell their completion while it
        // is sought, and that has to wait for its place in the order. Plain tweens can move now,
        // since only finish() tells theirs.
        if (overdue < -1e-9 || !tween->isSequence) tween->seek(tween->elapsed);
    }
    // What fell due earlier is told first; equal times in the order of creation, be they delayed calls, tweens or steps
    // of a sequence.
    std::ranges::stable_sort(due, std::greater(), [](const Due& d) { return std::round(d.overdue * 1e6); });
    for (const auto& [tween, overdue] : due) {
        // An earlier callback in this loop may have killed or paused this tween. A sequence that
        // was only due for one of its steps is not over after the seek and stays running.
        if (rests(*tween) || (tween->isSequence && tween->seek(tween->elapsed) < 0)) continue;
        if (!rests(*tween)) tween->finish(true);
    }
    // No callback runs now. What they captured may start new tweens as it ends, so the list is put right first.
    std::vector<std::shared_ptr<detail::TweenState>> ended;
    // Tweens in a sequence leave the list without being released, as the sequence holds and drives
    // them from then on.
    std::erase_if(impl_->running, [&](const auto& tween) {
        if (!tween->inSequence && (tween->done || tween->isDead())) ended.push_back(tween);
        return tween->inSequence || tween->done || tween->isDead();
    });
    for (const auto& tween : ended) tween->release();
}

// Tweens killed since the last step still count, because only step() removes them.
int Tweens::count() const { return int(impl_->running.size()); }

// --- Tween

namespace {

detail::TweenState::Callback hold(std::function<void()> call) {
    return std::make_shared<const std::function<void()>>(std::move(call));
}

Tween add(std::shared_ptr<detail::TweenState> state) {
    // Every factory tween is listed right away, even one that is to join a sequence; insert()
    // marks it later.
    running().push_back(state);
    return Tween(std::move(state));
}

Tween begin(const Ref<Tracked>& target, Seconds duration, std::unique_ptr<Motion> motion) {
    auto state = std::make_shared<detail::TweenState>();
    state->motion = std::move(motion);
    state->duration = std::max(0.0, duration);
    state->target = target;
    state->hasTarget = true;
    return add(std::move(state));
}

template <class V, class T, class Get, class Set>
Tween towards(const Ref<T>& thing, V to, Seconds duration, Get get, Set set) {
    auto read = [thing, get] { return get(*thing); };
    auto write = [thing, set](V value) { set(*thing, value); };
    return begin(thing, duration, std::make_unique<Towards<V, decltype(read), decltype(write)>>(to, read, write));
}

template <class Begin, class Apply>
Tween freely(const Ref<Object>& object, Seconds duration, Begin start, Apply move) {
    return begin(object, duration, std::make_unique<Free<Begin, Apply>>(std::move(start), std::move(move)));
}

// The motions call this from within guarded(), so a missing rectangle shows when the tween starts,
// not where it is made.
UiRect& rectOf(Object& o) {
    if (!o.rect()) throw std::logic_error(o.path() + " has no rectangle to move");
    return *o.rect();
}

}

Tween& Tween::delay(Seconds seconds) {
    state_->wait = seconds;
    return *this;
}
Tween& Tween::ease(Ease kind) {
    state_->ease = kind;
    return *this;
}
Tween& Tween::ease(const Ref<Curve>& curve) {
    if (curve) state_->curve = curve;
    return *this;
}
Tween& Tween::loops(int count, Loop kind) {
    // Zero counts as one turn, and a negative count never ends.
    state_->loops = count == 0 ? 1 : count;
    state_->kind = kind;
    return *this;
}
Tween& Tween::id(int64_t id) {
    state_->id = id;
    return *this;
}
Tween& Tween::id(std::string id) {
    state_->id = std::move(id);
    return *this;
}
Tween& Tween::target(const Ref<Tracked>& target) {
    // The target decides when the tween dies and how killTweensOf finds it. The motion goes on
    // moving what it was made for.
    state_->target = target;
    state_->hasTarget = true;
    return *this;
}
Tween& Tween::owner(const Ref<Tracked>& owner) {
    state_->owner = owner;
    state_->hasOwner = true;
    return *this;
}
Tween& Tween::relative() {
    // Read once when the motion begins, so it has no effect on a tween that has started. Motions
    // built with freely() ignore it.
    state_->relative = true;
    return *this;
}
Tween& Tween::onStart(std::function<void()> call) {
    state_->onStart = hold(std::move(call));
    return *this;
}
Tween& Tween::onUpdate(std::function<void()> call) {
    state_->onUpdate = hold(std::move(call));
    return *this;
}
Tween& Tween::onComplete(std::function<void()> call) {
    state_->onComplete = hold(std::move(call));
    return *this;
}
Tween& Tween::onKill(std::function<void()> call) {
    state_->onKill = hold(std::move(call));
    return *this;
}

void Tween::kill(bool complete) {
    if (!state_ || state_->done) return;
    // A callback may drop or reassign the handle this is called on, so the state is held here
    // until the end.
    const auto keep = state_;
    if (keep->isDead()) {  // quietly, as if the next step had found it
        keep->done = true;
        return;
    }
    if (complete) keep->seek(keep->wait + (keep->loops < 0 ? keep->duration : keep->total()));
    // Without `complete` the value stays where it is and only onKill is called.
    keep->finish(complete);
}
void Tween::pause() {
    // Tweens::step alone looks at this flag and adds no time while it is set, so resuming goes on
    // from the same point.
    if (state_) state_->paused = true;
}
void Tween::resume() {
    if (state_) state_->paused = false;
}
bool Tween::done() const { return !state_ || state_->done; }
// Includes the delay and all loops, which is the room a step takes in a sequence.
Seconds Tween::duration() const { return state_ ? state_->wait + state_->total() : 0; }

Sequence::Sequence() {
    auto state = std::make_shared<detail::TweenState>();
    state->isSequence = true;
    // The default ease would bend the clock of the whole sequence and shift the times of its
    // steps.
    state->ease = Ease::Linear;
    state_ = state;
    add(std::move(state));
}
// The length of the step is read here, so its delay and loops must be set before. Steps at equal
// times keep the order in which they were inserted, because upper_bound places the new one behind
// them.
Sequence& Sequence::insert(Seconds at, Tween step) {
    if (!step.state_ || step.state_ == state_) return *this;
    step.state_->inSequence = true;
    state_->lastInserted = at;
    state_->duration = std::max(state_->duration, at + step.duration());
    auto& steps = state_->steps;
    steps.insert(std::ranges::upper_bound(steps, at, {}, &detail::TweenState::Step::at), {at, step.state_, false});
    return *this;
}
// Append A of 1 second, join B of 2 and append C: A and B start at 0, the sequence grows to 2, and
// C starts at 2.
Sequence& Sequence::append(Tween step) { return insert(state_->duration, std::move(step)); }
Sequence& Sequence::join(Tween step) { return insert(state_->lastInserted, std::move(step)); }
Sequence& Sequence::interval(Seconds seconds) {
    // A join after an interval starts together with the gap: after 1 second of steps and an
    // interval of 0.5 it lands at 1, while append lands at 1.5.
    state_->lastInserted = state_->duration;
    state_->duration += seconds;
    return *this;
}
Sequence& Sequence::call(std::function<void()> action) {
    // A tween without length or motion: it is over as soon as the sequence reaches it, and its
    // completion is the action. It is never listed as running.
    auto state = std::make_shared<detail::TweenState>();
    state->onComplete = hold(std::move(action));
    return append(Tween(std::move(state)));
}

// --- What can be moved

Tween moveTo(const Ref<Object>& o, Vec3 to, Seconds d) {
    return towards(
        o, to, d, [](Object& x) { return x.position(); }, [](Object& x, Vec3 v) { x.setPosition(v); });
}
Tween moveXTo(const Ref<Object>& o, float to, Seconds d) {
    return towards(
        o, to, d, [](Object& x) { return x.position().x; },
        [](Object& x, float v) {
            // The other axes are read afresh each time, so that tweens of x and y can run on one
            // object together.
            x.setPosition({v, x.position().y, x.position().z});
        });
}
Tween moveYTo(const Ref<Object>& o, float to, Seconds d) {
    return towards(
        o, to, d, [](Object& x) { return x.position().y; },
        [](Object& x, float v) {
            x.setPosition({x.position().x, v, x.position().z});
        });
}
Tween moveLocalTo(const Ref<Object>& o, Vec3 to, Seconds d) {
    return towards(
        o, to, d, [](Object& x) { return x.localPosition(); }, [](Object& x, Vec3 v) { x.setLocalPosition(v); });
}
Tween moveLocalXTo(const Ref<Object>& o, float to, Seconds d) {
    return towards(
        o, to, d, [](Object& x) { return x.localPosition().x; },
        [](Object& x, float v) {
            x.setLocalPosition({v, x.localPosition().y, x.localPosition().z});
        });
}
Tween moveLocalYTo(const Ref<Object>& o, float to, Seconds d) {
    return towards(
        o, to, d, [](Object& x) { return x.localPosition().y; },
        [](Object& x, float v) {
            x.setLocalPosition({x.localPosition().x, v, x.localPosition().z});
        });
}
Tween anchorTo(const Ref<Object>& o, Vec2 to, Seconds d) {
    return towards(
        o, to, d, [](Object& x) { return rectOf(x).anchoredPosition(); },
        [](Object& x, Vec2 v) { rectOf(x).setAnchoredPosition(v); });
}
Tween anchorXTo(const Ref<Object>& o, float to, Seconds d) {
    return towards(
        o, to, d, [](Object& x) { return rectOf(x).anchoredPosition().x; },
        [](Object& x, float v) {
            rectOf(x).setAnchoredPosition({v, rectOf(x).anchoredPosition().y});
        });
}
Tween anchorYTo(const Ref<Object>& o, float to, Seconds d) {
    return towards(
        o, to, d, [](Object& x) { return rectOf(x).anchoredPosition().y; },
        [](Object& x, float v) {
            rectOf(x).setAnchoredPosition({rectOf(x).anchoredPosition().x, v});
        });
}
Tween sizeTo(const Ref<Object>& o, Vec2 to, Seconds d) {
    return towards(
        o, to, d, [](Object& x) { return rectOf(x).sizeDelta(); },
        [](Object& x, Vec2 v) { rectOf(x).setSizeDelta(v); });
}
Tween offsetMinTo(const Ref<Object>& o, Vec2 to, Seconds d) {
    return towards(
        o, to, d, [](Object& x) { return rectOf(x).offsetMin(); },
        [](Object& x, Vec2 v) { rectOf(x).setOffsets(v, rectOf(x).offsetMax()); });
}
Tween offsetMaxTo(const Ref<Object>& o, Vec2 to, Seconds d) {
    return towards(
        o, to, d, [](Object& x) { return rectOf(x).offsetMax(); },
        [](Object& x, Vec2 v) { rectOf(x).setOffsets(rectOf(x).offsetMin(), v); });
}
Tween scaleTo(const Ref<Object>& o, Vec3 to, Seconds d) {
    return towards(
        o, to, d, [](Object& x) { return x.localScale(); }, [](Object& x, Vec3 v) { x.setLocalScale(v); });
}
Tween scaleTo(const Ref<Object>& o, float to, Seconds d) { return scaleTo(o, Vec3(to, to, to), d); }
Tween scaleXTo(const Ref<Object>& o, float to, Seconds d) {
    return towards(
        o, to, d, [](Object& x) { return x.localScale().x; },
        [](Object& x, float v) {
            x.setLocalScale({v, x.localScale().y, x.localScale().z});
        });
}
Tween scaleYTo(const Ref<Object>& o, float to, Seconds d) {
    return towards(
        o, to, d, [](Object& x) { return x.localScale().y; },
        [](Object& x, float v) {
            x.setLocalScale({x.localScale().x, v, x.localScale().z});
        });
}
Tween turnTo(const Ref<Object>& o, Vec3 to, Seconds d) {
    // Each angle is interpolated by itself and not the shortest way round: from 350 to 10 it
    // passes 180.
    return towards(
        o, to, d, [](Object& x) { return x.localAngles(); }, [](Object& x, Vec3 v) { x.setLocalAngles(v); });
}
Tween turnBy(const Ref<Object>& o, Vec3 by, Seconds d) {
    // Shared because the start function writes what the move function reads, each from its own
    // copy of the pointer. Turning by a growing angle from a fixed start also allows more than one
    // full turn.
    auto from = std::make_shared<Quat>();
    return freely(
        o, d, [=] { *from = o->localRotation(); },
        [=](float share) { o->setLocalRotation(*from * Quat::euler(by * share)); });
}
Tween colorTo(const Ref<Drawable>& x, Color to, Seconds d) {
    return towards(
        x, to, d, [](Drawable& v) { return v.color(); }, [](Drawable& v, Color c) { v.setColor(c); });
}
Tween alphaTo(const Ref<Drawable>& x, float to, Seconds d) {
    return towards(
        x, to, d, [](Drawable& v) { return v.color().a; }, [](Drawable& v, float a) { v.setAlpha(a); });
}
Tween alphaTo(const Ref<CanvasGroup>& x, float to, Seconds d) {
    return towards(
        x, to, d, [](CanvasGroup& v) { return v.alpha; }, [](CanvasGroup& v, float a) { v.alpha = a; });
}
Tween fillTo(const Ref<Image>& x, float to, Seconds d) {
    return towards(
        x, to, d, [](Image& v) { return v.fillAmount(); }, [](Image& v, float a) { v.setFillAmount(a); });
}

namespace {
/// Swings about the start value and ends exactly there.
template <class Get, class Set>
Tween swing(const Ref<Object>& o, Seconds d, Get get, Set set, std::function<Vec3(float)> offset) {
    auto from = std::make_shared<Vec3>();
    return freely(
               o, d, [=] { *from = get(*o); },
               [=](float share) { set(*o, share >= 1 ? *from : *from + offset(share)); })
        .ease(Ease::Linear);
}
std::function<Vec3(float)> punch(Vec3 by, int vibrations, float elasticity) {
    return [=](float t) {
        // Counts half waves: with 2 vibrations t = 0.25 gives the full swing times 0.75, and t =
        // 0.75 the opposite one times 0.25 and elasticity. Elasticity 0 therefore swings to one
        // side only.
        const float wave = std::sin(t * 3.14159265f * std::max(1, vibrations));
        return by * (wave * (1 - t) * (wave < 0 ? elasticity : 1));
    };
}
std::function<Vec3(float)> shake(Vec3 by, int vibrations, float randomness, bool fadeOut) {
    std::vector<Vec3> directions{{}};
    float angle = decoration().range(0.f, 360.f);
    for (int i = 0; i < std::max(1, vibrations); ++i) {
        // Each direction points roughly opposite to the last, off by up to `randomness` degrees.
        angle += 180 + decoration().range(-randomness, randomness);
        directions.push_back({std::cos(angle / kDegrees), std::sin(angle / kDegrees), std::sin(angle / kDegrees)});
    }
    // The path begins and ends at zero, so the shake neither starts nor stops with a jump.
    directions.push_back({});
    return [=](float t) {
        const float at = t * float(directions.size() - 1);
        // 10 vibrations make 12 points and 11 stretches; t = 0.5 is halfway between points 5 and
        // 6. The cap keeps i + 1 within the list at t = 1.
        const size_t i = std::min(size_t(at), directions.size() - 2);
        return lerp(directions[i], directions[i + 1], at - float(i)) * by * (fadeOut ? 1 - t : 1);
    };
}
Vec3 angles(Object& o) { return o.localAngles(); }
void setAngles(Object& o, Vec3 v) { o.setLocalAngles(v); }
Vec3 scale(Object& o) { return o.localScale(); }
void setScale(Object& o, Vec3 v) { o.setLocalScale(v); }
}

Tween punchTurn(const Ref<Object>& o, Vec3 by, Seconds d, int vibrations, float elasticity) {
    return swing(o, d, angles, setAngles, punch(by, vibrations, elasticity));
}
Tween punchScale(const Ref<Object>& o, Vec3 by, Seconds d, int vibrations, float elasticity) {
    return swing(o, d, scale, setScale, punch(by, vibrations, elasticity));
}
Tween shakeScale(const Ref<Object>& o, Seconds d, Vec3 by, int vibrations, float randomness, bool fadeOut) {
    return swing(o, d, scale, setScale, shake(by, vibrations, randomness, fadeOut));
}
Tween shakeTurn(const Ref<Object>& o, Seconds d, Vec3 by, int vibrations, float randomness, bool fadeOut) {
    return swing(o, d, angles, setAngles, shake(by, vibrations, randomness, fadeOut));
}
Tween jumpTo(const Ref<Object>& o, Vec3 to, float height, int jumps, Seconds d) {
    auto from = std::make_shared<Vec3>();
    return freely(
               o, d, [=] { *from = o->position(); },
               [=](float share) {
                   // With 2 jumps, share 0.25 is the middle of the first: t = 0.5, where 4 * t *
                   // (1 - t) is 1 and the full height is added. At share 0.5 the object touches
                   // the line between start and end.
                   const float leap = share * std::max(1, jumps), t = leap - std::floor(leap);
                   Vec3 at = lerp(*from, to, share);
                   at.y += share >= 1 ? 0 : 4 * height * t * (1 - t);
                   o->setPosition(at);
               })
        .ease(Ease::Linear);
}

Tween valueTo(std::function<float()> get, std::function<void(float)> set, float end, Seconds duration) {
    // Has no target, so it is not tied to the life of any object unless an owner or target is set
    // on it.
    auto state = std::make_shared<detail::TweenState>();
    state->motion = std::make_unique<Towards<float, std::function<float()>, std::function<void(float)>>>(
        end, std::move(get), std::move(set));
    state->duration = std::max(0.0, duration);
    return add(std::move(state));
}
Tween value(float from, float to, Seconds duration, std::function<void(float)> set) {
    return valueTo([from] { return from; }, std::move(set), to, duration);
}

Tween delay(Seconds seconds, std::function<void()> action) {
    auto state = std::make_shared<detail::TweenState>();
    // Only the time counts here, as there is no motion. Killing it with `complete` runs the action
    // at once, killing it without drops the action.
    state->duration = std::max(0.0, seconds);
    state->onComplete = hold(std::move(action));
    return add(std::move(state));
}
Tween delay(Seconds seconds, const Ref<Tracked>& owner, std::function<void()> action) {
    // If the owner goes first, the action is not run.
    return delay(seconds, std::move(action)).owner(owner);
}

// --- Several at once

namespace {
template <class Match>
int killWhere(bool complete, Match match) {
    int killed = 0;
    // Walks a copy, since onKill and onComplete may make new tweens; those are not killed. Steps
    // of a sequence are passed over because they belong to it.
    for (const auto& t : std::vector(running()))
        if (!t->done && !t->inSequence && match(*t)) {
            Tween(t).kill(complete);
            ++killed;
        }
    return killed;
}
template <class Match>
bool anyWhere(Match match) {
    return std::ranges::any_of(running(), [&](auto& t) { return !t->done && !t->inSequence && match(*t); });
}
auto hasId(TweenId id) {
    return [id = std::move(id)](const detail::TweenState& t) { return t.id == id; };
}
auto hasTarget(const Ref<Tracked>& target) {
    // Sequences do not match even when they have a target, and their steps are passed over by the
    // callers, so killTweensOf leaves sequences that move the object running.
    return [target](const detail::TweenState& t) { return t.hasTarget && !t.isSequence && t.target == target; };
}
}

int killTweens(int64_t id, bool complete) { return killWhere(complete, hasId(id)); }
int killTweens(std::string_view id, bool complete) { return killWhere(complete, hasId(std::string(id))); }
int killTweensOf(const Ref<Tracked>& target, bool complete) { return killWhere(complete, hasTarget(target)); }
void killAllTweens() {
    // Calls onKill but not onComplete.
    killWhere(false, [](auto&) { return true; });
}
bool isTweening(int64_t id) { return anyWhere(hasId(id)); }
bool isTweening(std::string_view id) { return anyWhere(hasId(std::string(id))); }
bool isTweeningOf(const Ref<Tracked>& target) { return anyWhere(hasTarget(target)); }

}
