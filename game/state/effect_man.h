#pragma once
#include "game/foundation/singletons.h"

namespace zr {

/// Bounces of foods and counters.
class EffectMan {
public:
    using Sprite = const ObjectRef&;
    static void playChangeFoodAnim(Sprite sprite, float maxScaleInTray, float minScaleInTray, float baseScale);
    static void playEnterTrayAnim(Sprite sprite, float maxScaleInTray, float minScaleInTray, float scaleDelta,
                                  float baseScale);
    static void playQAnim(Sprite sprite, float maxScaleInTray, float minScaleInTray, float scaleDelta, float baseScale);
    /// Something flew to this counter: it bounces and sparkles.
    static void callbackFlyAct(Sprite realParentNode, bool ignoreImpactEffect = false, bool ignoreImpactAct = false);
};

}
