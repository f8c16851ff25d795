/*
 * Builds a boost's icon from its prefab and keeps its look in step with the boost. A new icon
 * takes its state from how the boost works at that moment; its owner then polls updateCheck and
 * drops the icon once that returns false. The start of a combo delay, and the end of a lent one,
 * are announced from here.
 */
#include "game/level/hud/boost_flying_effect_controller.h"

#include "game/foundation/util/game_util.h"
#include "game/level/customers/customer_man.h"
#include "game/level/states/game_fsm.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/events/event_dispatcher.h"

namespace zr {

namespace {

struct Icon {
    BoostType kind;
    const char* name;
};
constexpr Icon kIcons[] = {{BoostType::SUPER_COOK, "super_cooker"},
                           {BoostType::DOUBLE_PROFIT, "double_profit"},
                           {BoostType::INSTANT_COOK, "instant_cook"},
                           {BoostType::AUTO_SERVE, "auto_serve"},
                           {BoostType::COMBO_DELAY, "combo_delayer"}};
constexpr float kFullSeconds = 1.5f;  // the countdown stays full while the icon flies in

}

Ref<BoostFlyingEffectController> BoostFlyingEffectController::create(BoostType boostType, bool isUnlimited,
                                                                     const Ref<GameFSM>& fsm, const ObjectRef& parent) {
    const auto row = std::ranges::find(kIcons, boostType, &Icon::kind);
    if (row == std::end(kIcons)) return nullptr;
    const ObjectRef object =
        GameUtil::InstantiateDump(engine::concat("level_ui/boost_icon/", row->name, ".prefab"), parent);
    if (!object) return nullptr;
    const auto icon = object->get<BoostFlyingEffectController>();
    icon->init(boostType, isUnlimited, fsm);
    return icon;
}

std::vector<BoostType> BoostFlyingEffectController::kindsWithIcon() {
    std::vector<BoostType> kinds;
    for (const Icon& icon : kIcons) kinds.push_back(icon.kind);
    return kinds;
}

void BoostFlyingEffectController::onAwake() {
    spUnlimited->setActive(false);
    ndLimited->setActive(false);
}

void BoostFlyingEffectController::init(BoostType kind, bool unlimited, const Ref<GameFSM>& level) {
    boostType = kind;
    isUnlimited = unlimited;
    fsm = level;
    boostState = State::None;
    spUnlimited->setActive(isUnlimited);
    // Use wins over a loan. With neither, the state stays None and the first updateCheck returns
    // false. The level must be set by now, as the countdown reads its elapsed time.
    if (BoostManZRImp::isBoostInUse(kind))
        setState(State::InUse);
    else if (BoostManZRImp::isBoostInLimitedEffect(kind, NAN))
        setState(State::Limited);
    if (kind == BoostType::COMBO_DELAY) dispatch<COMBO_BOOSTS_EFFICACY>(true);
}

void BoostFlyingEffectController::setState(State state) {
    boostState = state;
    ndLimited->setActive(state == State::Limited);
    if (state != State::Limited) return;
    spUnlimited->setActive(false);
    showCountdown();
}

void BoostFlyingEffectController::showCountdown() {
    const float end = BoostManZRImp::getBoostTotalLimitedEffectTime(boostType);
    const float left = end - fsm->customerMan->getRealTotalElapseTime();
    // With an end at 31.5 seconds the bar is full up to 1.5 and half full at 16.5, from 15 / 30.
    // An end within the first 1.5 seconds shows a full bar, which keeps the divisor above zero.
    const float share = end > kFullSeconds ? std::min(1.f, left / (end - kFullSeconds)) : 1;
    spProgress->material()->setFloat("_FillAmount", share);
}

bool BoostFlyingEffectController::updateCheck() {
    if (boostState != State::Limited) return boostState == State::InUse;
    if (BoostManZRImp::isBoostInLimitedEffect(boostType, NAN)) {
        showCountdown();
        return true;
    }
    // A loan can end while the same boost is in use; the icon then stays, without a countdown.
    if (BoostManZRImp::isBoostInUse(boostType)) {
        setState(State::InUse);
        return true;
    }
    if (boostType == BoostType::COMBO_DELAY) dispatch<COMBO_BOOSTS_EFFICACY>(false);
    return false;
}

}
