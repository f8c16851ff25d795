/*
 * Drives one button of the boost row: it paints frame and icon by availability, grows in from
 * nothing and hands taps to the registered callbacks. init has to come first, because it sets the
 * type that the other methods read and leaves the object at scale zero. PlayStartAni then brings
 * the button to full size and opens the gate for taps. The badge is left to ndNum, which init sets
 * up and refresh updates.
 */
#include "game/levelentry/begin/boost_controller.h"

#include "game/foundation/input/touch_binding.h"
#include "game/foundation/util/game_util.h"
#include "game/levelentry/begin/boost_num_controller.h"
#include "game/state/economy/boosts_man.h"

namespace zr {

void BoostController::fields(engine::Fields& f) {
    Component::fields(f);
    f("icon", icon)("ndNum", ndNum)("ndRecommand", ndRecommand)("bg", bg);
}

bool BoostController::isAvailable(BoostType type) {
    return BoostsMan::getInstance()->isUnlockBoost(type) || BoostGuider::isGuided(type);
}

std::string BoostController::getBgImage(BoostType type, bool isDisable) {
    const auto config = BoostsMan::getInstance()->getBoostConfig(type);
    if (!config) return "";
    return isDisable ? config->imageLocked : config->image;
}

void BoostController::init(BoostType type, std::function<void(BoostType)> callback) {
    boostType = type;
    ndNum->initWith(type, this);
    const bool available = isAvailable(type);
    bg->spriteName(available ? "prop_frame_01" : "prop_frame_02");
    GameUtil::SetDynImage(icon, "UI/uioutput/common2/ui/common/icon", getBgImage(type, !available));
    clickCallback.add(std::move(callback));
    const auto onTap = [this](auto&...) {
        // The click from chooseByItself should pass this gate too, so PlayStartAni raises the flag
        // before it schedules that click.
        if (startAniFinish) clickCallback(boostType);
    };
    GameUtil::AddClickEvent(object(), onTap, true, "");
    object()->setLocalScale(0);
}

void BoostController::PlayStartAni(bool exe) {
    // Growing takes 0.25 s and the automatic choice waits another 0.5 s, so an unlimited boost is
    // chosen about 0.75 s after the start.
    engine::scaleTo(object(), 1, 0.25).ease(engine::Ease::OutBack).owner(this).onComplete([this, exe] {
        startAniFinish = true;
        if (exe && BoostsMan::getInstance()->isBoostUnlimited(boostType) && isAvailable(boostType))
            engine::delay(0.5, this, [this] { chooseByItself(); });
    });
}

void BoostController::chooseByItself() {
    // A click toggles: it must not undo the tap of a player who was quicker.
    if (!BoostsMan::getInstance()->isBoostInUse(boostType)) engine::click(object());
}

void BoostController::setRecommandedState(ELevelPassType passType, ELevelFailedType failType) {
    const auto boosts = BoostsMan::getInstance();
    if (BoostsMan::recommendBoost(passType, failType) != boostType || boosts->isBoostUnlimited(boostType)) return;
    // With a count of 0 the mark is left as it was, not switched off.
    if (boosts->getBoostCount(boostType) > 0) ndRecommand->setActive(isAvailable(boostType));
}

void BoostController::refresh() {
    // The effect plays at every refresh while the boost is in use, not just at the moment of
    // choosing. It hangs on the button's parent, at the button's own local position.
    if (BoostsMan::getInstance()->isBoostInUse(boostType))
        ndNum->playInFront("Particles/Partical_Prefab/Common/gfx_chooseCookingItem.prefab", object()->parent(),
                           object()->localPosition());
    ndNum->refresh();
}

}
