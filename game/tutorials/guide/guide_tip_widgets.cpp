/*
 * Plays the two effects around a guide's target: a ring drawn frame by frame, and pulses that
 * grow, fade and switch themselves off. Enabling the ring's object wakes its pulses, while its
 * frames run only after Show.
 */
#include "game/tutorials/guide/guide_tip_widgets.h"

#include "game/foundation/util/game_util.h"

namespace zr {

namespace {
constexpr const char* kRingFrames = "UI/uioutput/common2/ui/common/newguidecircle";
constexpr float kFrameSeconds = 0.03f;
constexpr float kPulseSeconds = 1, kPulseScale = 1.3f;
}

void NewGuideCircle::Show() {
    if (circle) circle->setActive(false);
    _time = 0;
    _playIndex = 0;
    _isPlay = true;
}

void NewGuideCircle::onEnable() {
    for (const auto& pulse : object()->getAllInChildren<GuideTippngScale>(true)) pulse->object()->setActive(true);
}

void NewGuideCircle::onFrame() {
    if (!_isPlay || _playIndex >= playIndexList.size() || !circle) return;
    _time += engine::clock().delta;
    // At most one picture changes per frame and surplus time is dropped. The eleven default
    // entries thus take at least 0.33 seconds.
    if (_time < kFrameSeconds) return;
    _time = 0;
    GameUtil::SetDynImage(circle, kRingFrames, playIndexList[_playIndex++], true, false);
    circle->setActive(true);
}

void GuideTippngScale::onEnable() {
    const std::string fade = engine::toText(id()) + "GuideTippngScale";
    // Switching off midway can leave tweens and a half-faded image behind, so both are reset
    // before the pulse starts again.
    engine::killTweensOf(object());
    engine::killTweens(fade);
    object()->setLocalScale(1);
    if (const auto image = get<engine::Image>()) {
        image->setAlpha(1);
        engine::alphaTo(image, 0, kPulseSeconds).id(fade);
    }
    engine::scaleTo(object(), kPulseScale, kPulseSeconds).owner(this).onComplete([this] {
        object()->setLocalScale(1);
        object()->setActive(false);
    });
}

}
