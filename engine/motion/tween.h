#pragma once
#include <functional>
#include <memory>
#include <string>
#include <variant>
#include <vector>

#include "engine/core/clock.h"
#include "engine/core/math.h"
#include "engine/core/ref.h"
#include "engine/data/asset.h"
#include "engine/motion/ease.h"

/// Values that change over time, sequences of them, and delayed calls. All run on scaled time.
///
///     moveTo(icon, target, 0.4).ease(Ease::InBack).owner(this).onComplete([this] { land(); });
///     Sequence().append(scaleTo(box, 1.2f, 0.1)).append(scaleTo(box, 1, 0.1)).loops(2).id("pulse");
///     delay(0.3, this, [this] { fadeLabel(); });
///
/// Killing leaves the value where it is and calls `onKill`; a finished tween calls `onComplete`, is removed, and then
/// calls `onKill` too. A tween whose target died ends quietly; inside a sequence it is passed over.
namespace engine {

class Object;
class CanvasGroup;
class Drawable;
class Image;
class ScrollView;

enum class Loop { Restart, BackAndForth };
using TweenId = std::variant<std::monostate, int64_t, std::string>;

namespace detail {
struct TweenState;
}

/// A running tween or sequence; copies mean the same one. It starts by itself with the next tween step.
class Tween {
public:
    Tween() = default;
    explicit Tween(std::shared_ptr<detail::TweenState> state) : state_(std::move(state)) {}

    Tween& delay(Seconds seconds);
    Tween& ease(Ease kind);
    Tween& ease(const Ref<Curve>& curve);                ///< none keeps the ease that is set
    Tween& loops(int count, Loop kind = Loop::Restart);  ///< -1: endless
    Tween& id(int64_t id);
    Tween& id(std::string id);                  ///< several may share one; a new one does not replace the old
    Tween& target(const Ref<Tracked>& target);  ///< for `killTweensOf`; an object and its rectangle are one target
    Tween& owner(const Ref<Tracked>& owner);    ///< no callback once it is gone, and the tween ends
    Tween& relative();                          ///< the end value is added to the value at the start
    Tween& onStart(std::function<void()> call);
    Tween& onUpdate(std::function<void()> call);
    Tween& onComplete(std::function<void()> call);
    Tween& onKill(std::function<void()> call);

    void kill(bool complete = false);  ///< complete: jump to the end value first, with `onComplete`
    void pause();
    void resume();
    bool done() const;  ///< finished or killed; a routine may wait for it
    Seconds duration() const;

protected:
    friend class Sequence;
    std::shared_ptr<detail::TweenState> state_;
};

/// Steps one after another or side by side.
class Sequence : public Tween {
public:
    Sequence();
    Sequence& append(Tween step);  ///< after all so far
    Sequence& join(Tween step);    ///< together with the step before
    Sequence& insert(Seconds at, Tween step);
    Sequence& interval(Seconds seconds);
    Sequence& call(std::function<void()> action);
};

// Places
Tween moveTo(const Ref<Object>& object, Vec3 world, Seconds duration);
Tween moveXTo(const Ref<Object>& object, float x, Seconds duration);
Tween moveYTo(const Ref<Object>& object, float y, Seconds duration);
Tween moveLocalTo(const Ref<Object>& object, Vec3 local, Seconds duration);
Tween moveLocalXTo(const Ref<Object>& object, float x, Seconds duration);
Tween moveLocalYTo(const Ref<Object>& object, float y, Seconds duration);
Tween anchorTo(const Ref<Object>& object, Vec2 position, Seconds duration);
Tween anchorXTo(const Ref<Object>& object, float x, Seconds duration);
Tween anchorYTo(const Ref<Object>& object, float y, Seconds duration);
Tween sizeTo(const Ref<Object>& object, Vec2 sizeDelta, Seconds duration);
Tween offsetMinTo(const Ref<Object>& object, Vec2 offset, Seconds duration);
Tween offsetMaxTo(const Ref<Object>& object, Vec2 offset, Seconds duration);
// Size and turn
Tween scaleTo(const Ref<Object>& object, Vec3 scale, Seconds duration);
Tween scaleTo(const Ref<Object>& object, float scale, Seconds duration);
Tween scaleXTo(const Ref<Object>& object, float scale, Seconds duration);
Tween scaleYTo(const Ref<Object>& object, float scale, Seconds duration);
Tween turnTo(const Ref<Object>& object, Vec3 angles, Seconds duration);  ///< goes through all degrees, also beyond 360
Tween turnBy(const Ref<Object>& object, Vec3 angles, Seconds duration);  ///< about the object's own axes
// Looks
Tween colorTo(const Ref<Drawable>& drawable, Color color, Seconds duration);
Tween alphaTo(const Ref<Drawable>& drawable, float alpha, Seconds duration);
Tween alphaTo(const Ref<CanvasGroup>& group, float alpha, Seconds duration);
Tween fillTo(const Ref<Image>& image, float amount, Seconds duration);
// Shakes: all end at exactly the start or target value
Tween punchTurn(const Ref<Object>& object, Vec3 angles, Seconds duration, int vibrations = 10, float elasticity = 1);
Tween punchScale(const Ref<Object>& object, Vec3 scale, Seconds duration, int vibrations = 10, float elasticity = 1);
Tween shakeScale(const Ref<Object>& object, Seconds duration, Vec3 strength, int vibrations = 10, float randomness = 90,
                 bool fadeOut = true);
Tween shakeTurn(const Ref<Object>& object, Seconds duration, Vec3 strength, int vibrations = 10, float randomness = 90,
                bool fadeOut = true);
Tween jumpTo(const Ref<Object>& object, Vec3 world, float height, int jumps, Seconds duration);
// Anything else
Tween valueTo(std::function<float()> get, std::function<void(float)> set, float end, Seconds duration);
Tween value(float from, float to, Seconds duration, std::function<void(float)> set);

/// Calls `action` after scaled seconds; 0 is the next tween step, never inside the call. Without an owner it always
/// runs, with a dead one never.
Tween delay(Seconds seconds, std::function<void()> action);
Tween delay(Seconds seconds, const Ref<Tracked>& owner, std::function<void()> action);

// Several at once. Ids find all; targets find tweens that stand alone, not sequences and what runs in them.
int killTweens(int64_t id, bool complete = false);
int killTweens(std::string_view id, bool complete = false);
int killTweensOf(const Ref<Tracked>& target, bool complete = false);
void killAllTweens();  ///< every tween and delayed call, owned or not
bool isTweening(int64_t id);
bool isTweening(std::string_view id);
bool isTweeningOf(const Ref<Tracked>& target);

/// All running tweens of a game.
class Tweens {
public:
    Tweens();
    ~Tweens();
    void step(float delta);
    int count() const;

    std::vector<std::shared_ptr<detail::TweenState>>& running();  ///< in the order of creation

private:
    struct Impl;
    std::unique_ptr<Impl> impl_;
};

Tweens& tweens();

}
