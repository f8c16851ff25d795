#include "game/state/effect_man.h"

#include "game/foundation/actions/cc_action.h"
#include "game/foundation/actions/cc_node.h"
#include "game/foundation/effects/particle_util.h"

namespace zr {

namespace {
engine::Vec3 all(float scale) { return {scale, scale, scale}; }

/// A squash and its echo, back to the resting size.
void wobble(EffectMan::Sprite sprite, float max, float min, float delta, float base, engine::Seconds step) {
    const float echo = delta * base * 0.5f;
    engine::Sequence()
        .append(engine::scaleTo(sprite, {max * base, min * base, 1}, step))
        .append(engine::scaleTo(sprite, {base - echo, base + echo, 1}, step))
        .append(engine::scaleTo(sprite, {base + echo, base - echo, 1}, step))
        .append(engine::scaleTo(sprite, all(base), step));
}
}

void EffectMan::playChangeFoodAnim(Sprite sprite, float maxScaleInTray, float minScaleInTray, float baseScale) {
    const float high = maxScaleInTray * baseScale, low = minScaleInTray * baseScale;
    sprite->setLocalScale({low, high, 1});
    engine::Sequence()
        .append(engine::scaleTo(sprite, all(high), 0.13))
        .append(engine::scaleTo(sprite, all(low), 0.13))
        .append(engine::scaleTo(sprite, all(baseScale), 0.13));
}
void EffectMan::playEnterTrayAnim(Sprite sprite, float maxScaleInTray, float minScaleInTray, float scaleDelta,
                                  float baseScale) {
    sprite->setLocalScale({minScaleInTray * baseScale, maxScaleInTray * baseScale, 1});
    wobble(sprite, maxScaleInTray, minScaleInTray, scaleDelta, baseScale, 0.08);
}
void EffectMan::playQAnim(Sprite sprite, float maxScaleInTray, float minScaleInTray, float scaleDelta,
                          float baseScale) {
    wobble(sprite, maxScaleInTray, minScaleInTray, scaleDelta, baseScale, 0.15);
}

void EffectMan::callbackFlyAct(Sprite realParentNode, bool ignoreImpactEffect, bool ignoreImpactAct) {
    if (!ignoreImpactAct) {
        const auto bounce = CCSequence::create({CCEaseOut::create(CCScaleTo::create(0.06f, 1.2f), 2),
                                                CCEaseInOut::create(CCScaleTo::create(0.23f, 0.95f), 2),
                                                CCEaseInOut::create(CCScaleTo::create(0.33f, 1.f), 2)});
        bounce->setTag(engine::concat(realParentNode->id(), "_actFly"));
        const auto node = CCNode::create(realParentNode);
        node->stopActionByTag(bounce->getTag());  // the next landing starts it anew
        node->runAction(bounce);
    }
    if (!ignoreImpactEffect)
        ParticleUtil::playEffectInSequence("Particles/Partical_Prefab/Common/add_get.prefab", realParentNode,
                                           "CustomerFood");
}

}
