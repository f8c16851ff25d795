/*
 * Animates a floating tip and removes it afterwards. moveTip can also be reached as a message by
 * its name, and it hands the finished sequence to its own component as owner.
 */
#include "game/levelentry/begin/font_moving_tips_controller.h"

namespace zr {

engine::Sequence riseAndStay(const Ref<engine::CanvasGroup>& tip) {
    const ObjectRef object = tip->object();
    tip->alpha = 0;
    engine::Sequence sequence;
    // The fade of 0.8 s runs alongside the rise of 1 s, and the pause of 0.8 s follows the longer
    // one: 1.8 s in all.
    sequence.append(engine::alphaTo(tip, 1, 0.8))
        .join(engine::moveLocalYTo(object, object->localPosition().y + 100, 1).ease(engine::Ease::OutQuart))
        .interval(0.8);
    return sequence;
}

void FontMovingTipsController::fields(engine::Fields& f) {
    Component::fields(f);
    f("tips", tips)("canvasGroup", canvasGroup).message("moveTip", &FontMovingTipsController::moveTip);
}

void FontMovingTipsController::moveTip(const std::string& tip) {
    if (tips) tips->setText(tip);
    riseAndStay(canvasGroup).owner(this).onComplete([this] { engine::destroy(object()); });
}

}
