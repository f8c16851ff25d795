/*
 * Keeps the badge of one boost button in step with the state held by BoostsMan. refresh derives
 * the state anew each time, whether it is called by initWith, by the button or by the
 * REFRESH_BOOST event, and then switches the nodes and the fire to match. The fixed step writes
 * the countdown of an unlimited boost, and when that runs out endUnlimited deselects the boost and
 * refreshes through the button.
 */
#include "game/levelentry/begin/boost_num_controller.h"

#include "engine/motion/animator.h"
#include "game/foundation/effects/particle_util.h"
#include "game/levelentry/begin/boost_controller.h"
#include "game/shell/p_base.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/save/storage_man.h"
#include "game/ui/popup/popup_window_base.h"

namespace zr {

using enum EBoostIconType;
using PopupWindow::PopupWindowBase;

void BoostNumController::fields(engine::Fields& f) {
    Component::fields(f);
    f("ndSelect", ndSelect)("ndNum", ndNum)("ndBuy", ndBuy)("ndUnlimited", ndUnlimited)("ndlock", ndlock);
    f("timeRemain", timeRemain)("lbBoostCount", lbBoostCount)("icon", icon);
}

void BoostNumController::onAwake() { subscribe({on<REFRESH_BOOST>(this, &BoostNumController::refresh)}); }

void BoostNumController::initWith(BoostType type, const Ref<BoostController>& button) {
    boostType = type;
    controller = button;
    refresh();
}

// The first match wins, so the order is the priority. A boost that is both unlimited and in use
// shows as selected, and a locked one shows the lock even if the player owns 3.
EBoostIconType BoostNumController::currentState() const {
    const auto boosts = BoostsMan::getInstance();
    if (!BoostController::isAvailable(boostType)) return ShowLock;
    if (boosts->isBoostInUse(boostType)) return ShowSelected;
    if (boosts->isBoostUnlimited(boostType)) return ShowUnlimited;
    return boosts->getBoostCount(boostType) > 0 ? ShowCount : ShowBuy;
}

void BoostNumController::refresh() {
    lbBoostCount->setText(engine::toText(BoostsMan::getInstance()->getBoostCount(boostType)));
    const EBoostIconType state = currentState();
    if (state == ShowCount) ndNum->spriteName("count_frame01");
    if (state == ShowLock) ndNum->spriteName("count_frame02");
    if (state == ShowBuy) ndNum->spriteName("count_frame03");
    if (state == ShowSelected) icon->setTrigger("scaleAniTrigger");
    SetBoostIconType(state);
    showFire(state == ShowSelected && boostType == BoostType::SUPER_COOK);
}

void BoostNumController::SetBoostIconType(EBoostIconType type) {
    // Three states share ndNum as their backing, and refresh picks its sprite before calling this.
    // The count text is written in every state but visible only for ShowCount.
    ndNum->object()->setActive(type == ShowCount || type == ShowBuy || type == ShowLock);
    lbBoostCount->object()->setActive(type == ShowCount);
    ndBuy->setActive(type == ShowBuy);
    ndUnlimited->setActive(type == ShowUnlimited);
    ndlock->setActive(type == ShowLock);
    ndSelect->setActive(type == ShowSelected);
}

ObjectRef BoostNumController::playInFront(const std::string& effect, const ObjectRef& parent, engine::Vec3 place) {
    const auto popup = getInParents<PopupWindowBase>(true);
    const auto canvas = popup ? popup->get<engine::Canvas>() : nullptr;  // none before it is shown
    // Ten above the popup: a canvas at order 200 puts the effect at 210. Without a canvas the
    // highest order in use so far stands in for it.
    const int order = canvas ? canvas->sortingOrder() : *PopupWindowBase::curMaxSortingOrder;
    return GameUtil::PlayParticleFromResource(effect, parent, place, /*scale=*/1, PopupWindowBase::sortingName,
                                              order + 10, /*autoDestroy=*/true);
}

void BoostNumController::showFire(bool burning) {
    // The old fire goes first, so repeated refreshes never stack several flames on the icon.
    if (fire_) engine::destroy(std::exchange(fire_, nullptr));
    if (!burning) return;
    const float z = PBase::isMainPage() ? 0 : -15;
    fire_ = playInFront("Particles/Partical_Prefab/Main/prop_fire", icon->object(), {0, 18, z});
}

void BoostNumController::onFixedStep() {
    const auto boosts = BoostsMan::getInstance();
    if (!storage().getUnlimitBoostData(boostType) || !boosts->isBoostUnlimited(boostType)) return;
    const int64_t remaining = boosts->getFreeSeconds(boostType);
    timeRemain->setText(GameUtil::CastTime2(remaining));
    // Until the cached state is renewed, the conditions above could still hold and every further
    // step would end up here again.
    if (remaining <= 0) endUnlimited();
}

void BoostNumController::endUnlimited() {
    const auto boosts = BoostsMan::getInstance();
    boosts->cleanCacheUnlimitedBoosts();
    boosts->cacheUnlimitedBoosts();
    // Both cache calls come before this and before the refresh, so that currentState reads the
    // renewed state. Once deselected, the badge can fall back to the count or to "buy".
    if (boosts->isBoostInUse(boostType)) boosts->setBoostInUse(boostType, false);
    controller->refresh();
    engine::delay(0.05, this, [this] { controller->refresh(); });
}

}
