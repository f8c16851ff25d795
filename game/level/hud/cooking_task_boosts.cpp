// The top bar's boosts: the icons of those that work, the pudding, the cupcake and the flight of an extension.
#include "engine/ui/input.h"
#include "engine/ui/layout.h"
#include "game/foundation/actions/cc_node.h"
#include "game/foundation/effects/particle_util.h"
#include "game/foundation/effects/tween_effects.h"
#include "game/foundation/input/touch_binding.h"
#include "game/foundation/util/game_util.h"
#include "game/kitchen/board/map.h"
#include "game/level/customers/customer.h"
#include "game/level/customers/customer_man.h"
#include "game/level/hud/boost_flying_effect_controller.h"
#include "game/level/hud/cooking_task_controller.h"
#include "game/level/states/game_fsm.h"
#include "game/level/states/level_data_man.h"
#include "game/monetisation/store/buy_boost_tip.h"
#include "game/services/analytics/bm_utils.h"
#include "game/services/analytics/dunlin_track_helper.h"
#include "game/sound/sound_manager.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/game_world.h"
#include "game/state/global_config.h"
#include "game/state/util.h"
#include "game/tutorials/level/fte_man.h"
#include "game/ui/popup/popup_window_factory.h"

namespace zr {

using engine::Vec3;

void CookingTaskController::setUpBoosts() {
    if (GameUtil::IsIpad()) boostContainer->setLocalPosition({-54, -153});
    boostContainer->get<engine::VerticalLayout>()->spacing = GameUtil::IsIpad() ? -5 : 35;
    flyMoreTime->setActive(false);
    flyAddCustomer->setActive(false);

    ndSingleDiamond->setActive(false);  // only a tutorial shows it
    GameUtil::AddClickEvent(ndSingleDiamond, [this](auto&&...) { onSingleFoodClicked(); });

    // A guided pudding shows its button even while the boost is locked.
    ndWholeDiamond->setActive(BoostsMan::getInstance()->isUnlockBoost(BoostType::PUDDING) ||
                              BoostGuider::isGuided(BoostType::PUDDING));
    // Each scale starts from the saved size, not the current one, so quick taps cannot add up.
    // Ending the running tween first keeps press and release from pulling at the button together.
    auto scaleButton = [this](float factor) {
        engine::killTweensOf(ndWholeDiamond);
        engine::scaleTo(ndWholeDiamond, DataManagerShortcuts::GetSavedLocalScale(ndWholeDiamond) * factor, 0.1);
    };
    auto down = [this, scaleButton](auto&&...) {
        scaleButton(1.1f);
        onWholeDiamondFoodClicked(ndWholeDiamond);
    };
    auto up = [scaleButton](auto&&...) { scaleButton(1); };
    GameUtil::AddTouchEventX(ndWholeDiamond, down, /*DragBegin=*/{}, /*DragMove=*/{}, /*DragEnd=*/{}, up);
}

void CookingTaskController::refreshBoost() {
    const auto boosts = BoostsMan::getInstance();
    const int puddings = boosts->getBoostCount(BoostType::PUDDING);
    lbDiamondSingleFood->setText(engine::toText(boosts->getBoostCount(BoostType::CUPCAKE)));
    lbDiamondWholeFood->setText(engine::toText(puddings));
    ndWholeAdd->setActive(puddings <= 0);
    ndWholeNum->setActive(puddings > 0);
}

// Saves a count of 1 for each kind in this call. Unlimited boosts are left out, so the saved map
// can be empty.
void CookingTaskController::recordUseBoosts(const Boosts& boosts) {
    engine::OrderedMap<int, int> counts;
    for (const BoostType kind : boosts)
        if (!BoostsMan::getInstance()->isBoostUnlimited(kind)) counts[int(kind)] = 1;
    Util::cacheLocalData("boostsInGame", counts);
}

// The icons

void CookingTaskController::calculateBoostPos() {
    // The slots are measured once and their marks then destroyed, so a later call has nothing left
    // to measure. The layout must run first, or the marks would not be in their places yet.
    // _playBoostFlyAni needs these positions before an icon can fly.
    if (!_boostEndPosList.empty()) return;
    engine::layoutNow(boostContainer);
    for (int slot = 1; slot <= 5; ++slot)
        if (const ObjectRef mark = boostContainer->find(engine::concat("boost0", slot)))
            _boostEndPosList.push_back(mark->position());
    for (const ObjectRef& mark : boostContainer->children()) engine::destroy(mark);
}

// Use is tested before loan, so a kind that is both counts as in use. lentBoosts_ is kept for
// _updateBoostIcons, which watches it for loans that end.
void CookingTaskController::showBoostIcon() {
    Boosts inUse;
    lentBoosts_.clear();
    for (const BoostType kind : BoostFlyingEffectController::kindsWithIcon()) {
        if (BoostManZRImp::isBoostInUse(kind))
            inUse.push_back(kind);
        else if (BoostsMan::getInstance()->isBoostInLimitedEffect(kind, 0))
            lentBoosts_.push_back(kind);
    }
    _showMoreBoostIcons(inUse, lentBoosts_, {}, {});
}

// The boosts take effect when the last new icon has landed, and the clock resumes after that. When
// no new icon flies, the clock resumes at once without that step.
void CookingTaskController::onInGameUseBoosts(const Boosts& inUse) {
    auto apply = [this, inUse] {
        fsm->map->onInGameUseBoosts(inUse);
        levelDataMan->onInGameUseBoosts(inUse);
        fsm->customerMan->onInGameUseBoosts(inUse);
        resumeClock();
    };
    _showMoreBoostIcons(inUse, {}, apply, [this] { resumeClock(); });
}

bool CookingTaskController::_isBoostIconExist(BoostType kind) const {
    return std::ranges::any_of(boostIconList, [&](const auto& icon) { return icon->boostType == kind; });
}

// Destroys an icon and takes it off the list in one go, so that no entry is left pointing at a
// destroyed object.
void CookingTaskController::dropBoostIcons(const std::function<bool(BoostFlyingEffectController&)>& isOver) {
    std::erase_if(boostIconList, [&](const auto& icon) {
        if (!isOver(*icon)) return false;
        engine::destroy(icon->object());
        return true;
    });
}

// Flies in an icon for each kind that has none yet. `cb` runs when the last new icon has landed,
// `cb2` at once when none was added. With both lists empty the call ends after clearing the icons,
// and neither runs.
void CookingTaskController::_showMoreBoostIcons(const Boosts& boostsInUse, const Boosts& boostsInLimitedEffect,
                                                Callback cb, Callback cb2) {
    // Icons of lent boosts go here too, and come back as new ones if the second list names them.
    dropBoostIcons([&](const auto& icon) { return !std::ranges::count(boostsInUse, icon.boostType); });
    if (boostsInUse.empty() && boostsInLimitedEffect.empty()) return;

    const int firstNew = int(boostIconList.size());
    for (const Boosts& kinds : {boostsInUse, boostsInLimitedEffect})
        for (const BoostType kind : kinds) {
            if (_isBoostIconExist(kind)) continue;
            const bool isUnlimited = BoostsMan::getInstance()->isUnlimitedWhenUse(kind);
            if (const auto icon = BoostFlyingEffectController::create(kind, isUnlimited, fsm.get(), boostContainer))
                boostIconList.push_back(icon);
        }
    const int last = int(boostIconList.size()) - 1;
    // The flights last equally long and start 0.2 seconds apart, so the highest index lands last
    // and carries the callback.
    for (int i = firstNew; i <= last; ++i)
        _playBoostFlyAni(boostIconList[i]->object(), i, i == last && cb ? Callback(Once<>(this, cb)) : Callback());
    if (last < firstNew && cb2) cb2();
    recordUseBoosts(boostsInUse);
}

// Icon 3 waits 0.6 seconds at scale 0, out of sight, then flies for 1 second and lands after 1.6.
// The curve's middle point has the end's x and the start's height, so the icon moves sideways
// first. The index needs a measured slot, as at() throws without one.
void CookingTaskController::_playBoostFlyAni(const ObjectRef& icon, int index, Callback callback) {
    if (!icon) return;
    const Vec3 start = boostStartPos->position(), end = _boostEndPosList.at(index);
    icon->setPosition(start);
    icon->setLocalScale(0);
    auto appear = [icon] { icon->setLocalScale(GameUtil::IsIpad() ? 0.4f : 0.6f); };
    const auto flight = CCBezierTo2::create(1, {start.xy(), {end.x + 2, start.y + 2}, end.xy()});
    CCNode::create(icon)->runAction(
        CCSequence::create({CCDelayTime::create(0.2f * float(index)), CCCallFunc::create(appear),
                            CCEaseIn::create(flight, 2), CCCallFunc::create(std::move(callback))}));
}

void CookingTaskController::_updateBoostIcons() {
    dropBoostIcons([](auto& icon) { return !icon.updateCheck(); });
    auto hasRunOut = [](BoostType kind) { return !BoostManZRImp::isBoostInLimitedEffect(kind, NAN); };
    // Goes on once per ended loan, since erase_if takes it off the list. The empty lists below
    // name no new boost; the calls are made because a loan has ended.
    if (std::erase_if(lentBoosts_, hasRunOut) == 0) return;
    fsm->map->onInGameUseBoosts({});
    levelDataMan->onInGameUseBoosts({});
}

// Pudding and cupcake

void CookingTaskController::onWholeDiamondFoodClicked(const ObjectRef& button) {
    // Blocks a second pudding during the half second before the first one refills patience.
    if (diamondEffectRunning || !isInPlay()) return;
    const auto boosts = BoostsMan::getInstance();
    if (!boosts->checkCanUseBoost(BoostType::PUDDING)) return offerPudding();
    // Whom to serve is settled before anything is spent: without a customer to recover, the method
    // returns and the pudding stays in stock.
    if (!fsm->customerMan->canRecoverCustomers(true)) return;
    const CustomerMan::Customers customers = fsm->customerMan->getRecoverCustomers(true);
    if (customers.empty()) return;
    BMUtils::getInstance()->BMUseBoostSource(BMUseBoostSource::useInLevel);
    if (!boosts->checkAndUseBoost(BoostType::PUDDING)) return;

    showPudding(button);
    recordUseBoosts({BoostType::PUDDING});
    DunlinTrackHelper::SendResourceUseEvent(GameWorld::getInstance()->LastEnterLevel().get(), BoostType::PUDDING,
                                            ResourcesFromType::use_lv, 1);
    fsm->inputFTEEvent(FTEEventType::ClickButton, FTEEventValue::UseBigCake);

    // Patience is held now and set to run again after puddingDuration. The refill comes half a
    // second later and goes to these same customers, even if others have arrived meanwhile.
    for (const auto& customer : customers) {
        customer->stopLastAction();
        customer->pauseReducePatience(true);
        customer->setChangeOrderFrameToNormal(false);
        customer->display().showHappyIdle();
        customer->display().setPatienceRainBow(true);
        customer->resumeReducePatienceAfter(GlobalConfig::puddingDuration);
    }
    diamondEffectRunning = true;
    GameUtil::DelayCall(0.5f, [this, customers] {
        diamondEffectRunning = false;
        fsm->customerMan->recoverCustomerPatience(true, customers, BoostType::PUDDING, true);
    }).owner(this);
}

void CookingTaskController::showPudding(const ObjectRef& button) {
    GameUtil::PlayQAction(button, 1.2f, 0.4f);
    SoundManager::ExecuteEvent("P000Cooking_Pudding");
    const ObjectRef shower =
        ParticleUtil::PlayParticleFromResourceNew("Prefabs/PuddingShow.prefab", engine::find("PopupUI"), {},
                                                  /*scale=*/1, "AnchorUI", /*sortingOrder=*/0, /*autoDestroy=*/false);
    // Auto-destroy is off, so this call has to remove the shower. It captures the shower alone and
    // does not need the controller.
    GameUtil::DelayCall(2, [shower] { engine::destroy(shower); });
}

void CookingTaskController::offerPudding() {
    const auto offer = PopupWindow::PopupWindowFactory::Create<BuyBoostTip>();
    if (!offer) return;
    // The clock is held before the offer comes on screen. If no offer could be created, the level
    // simply runs on.
    holdClockFor(*offer);
    offer->Init(BoostsMan::getInstance()->getBoostConfig(BoostType::PUDDING));  // shows it
}

void CookingTaskController::onSingleFoodClicked() {
    if (diamondEffectRunning || !isInPlay() || !fsm->customerMan->canRecoverCustomers(false)) return;
    const CustomerMan::Customers customers = fsm->customerMan->getRecoverCustomers(false);
    // The order of the tests matters: the cupcake is spent last, once there is somebody to give it
    // to.
    if (customers.empty() || !BoostsMan::getInstance()->checkAndUseBoost(BoostType::CUPCAKE)) return;
    recordUseBoosts({BoostType::CUPCAKE});
    // The flag covers just the calls up to the end of this method, such as the tutorial event;
    // unlike the pudding, the refill has no delayed step.
    diamondEffectRunning = true;
    fsm->inputFTEEvent(FTEEventType::ClickButton, FTEEventValue::UseSmallCake);

    const Ref<Customer> customer = customers.front();
    customer->pauseReducePatience(false);
    fsm->customerMan->recoverCustomerPatience(false, customers, BoostType::CUPCAKE, false);
    customer->setChangeOrderFrameToNormal(false);
    customer->display().showCupcakeAppearAnim();
    auto wearOff = [customer] {
        customer->resumeReducePatience();
        customer->setChangeOrderFrameToNormal(true);
    };
    Timer::getInstance()->addTimer(1, wearOff, customer.get());
    diamondEffectRunning = false;
}

// Extensions

void CookingTaskController::showMoreTimeAnimation(BoostType boostType, Callback cb) {
    // The flight ends 0.9 seconds after the call: 0.2 before it is set up, 0.2 waiting and 0.5 in
    // the air.
    const Once<> landed(this, std::move(cb));
    GameUtil::DelayCall(0.2f, [this, boostType, landed] {
        engine::logError("playFlyAnySprite:", BoostsMan::getInstance()->getBoostConfig(boostType)->image);
        // The target is read after the delay, so it is the place the time display has by then.
        const Vec3 end = sprTimeLimit->position();
        const auto path = CCEaseIn::create(CCBezierTo2::create(0.5f, {{}, {end.x + 2, 2}, end.xy()}), 2);
        const auto flight =
            CCSequence::create({CCDelayTime::create(0.2f), CCSpawn::create({CCScaleTo::create(0.5f, 0.6f), path})});
        flyCopy(boostType == BoostType::ADD_TIME ? flyMoreTime : flyAddCustomer, {}, 1, flight, [this, landed] {
            // Which icon pulses depends on whether the level has a time limit, not on the boost
            // that flew.
            const ObjectRef icon =
                _hasTimeout ? sprTimeLimit->find("sprTimeLimit") : sprGuestCount->find("sprGuestCount");
            GameUtil::PlayQAction(icon, 1.2f, 0.6f);
            landed();
        });
    }).owner(this);
}

}
