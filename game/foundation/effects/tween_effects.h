#pragma once
#include "game/prelude.h"

/// The small motions that all screens share. Each starts from the size, place or turn that the object had when the
/// scene's first effect touched it, replaces its own running self, and does nothing without an object or curve (no
/// callback comes then). A stop leaves the object where it is, unless something else is said.
///
/// Running effects are also found by their ids, such as `effectId(button, "PlayBreathAction")`.
namespace zr {

std::string effectId(const ObjectRef& object, std::string_view suffix);

namespace GameUtil {

engine::Sequence CreateSequence(const std::string& id);  ///< in place of all that carry this id

void PlayBreathAction(const ObjectRef& node, float power, float time);  ///< grows and shrinks for ever
void PlayScaleAction(const ObjectRef& node, const std::string& curveAssetName, float toScale, float time,
                     Callback callback = {});  ///< to this size, whatever the resting one is
/// A pop by a curve, back to the resting size at its end. Answers its length, 0 without a curve.
float PlayQAction(const ObjectRef& node, const std::string& curvePath, float power, float time, bool playSound,
                  Callback callback = {});
float PlayQAction(const ObjectRef& node, float power, float time, bool playSound = true, Callback callback = {});
engine::Sequence PlayQ(const ObjectRef& obj, float t, float power);         ///< squeezed flat, then high
engine::Sequence PlayQ2(const ObjectRef& obj, float t, float power);        ///< once larger and back
void PlayQActionSometimes(const ObjectRef& node, float power, float time);  ///< the same every few seconds
float playCCQAction(const ObjectRef& node, Callback callback = {});         ///< one quick pop
float playCCQAction2(const ObjectRef& node, Callback callback = {});        ///< three of them
void PlayNewDotAnim(const ObjectRef& go, int shakeTime);                    ///< wobbles for ever
/// A copy of `obj` flies to a place in the world, with a trail, and is gone there.
void PlayObjFlyAni(const ObjectRef& obj, const ObjectRef& parent, engine::Vec3 worldPos, engine::Vec3 scale, float time,
                   Callback callback = {});

}

namespace Interaction {

enum Direction { UP, RIGHT, DOWN, LEFT };

void PlayBreathAction(const ObjectRef& node, float power, float time);
void PlayGetFreeBreathAction(const ObjectRef& node, float power, float time);
void StopBreathAction(const ObjectRef& obj);
float PlayQAction(const ObjectRef& node, float power, float time, bool playSound = true, Callback callback = {});
void PlayScaleRotateInAction(const ObjectRef& go, float delay, Callback callback = {});  ///< whirls in from nothing

void PlayNewDotAnim(const ObjectRef& go, float power);
void StopNewDotAnim(const ObjectRef& go);
void PlayShakeRotateEffect(const ObjectRef& go, float duration, float power, int count, float delaytime, bool loop);
/// Swings `loopCount` times, then rests. Answers the time of the swings, -1 when it goes on for ever.
float PlayTipEx(const ObjectRef& obj, float timeScale, int loopCount, float intervalTime, bool isRepeat,
                float rotateScale);
void StopTipEx(const ObjectRef& obj);                                   ///< upright again
engine::Sequence PlaySuspendAnim(const ObjectRef& go, float strength);  ///< floats up and down
void StopSuspendAnim(const ObjectRef& go);

/// Slides in from the left or from below (`UP`). The other directions do nothing and never call back.
engine::Tween MoveIn(const ObjectRef& go, Callback callback, Direction direction, float moveInTime,
                     bool playSound = true);
/// Slides out to the right. The other directions do nothing and never call back.
engine::Tween MoveOut(const ObjectRef& go, Callback callback, Direction direction, float moveOutTime);

}

}

namespace Game::Ovenvale::Scripts::Utils {

/// On a sprite: fades to a third and back for ever.
class AlphaFadeInOutLoop : public engine::Component {
protected:
    void onAwake() override;
    void onDestroy() override;
};

}
