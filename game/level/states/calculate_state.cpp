/*
 * Settles a level whose play has ended. A success goes straight on to the win state; a loss waits
 * for the next update and then becomes an offer: a second chance when a fail rule fired, otherwise
 * more time or customers. An accepted offer is applied and play resumes, while a refused one goes
 * through a confirmation that can bring the same offer back. Without an offer, or after the final
 * refusal, the customers walk out and the fail state follows. Answers come through callbacks, so
 * each is wrapped to do nothing once this state is gone.
 */
#include "game/level/states/calculate_state.h"

#include "game/foundation/util/game_util.h"
#include "game/kitchen/board/map.h"
#include "game/level/customers/customer_man.h"
#include "game/level/states/end_states.h"
#include "game/level/states/game_fsm_config.h"
#include "game/level/states/in_game_state.h"
#include "game/level/states/level_data_man.h"
#include "game/level/states/level_statistics_data.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/economy/item_config.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/events/timer.h"
#include "game/state/global_config.h"
#include "game/state/util.h"
#include "game/tutorials/fte_config.h"

namespace zr {

namespace {
constexpr float kWalkOutMs = 2000;

void cacheUse(BoostType boost) { Util::cacheLocalData("boostsInGame", {{int(boost), 1}}); }

// Purchase and video have separate amounts: ADD_TIME with `isAds` gives `more_time::adsnum`,
// without it `more_time::num`.
int amountOf(BoostType extension, bool isAds) {
    using namespace ItemConfig;
    if (extension == BoostType::ADD_TIME) return isAds ? more_time::adsnum : more_time::num;
    return isAds ? more_customer::ads_num : more_customer::num;
}
}

template <class F>
auto CalculateState::whileCurrent(F callback) {
    // The callbacks capture a bare `this`. The wrapper's `Ref` turns empty with the state, so that
    // pointer is not touched afterwards.
    return [self = Ref(this), callback](auto... answer) {
        if (self) callback(answer...);
    };
}

void CalculateState::onEnter() {
    fsm->levelDataMan->calculate();
    if (fsm->levelDataMan->isSuccess()) {
        fsm->inputFTEEvent(FTEEventType::LevelSuccess);
        fsm->switchState(std::make_shared<WinState>(fsm));
    } else {
        _nextFrameFailed = true;
        fsm->inputFTEEvent(FTEEventType::LevelFailed);
    }
}

void CalculateState::update(float dt) {
    // The next state is chosen: this one would ignore the fail rule of a customer who runs out of patience now.
    if (fsm->nextState) return;
    fsm->updateFinishedLogic(dt);
    // The exchange clears the flag as it reads it, so the offer is made once although this runs
    // every frame. It is cleared even when the map is already over, and then nothing is offered.
    if (std::exchange(_nextFrameFailed, false) && !fsm->map->_isGameOver) _checkMoreCustomer();
}

void CalculateState::onEvent(const CInputEvent& e) {
    // Payments can still arrive from customers who are leaving and are announced as during play;
    // events other than these two are ignored.
    if (e.type == GameFSMEventType::AbortGame)
        fsm->onAbortGame();
    else if (e.type == GameFSMEventType::CustomerOrderFinished)
        announcePayment(*fsm->config->levelConfig, e);
}

void CalculateState::_checkMoreCustomer() {
    if (fsm->config->levelType == LevelType::BONUS) return giveUp();
    // False from either offer means that nothing was shown and the clock was not stopped, so
    // giving up here needs no resume.
    const bool isOffered = fsm->levelDataMan->isTriggerFailedType() ? offerSecondChance() : offerExtension();
    if (!isOffered) giveUp();
}

// More time or more customers

bool CalculateState::offerExtension() {
    if (fsm->buyCustomerTimes >= GlobalConfig::postLevelBoostCeiling) return false;
    ++fsm->buyCustomerTimes;  // also when the offer is ruled out below
    const LevelConfig& level = *fsm->config->levelConfig;
    // The level's own limit decides: a timeout of 60 offers time, a timeout of 0 offers customers.
    const BoostType kind = level.timeout >= 1 ? BoostType::ADD_TIME : BoostType::ADD_CUSTOMER;
    if (level.disableAfterProps || !BoostsMan::getInstance()->isUnlockBoost(kind)) return false;
    fsm->levelDataMan->getLevelStatisticData().tellExtraCustomerPopup();
    showMoreRequest(kind);
    return true;
}

void CalculateState::showMoreRequest(BoostType boostType) {
    Timer::getInstance()->pause();
    const auto onAnswer = whileCurrent([this, boostType](bool isTaken, bool isAds) {
        if (!isTaken) return confirmRefusal([this, boostType] { showMoreRequest(boostType); });
        GameUtil::SetIsRetryLevel(true);
        const auto onLanded = [this, boostType, isAds] {
            _applyMoreCustomer(boostType, isAds);
            playOn();
        };
        // The extension is applied when the effect has ended. Until then this state stays current
        // and the clock stands.
        fsm->map->showMoreTimeOrCusotmerEffect(boostType, whileCurrent(onLanded));
    });
    // The count was raised before the first showing, so the first offer has index 0 and the second
    // index 1. An offer that returns after a refusal is not counted again and keeps its price.
    const int priceIndex = fsm->buyCustomerTimes - 1;
    if (boostType == BoostType::ADD_CUSTOMER)
        fsm->map->showMoreCustomerRequest(priceIndex, onAnswer);
    else
        fsm->map->showMoreTimeRequest(priceIndex, onAnswer);
}

void CalculateState::_applyMoreCustomer(BoostType type, bool isAds) {
    // For more customers those still present are sent off before new ones are added; for more time
    // they stay.
    if (type == BoostType::ADD_CUSTOMER) fsm->customerMan->setAllCustomerWalkOut();
    cacheUse(type);
    fsm->isExtraGame = true;
    fsm->levelDataMan->getLevelStatisticData().tellExtraCustomerBought();
    fsm->customerMan->addMoreCustomer(amountOf(type, isAds));
    // Comes last, so listeners find the level already marked and extended.
    dispatch<LEVEL_EXTRA_START>(type);
}

// A second chance

bool CalculateState::offerSecondChance() {
    // Unlike in `offerExtension`, both tests come before the count, so a locked boost uses up no
    // attempt.
    if (!BoostsMan::getInstance()->isUnlockBoost(BoostType::SECOND_CHANCE)) return false;
    if (fsm->buySecondChanceTimes >= GlobalConfig::postLevelBoostCeiling) return false;
    ++fsm->buySecondChanceTimes;
    // The rule is read now and passed along, because `applySecondChance` clears it.
    showSecondChanceRequest(fsm->levelDataMan->getTriggeredFailedType());
    return true;
}

void CalculateState::showSecondChanceRequest(ELevelFailedType triggeredType) {
    Timer::getInstance()->pause();
    const auto onAnswer = [this, triggeredType](bool isBought) {
        if (!isBought) return confirmRefusal([this, triggeredType] { showSecondChanceRequest(triggeredType); });
        applySecondChance();
        playOn();
    };
    fsm->map->showSecondChanceRequest(whileCurrent(onAnswer), triggeredType);
}

void CalculateState::applySecondChance() {
    cacheUseSecondChance();
    fsm->levelDataMan->getLevelStatisticData().incSecondChanceUsed();
    // With the rule still set, the next settlement would again take the level as failed by it.
    fsm->levelDataMan->resetTriggerFailedType();
    fsm->map->switchToStartScorch();

    CustomerMan& customers = *fsm->customerMan;
    customers.reviveCustomers();
    // Taken after the revival, so the list shows the customers as that left them.
    const CustomerMan::Customers waiting = customers.getRecoverCustomers(true);
    customers.recoverCustomerPatience(true, waiting, BoostType::SECOND_CHANCE, false);
    for (const Ref<Customer>& customer : waiting) {
        // Customers in the pudding effect skip the cupcake animation but still turn happy.
        if (!customer->isInPuddingEffect()) customer->display().showCupcakeAppearAnim();
        customer->display().showHappyIdle();
    }
}

void CalculateState::cacheUseSecondChance() { cacheUse(BoostType::SECOND_CHANCE); }

// The ways out

void CalculateState::confirmRefusal(Callback offerAgain) {
    fsm->map->showActivityConfirmExitRequest(whileCurrent([this, offerAgain](bool keepPlaying) {
        if (keepPlaying) return offerAgain();
        giveUp();
        // `giveUp` puts its delay on the timer that the offer paused, so without this the fail
        // state would not come.
        Timer::getInstance()->resume();
    }));
}

void CalculateState::playOn() {
    GameUtil::SetIsRetryLevel(true);
    fsm->switchState(std::make_shared<InGameState>(fsm));
    Timer::getInstance()->resume();
}

void CalculateState::giveUp() {
    _forceAllCustomerWalkOut();
    const auto fail = [this] { fsm->switchState(std::make_shared<FailState>(fsm)); };
    // The delay gives the customers time to walk out; `update` goes on moving them, since no next
    // state is chosen yet.
    Timer::getInstance()->addTimer(kWalkOutMs, fail, this);
}

void CalculateState::_forceAllCustomerWalkOut() {
    // Any pending revival is dropped before everyone is sent off, because no second chance can
    // follow now.
    fsm->customerMan->giveUpReviveCustomers();
    fsm->customerMan->setAllCustomerWalkOut();
}

}
