/*
 * Starts, replaces and stops short motions of scale, turn and place on scene objects. The tween
 * functions build an id from the object's own id and a suffix, kill what runs under it and start
 * anew, so functions that share a suffix replace one another while other suffixes run on side by
 * side. Resting sizes, turns and places come from `DataManagerShortcuts`, so a motion cut short
 * does not become the new rest. The `playCCQAction` pair runs through `CCNode` actions instead and
 * is not reached by tween ids.
 */
#include "game/foundation/effects/tween_effects.h"

#include "engine/draw/particles.h"
#include "engine/draw/renderer.h"
#include "engine/motion/animator.h"
#include "game/foundation/actions/cc_node.h"
#include "game/foundation/effects/animation_curve_asset.h"
#include "game/foundation/effects/particle_util.h"
#include "game/foundation/util/data_manager.h"
#include "game/shell/resources_manager.h"

namespace zr {

using engine::Ease;
using engine::Vec3;
using Curve = Ref<TAMSOR::AnimationCurveAsset>;

std::string effectId(const ObjectRef& object, std::string_view suffix) { return engine::concat(object->id(), suffix); }

namespace {

// Suffixes used by more than one function, so that a start and its stop, or two variants of one
// motion, meet on the same id. Callers can look effects up by these texts, so changing one breaks
// such lookups.
constexpr std::string_view kBreath = "PlayBreathAction", kPop = "playQAction", kSqueeze = "PlayQ", kTip = "PlayTipEx",
                           kTipRest = "PlayTipEx2";

std::string dotId(const ObjectRef& go) { return engine::concat("new_dot_rotate", go->id()); }
std::string suspendId(const ObjectRef& go) { return engine::concat("SuspendAnim", go->id()); }

// The curve is checked before the kill, so a missing curve leaves a running breath as it is. With
// `fromRest` false the first swell starts from the present size, but its goal is still `rest *
// power`.
void breathe(const ObjectRef& node, const Curve& curve, float power, float time, bool fromRest) {
    if (!curve) return;
    const std::string id = effectId(node, kBreath);
    engine::killTweens(id);
    const Vec3 rest = DataManagerShortcuts::RestingLocalScale(node);
    if (fromRest) node->setLocalScale(rest);
    engine::scaleTo(node, rest * power, time).ease(curve).loops(-1, engine::Loop::BackAndForth).id(id);
}

/// The present size is the resting one again. Answers it.
Vec3 restoreScale(const ObjectRef& node) {
    node->setLocalScale(DataManagerShortcuts::RestingLocalScale(node));
    return node->localScale();
}

// One round takes 2 seconds: 1.5 of shaking and 0.5 of pause. The kill handler sets the angles to
// zero, not to those from before the start, so this suits objects that stand upright.
void wobble(const ObjectRef& go, float angle, int vibrations) {
    GameUtil::CreateSequence(dotId(go))
        .append(engine::punchTurn(go, {0, 0, angle}, 1.5, vibrations, 1))
        .interval(0.5)
        .loops(-1)
        .onKill([go] {
            if (go) go->setAngles({});
        });
}

// Stops the node's other actions first, so pulses do not pile up on one scale. The answer is the
// length of the whole sequence.
float pulse(const ObjectRef& node, const std::vector<CCFiniteTimeActionPtr>& steps) {
    const auto all = CCSequence::create(steps);
    const auto actions = CCNode::create(node);
    actions->stopAllActions();
    actions->runAction(all);
    return all->getDuration();
}

// Saves only the first time. A later call may come in the middle of a slide, and saving then would
// turn a passing place into the resting one.
void recordPosition(const ObjectRef& go) {
    if (!DataManagerShortcuts::ContainsSavedLocalPositon(go)) DataManagerShortcuts::SaveCurrentLocalPosition(go);
}

}

engine::Sequence GameUtil::CreateSequence(const std::string& id) {
    // The kill must come before the new sequence takes the id, or it would end the new one as
    // well.
    engine::killTweens(id);
    engine::Sequence sequence;
    sequence.id(id);
    return sequence;
}

void GameUtil::PlayBreathAction(const ObjectRef& node, float power, float time) {
    if (node) breathe(node, engine::load<engine::Curve>("AnimationCurves/Huxi"), power, time, true);
}

void Interaction::PlayBreathAction(const ObjectRef& node, float power, float time) {
    if (node) breathe(node, engine::load<engine::Curve>("AnimationCurves/LocalGetfreeHuxi"), power, time, true);
}

// Shares its id with the other breaths, so it replaces them and `StopBreathAction` ends it too. It
// grows from the present size, without a jump back to rest.
void Interaction::PlayGetFreeBreathAction(const ObjectRef& node, float power, float time) {
    if (node) breathe(node, ResourcesManager::TryLoad<engine::Curve>("AnimationCurves/Getfree"), power, time, false);
}

void Interaction::StopBreathAction(const ObjectRef& obj) {
    if (obj) engine::killTweens(effectId(obj, kBreath));
}

void GameUtil::PlayScaleAction(const ObjectRef& node, const std::string& curveAssetName, float toScale, float time,
                               Callback callback) {
    // The node is tested before loading, so one check of the curve covers both a missing node and
    // a missing curve.
    const Curve curve = node ? engine::load<engine::Curve>(curveAssetName) : nullptr;
    if (!curve) return;
    const std::string id = effectId(node, "PlayScaleAction");
    engine::killTweens(id);
    engine::scaleTo(node, toScale, time).ease(curve).id(id).onComplete(std::move(callback));
}

// `power` is a factor: a resting size of 2 and a power of 1.2 aim at 2.4. The unnamed flag,
// `playSound` in the header, has no effect here.
float GameUtil::PlayQAction(const ObjectRef& node, const std::string& curvePath, float power, float time, bool,
                            Callback callback) {
    if (!node) return 0;
    // Comes before the curve is looked up, so the node is shown even when the curve is missing and
    // the answer is 0.
    node->setActive(true);
    const Curve curve = ResourcesManager::TryLoad<engine::Curve>(curvePath);
    if (!curve) return 0;
    const std::string id = effectId(node, kPop);
    engine::killTweens(id);
    const Vec3 rest = DataManagerShortcuts::RestingLocalScale(node);
    engine::scaleTo(node, rest * power, time)
        .ease(curve)
        .id(id)
        .onComplete([node, rest, callback = std::move(callback)] {
            // The curve need not end where it began, so the exact resting size is set before the
            // callback runs.
            if (node) node->setLocalScale(rest);
            if (callback) callback();
        });
    return time;
}

float GameUtil::PlayQAction(const ObjectRef& node, float power, float time, bool playSound, Callback callback) {
    return PlayQAction(node, "AnimationCurves/QTan", power, time, playSound, std::move(callback));
}

float Interaction::PlayQAction(const ObjectRef& node, float power, float time, bool playSound, Callback callback) {
    return GameUtil::PlayQAction(node, power, time, playSound, std::move(callback));
}

// `power` is added, not multiplied. Size 1 with power 0.2 goes to 0.8 by 1.2, narrow and high,
// then to 1.2 by 0.8, wide and low, then to 1 by 1. Each step takes `t`, so the whole takes three
// times `t`.
engine::Sequence GameUtil::PlayQ(const ObjectRef& obj, float t, float power) {
    if (!obj) return {};
    const Vec3 size = restoreScale(obj);
    engine::Sequence squeeze = CreateSequence(effectId(obj, kSqueeze));
    auto step = [&](float x, float y) {
        // The join lets both axes move at the same time; appended, they would move one after the
        // other.
        squeeze.append(engine::scaleXTo(obj, x, t)).join(engine::scaleYTo(obj, y, t));
    };
    step(size.x - power, size.y + power);
    step(size.x + power, size.y - power);
    step(size.x, size.y);
    squeeze.ease(Ease::OutBack);
    return squeeze;
}

// Takes the size from x alone and scales by that one number. It shares its id with `PlayQ`, so
// either replaces the other.
engine::Sequence GameUtil::PlayQ2(const ObjectRef& obj, float t, float power) {
    if (!obj) return {};
    const float size = restoreScale(obj).x;
    engine::Sequence pop = CreateSequence(effectId(obj, kSqueeze));
    pop.append(engine::scaleTo(obj, size + power, t)).append(engine::scaleTo(obj, size, t));
    return pop;
}

// Shares its id with `PlayQAction`, so a single pop ends the repeated ones. A round lasts twice
// `time` plus 3.5 seconds: 4 seconds for a `time` of 0.25.
void GameUtil::PlayQActionSometimes(const ObjectRef& node, float power, float time) {
    if (!node) return;
    DataManagerShortcuts::RestingLocalScale(node);
    node->setActive(true);
    engine::Sequence pops = CreateSequence(effectId(node, kPop));
    const float size = node->localScale().x;
    pops.append(engine::scaleTo(node, size + power, time)).append(engine::scaleTo(node, size, time)).interval(3.5);
    pops.loops(-1).owner(node);
}

float GameUtil::playCCQAction(const ObjectRef& node, Callback callback) {
    if (!node) return 0;
    node->setActive(true);
    const Vec3 rest = DataManagerShortcuts::RestingLocalScale(node);
    return pulse(node, {CCScaleTo::create(0.1f, rest * 1.1f), CCScaleTo::create(0.1f, rest),
                        CCCallFunc::create(std::move(callback))});
}

// Six scalings of 0.03 seconds make 0.18 seconds in all. The callback is the last step of the
// sequence, so it comes after the third pop has returned to rest.
float GameUtil::playCCQAction2(const ObjectRef& node, Callback callback) {
    if (!node) return 0;
    node->setActive(true);
    const Vec3 rest = DataManagerShortcuts::RestingLocalScale(node);
    std::vector<CCFiniteTimeActionPtr> steps;
    for (const float peak : {1.3f, 1.3f, 1.1f}) {
        steps.push_back(CCEaseIn::create(CCScaleTo::create(0.03f, rest * peak), 2));
        steps.push_back(CCEaseOut::create(CCScaleTo::create(0.03f, rest), 2));
    }
    steps.push_back(CCCallFunc::create(std::move(callback)));
    return pulse(node, steps);
}

void Interaction::PlayScaleRotateInAction(const ObjectRef& go, float delay, Callback callback) {
    if (!go) return;
    engine::Sequence whirl = GameUtil::CreateSequence(effectId(go, "PlayScaleRotateInAction"));
    // Set to nothing before the delay, so that the object does not flash at full size when it is
    // switched on afterwards.
    go->setLocalScale(0);
    whirl.interval(delay).call([go] {
        if (go) go->setActive(true);
    });
    auto step = [&](float size, float angle, float time) {
        whirl.append(engine::scaleTo(go, size, time).ease(Ease::Linear));
        whirl.join(engine::turnBy(go, {0, 0, angle}, time).ease(Ease::Linear));
    };
    // Both steps spin at 1800 degrees a second, so the speed does not change between them.
    // Together they make 1080 degrees, three full turns, and end at the starting angle. The final
    // scale is 1, whatever the resting one is.
    step(1.6f, 720, 0.4f);
    step(1, 360, 0.2f);
    if (callback) whirl.call(std::move(callback));
}

// `shakeTime` is the number of vibrations, not a duration. The other variant takes 6 degrees per
// `power`, so a power of 5 gives the same 30 degrees; both share one id and one stop.
void GameUtil::PlayNewDotAnim(const ObjectRef& go, int shakeTime) {
    if (go) wobble(go, 30, shakeTime);
}
void Interaction::PlayNewDotAnim(const ObjectRef& go, float power) {
    if (go) wobble(go, 6 * power, 12);
}
void Interaction::StopNewDotAnim(const ObjectRef& go) {
    if (go) engine::killTweens(dotId(go));
}

void Interaction::PlayShakeRotateEffect(const ObjectRef& go, float duration, float power, int count, float delaytime,
                                        bool loop) {
    if (!go) return;
    engine::Sequence shake = GameUtil::CreateSequence(engine::concat("ShakeRotateEffect", go->id()));
    shake.append(engine::punchTurn(go, {0, 0, 6 * power}, duration, count, 1)).interval(delaytime);
    // The angles are read after `CreateSequence` has killed the previous shake. Unlike the dot's
    // wobble, this one goes back to them and not to zero.
    shake.loops(loop ? -1 : 1).onKill([go, angles = go->angles()] {
        if (go) go->setAngles(angles);
    });
}

float Interaction::PlayTipEx(const ObjectRef& obj, float timeScale, int loopCount, float intervalTime, bool isRepeat,
                             float rotateScale) {
    if (!obj) return 0;
    // The turns below are relative, so a start in the middle of a swing would add up to a lasting
    // tilt. Stopping first brings back the saved turn.
    StopTipEx(obj);
    if (!DataManagerShortcuts::ContainsSavedRotation(obj)) DataManagerShortcuts::SaveCurrentRotation(obj);
    const float step = 0.11f * timeScale, angle = 16 * rotateScale;
    engine::Sequence swing = GameUtil::CreateSequence(effectId(obj, kTip));
    swing.append(engine::turnBy(obj, {0, 0, -angle}, step)).append(engine::turnBy(obj, {0, 0, angle}, step));
    swing.loops(loopCount);
    engine::Sequence all = GameUtil::CreateSequence(effectId(obj, kTipRest));
    all.append(swing).interval(intervalTime).loops(isRepeat ? -1 : 1);
    // The pause is not counted: a `timeScale` of 1 with 3 loops answers 0.66 seconds, whatever
    // `intervalTime` is.
    return isRepeat ? -1 : 2 * step * float(loopCount);
}

void Interaction::StopTipEx(const ObjectRef& obj) {
    if (!obj) return;
    engine::killTweens(effectId(obj, kTip));
    engine::killTweens(effectId(obj, kTipRest));
    // Comes after both kills, so that no running swing turns the object again.
    if (DataManagerShortcuts::ContainsSavedRotation(obj)) obj->setRotation(DataManagerShortcuts::GetSavedRotation(obj));
}

engine::Sequence Interaction::PlaySuspendAnim(const ObjectRef& go, float strength) {
    if (!go) return {};
    engine::Sequence floating = GameUtil::CreateSequence(suspendId(go));
    recordPosition(go);
    const Vec3 now = go->localPosition(), rest = DataManagerShortcuts::GetSavedLocalPositon(go);
    // Rises by 15 units per `strength` from the present place in one second, then sinks to the
    // recorded one in another.
    floating.append(engine::moveLocalTo(go, now + Vec3(0, 15 * strength), 1)).append(engine::moveLocalTo(go, rest, 1));
    floating.loops(-1).onKill([go, rest] {
        if (go) go->setLocalPosition(rest);
    });
    return floating;
}

void Interaction::StopSuspendAnim(const ObjectRef& go) {
    if (go) engine::killTweens(suspendId(go));
}

engine::Tween Interaction::MoveIn(const ObjectRef& go, Callback callback, Direction direction, float moveInTime, bool) {
    if (!go) return {};
    recordPosition(go);
    // Comes before the direction is looked at, so `RIGHT` and `DOWN` also leave the object
    // switched on.
    go->setActive(true);
    const Vec3 rest = DataManagerShortcuts::GetSavedLocalPositon(go);
    engine::Tween slide;
    switch (direction) {
        case RIGHT:
        case DOWN: return {};
        case LEFT:
            go->setLocalPosition({-10.8f, go->localPosition().y});
            slide = engine::moveLocalXTo(go, rest.x, moveInTime);
            break;
        case UP:
            // Starts at x 0 and 500 below the present height. Only y is tweened after that, so the
            // object stays at x 0.
            go->setLocalPosition({0, go->localPosition().y - 500});
            slide = engine::moveLocalYTo(go, rest.y, moveInTime);
            break;
        default: throw std::invalid_argument("direction");
    }
    return slide.ease(Ease::OutBack).onComplete(std::move(callback));
}

// Records the place before leaving, so that a later `MoveIn` finds its way back. All tweens of the
// object are killed before the direction is looked at, even where no slide follows.
engine::Tween Interaction::MoveOut(const ObjectRef& go, Callback callback, Direction direction, float moveOutTime) {
    if (!go) return {};
    recordPosition(go);
    engine::killTweensOf(go);
    switch (direction) {
        case RIGHT:
            return engine::moveLocalXTo(go, 10.8f, moveOutTime)
                .ease(Ease::OutBack)
                .onComplete([go, callback = std::move(callback)] {
                    go->setActive(false);
                    if (callback) callback();
                });
        case UP:
        case DOWN:
        case LEFT: return {};
        default: throw std::invalid_argument("direction");
    }
}

void GameUtil::PlayObjFlyAni(const ObjectRef& obj, const ObjectRef& parent, Vec3 worldPos, Vec3 scale, float time,
                             Callback callback) {
    if (!obj) return;
    const auto copy = engine::instantiate(obj, parent);
    copy->setLocalScale(scale);
    // The trail hangs below the copy and goes with it, so it needs no destruction of its own.
    const auto trail = PlayParticleFromResource("Particles/Partical_Prefab/Common/tail02", copy, {}, /*scale=*/1,
                                                "Game", 150, /*autoDestroy=*/false);
    if (trail)
        if (const auto system = trail->getInChildren<engine::ParticleSystem>()) system->play();
    copy->setActive(true);
    // Set in world space, because the copy's parent may lie elsewhere than that of `obj`.
    copy->setPosition(obj->position());
    if (const auto animator = copy->get<engine::Animator>()) animator->setEnabled(false);
    engine::jumpTo(copy, worldPos, 1, 1, time).ease(Ease::InQuart).onComplete([copy, callback = std::move(callback)] {
        engine::destroy(copy);
        if (callback) callback();
    });
}

}

namespace Game::Ovenvale::Scripts::Utils {

void AlphaFadeInOutLoop::onAwake() {
    const auto sprite = get<engine::SpriteRenderer>();
    if (!sprite) return;
    // The colour is read once, and both fades use its red, green and blue. The alpha runs between
    // about 0.31 and 1, whatever it was before, in rounds of 1.6 seconds.
    const engine::Color color = sprite->color();
    engine::Sequence fade;
    fade.append(engine::colorTo(sprite, color.withAlpha(80 / 255.f), 0.8))
        .append(engine::colorTo(sprite, color.withAlpha(1), 0.8))
        .loops(-1)
        .id(zr::effectId(object(), "_AlphaFadeInOutLoop"));
}

// The loop has no end of its own, so it is killed by its id before the sprite goes.
void AlphaFadeInOutLoop::onDestroy() { engine::killTweens(zr::effectId(object(), "_AlphaFadeInOutLoop")); }

}
