/*
 * Shows one combo bill and removes it again: it pops up, rises while it fades, and destroys its
 * own object when the animation completes. The object stays hidden from onAwake until showBill has
 * texts for it.
 */
#include "game/level/hud/checkout_controller.h"

#include "game/foundation/util/game_util.h"
#include "game/levelentry/begin/target_pictures.h"
#include "game/state/economy/coin_man.h"
#include "game/state/game_man.h"
#include "game/state/progress/island_man.h"

namespace zr {

void CheckoutController::fields(engine::Fields& f) {
    using engine::Required;
    engine::Component::fields(f);
    f("label_number", label_number, Required)("label_stage", label_stage, Required);
    f("label_amount", label_amount, Required)("spCoinIcon", spCoinIcon, Required);
}

void CheckoutController::onAwake() {
    object()->setActive(false);
    // Without a level config the template's icon stays.
    if (const auto level = IslandMan::getInstance()->getLevelConfig(GameMan::getInstance()->levelId))
        showPicture(spCoinIcon, CoinMan::getInstance()->getCommonSpriteFrameByMap(level->mapId));
    createTime = GameUtil::GetTimeStampMilliseconds();
}

void CheckoutController::showBill(int combo_stage, int bill_amount, const std::string& combo_anim_name) {
    object()->setActive(true);
    label_number->setText(engine::toText(combo_stage));
    label_stage->setText(GameUtil::GetLocalText("UI_common_combo_text"));
    label_amount->setText(engine::concat("+", bill_amount));
    showAnimName = combo_anim_name;

    // Stage 5 gives a scale of 0.8 + 0.35 = 1.15.
    const float size = 0.8f + 0.07f * float(combo_stage);  // a longer combo is a bigger event
    object()->setLocalScale(0.3f);
    engine::Sequence life;
    life.append(engine::scaleTo(object(), size, 0.3).ease(engine::Ease::OutBack));
    // The target height is worked out here, so the bill must be in position before showBill is
    // called.
    life.append(engine::moveLocalYTo(object(), object()->localPosition().y + 20, 1));
    if (const auto group = get<engine::CanvasGroup>())
        life.join(engine::alphaTo(group, 0, 1).ease(engine::Ease::InQuart));
    // The tweens carry the object's id so that onAnimEnd, when called early, can stop them before
    // the object goes.
    life.id(object()->id()).owner(this).onComplete([this] { onAnimEnd(); });
}

void CheckoutController::onAnimEnd() {
    engine::killTweens(object()->id());
    engine::destroy(object());
}

}
