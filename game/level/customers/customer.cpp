/*
 * Runs one customer from arrival to departure as a state machine: it waits off the counter, walks
 * in, orders, loses patience, is served or gives up, lingers and walks out. The state classes
 * handle what happens on entry and on each tick, while `OnBetweenSwitchStateCallBack` does the
 * work that belongs to a particular pair of states. Changes go through `_switchState`, which
 * ignores a request whose starting state has passed. `initData` has to come before `start` or
 * `startImmediate`, since both use the manager. Two ticks drive it: `update` runs the states,
 * `updateActions` the walking and the pudding countdown.
 */
#include "game/level/customers/customer.h"

#include "game/config/tables/tasks.h"
#include "game/foundation/util/game_util.h"
#include "game/kitchen/foods/food_man.h"
#include "game/level/customers/customer_man.h"
#include "game/level/states/game_fsm.h"
#include "game/level/states/level_data_man.h"
#include "game/level/states/logic_zr_impl.h"
#include "game/sound/sound_manager.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/events/timer.h"
#include "game/tutorials/fte_config.h"
#include "game/tutorials/level/smart_man.h"

namespace zr {

using enum CustomerState;

namespace {
constexpr float kWalkDepth = -5, kCounterDepth = -10;  // those who walk pass behind those who stand
// How long an unhappy customer stays after its wait, and how long the order stays visible after
// the wait has ended.
constexpr float kSulkSeconds = 2, kOrderLingerSeconds = 0.5f;

// Packs two states into one number so that a pair can be a case label: from 2 to 5 gives 2005.
// Pairs stay distinct as long as the state values are below 1000.
constexpr int _getSwitchKey(CustomerState from, CustomerState to) { return int(from) * 1000 + int(to); }

/// A state that does nothing unless a subclass says so.
template <CustomerState id>
class StateOf : public IState {
public:
    explicit StateOf(Customer& customer) : _customer(customer) {}
    CustomerState GetStateID() const override { return id; }

protected:
    Customer& _customer;
};
using EnterState = StateOf<Enter>;
using WaitReviveState = StateOf<WaitRevive>;
using ExitState = StateOf<Exit>;

engine::Vec3 atDepth(engine::Vec3 position, float z) { return {position.x, position.y, z}; }
}

// The states

class Customer::EnterWaiting : public StateOf<CustomerState::EnterWaiting> {
public:
    using StateOf::StateOf;
    void OnUpdate(float dt) override { _customer._onUpdateEnterWaiting(dt); }
};

class Customer::WalkInState : public StateOf<WalkIn> {
public:
    using StateOf::StateOf;
    void OnEnter(IState*) override {
        engine::logError("walk speed: ", _customer._customerWalkSpeed);
        _customer.walkTo(_customer._takeoutPos->position());
        _customer.display().showWalk();
    }
};

class Customer::WaitingState : public StateOf<Waiting> {
public:
    using StateOf::StateOf;
    void OnEnter(IState*) override {
        _customer.display().setDirection(CustomerDirection::Right);
        _customer.display().startGreeting();
    }
    void OnUpdate(float dt) override { _customer._onUpdateWaiting(dt); }
};

class Customer::WaitFinishingState : public StateOf<WaitFinishing> {
public:
    using StateOf::StateOf;
    void OnUpdate(float dt) override { _customer._onUpdateWaitFinishing(dt); }
};

class Customer::WalkOutState : public StateOf<WalkOut> {
public:
    using StateOf::StateOf;
    // Relies on `_posEntryExit`, which both ways of coming set, even the one that skips the walk
    // in. The display is also told whether the order was completed.
    void OnEnter(IState*) override {
        _customer.walkTo(_customer._posEntryExit->position());
        _customer.display().showWalk(_customer.isAllFoodCollected());
    }
};

Customer::Customer() { _initState(); }
Customer::~Customer() = default;

void Customer::_initState() {
    gameStateMachine.RegistState(std::make_unique<EnterState>(*this));
    gameStateMachine.RegistState(std::make_unique<EnterWaiting>(*this));
    gameStateMachine.RegistState(std::make_unique<ExitState>(*this));
    gameStateMachine.RegistState(std::make_unique<WaitingState>(*this));
    gameStateMachine.RegistState(std::make_unique<WaitReviveState>(*this));
    gameStateMachine.RegistState(std::make_unique<WalkInState>(*this));
    gameStateMachine.RegistState(std::make_unique<WalkOutState>(*this));
    gameStateMachine.RegistState(std::make_unique<WaitFinishingState>(*this));
    // Set before the first switch, which runs in the constructor while `_man` is not there yet.
    // Entering `Enter` reaches no code that needs it.
    gameStateMachine.BetweenSwitchStateCallBack = [this](IState* from, IState* to) {
        OnBetweenSwitchStateCallBack(from, to);
    };
    gameStateMachine.SwitchState(Enter);
}

void Customer::_switchState(CustomerState from, CustomerState to) {
    // The check makes a late or repeated request do nothing. `forceWalkOut` builds on this and
    // asks for switches without testing each state first.
    if (getState() == from) gameStateMachine.SwitchState(to);
}

void Customer::OnBetweenSwitchStateCallBack(IState* from, IState* to) {
    // Counted on entry to `WaitFinishing`, whatever the state before. A customer turned back while
    // still walking in never gets there and is not counted.
    if (to->GetStateID() == WaitFinishing) _man->addTotalCustomerRemoved();
    if (!from) return;
    // Pairs without a case need no extra work. Revival, from `WaitRevive` to `Waiting`, is one of
    // them, so the order and the foods already given survive it.
    switch (_getSwitchKey(from->GetStateID(), to->GetStateID())) {
        case _getSwitchKey(Enter, CustomerState::EnterWaiting): return _onEnterToEnterWaiting();
        case _getSwitchKey(Enter, Waiting): return _onForceWaiting();
        case _getSwitchKey(WalkIn, Waiting): return _onWalkInToWaiting();
        case _getSwitchKey(Waiting, WaitRevive): return _onWaitingToWaitRevive();
        case _getSwitchKey(WaitRevive, WaitFinishing): return _onWaitReviveToWaitFinishing();
        // Falls through because the spot at the counter has to be given back here too, as for one
        // that turns round while walking in.
        case _getSwitchKey(WaitFinishing, WalkOut): display().hideOrder(true); [[fallthrough]];
        case _getSwitchKey(WalkIn, WalkOut): return _man->setTakeoutPositionState(_takeoutPos, true);
        case _getSwitchKey(CustomerState::EnterWaiting, Exit):
        case _getSwitchKey(WalkOut, Exit): return _man->removeCustomer(this);
    }
}

// Life

void Customer::initData(CustomerMan* man, CustomerAvatar avatar,
                        std::shared_ptr<const CustomerCommonConfig> commonConfig,
                        std::shared_ptr<const CustomerConfig> customerConfig, WalkSpeeds speedData) {
    _man = man;
    customerAvatar = std::move(avatar);
    _commonConfig = std::move(commonConfig);
    _config = std::move(customerConfig);
    _speedData = std::move(speedData);
    customerId = customerAvatar.id;
    // The first speed is the one in use and drops to zero during a pause. The second keeps the
    // configured value to restore.
    _reducePatienceSpeed = _originalReducePatienceSpeed = _commonConfig->reducePatienceSpeed;
    _customerWalkSpeed = _speedData.walkSpeed;
}

void Customer::createView(const ObjectRef& parent) {
    viewObject_ = GameUtil::InstantiateDump("Prefabs/Customer.prefab", parent);
    if (!viewObject_) return;
    // The display is found by its interface, not by a concrete class. If several components
    // implement it, the last one is used.
    for (const Ref<engine::Component>& component : viewObject_->getAll<engine::Component>())
        if (auto* view = dynamic_cast<CustomerDisplay*>(component.get())) _view = view;
    _view->init(*this);
}

void Customer::destroyView() {
    // The field is emptied before the object is destroyed, so a second call finds nothing to do.
    if (viewObject_) engine::destroy(std::exchange(viewObject_, nullptr));
}

void Customer::update(float dt) { gameStateMachine.OnUpdate(dt); }

void Customer::updateActions(float dt) {
    if (_puddingTimeOutAction) {
        *_puddingTimeOutAction -= dt;
        // `endPudding` also clears the countdown, so it ends once and not on each later tick.
        if (*_puddingTimeOutAction <= 0) endPudding();
    }
    if (isWalkIn() || getState() == WalkOut) walk(dt);
}

void Customer::clear() {
    // Takes back the arrival calls of food still in flight, which would otherwise reach this
    // customer after it was cleared.
    if (const auto clock = Timer::getInstance()) clock->removeTimer({this, &Customer::onProvideFood}, this);
}

// Coming

void Customer::start(const ObjectRef& takeoutPos, bool isChoosenPos) {
    _takeoutPos = takeoutPos;
    isChooseTakeoutPos = isChoosenPos;
    // The spot is marked as taken before the customer sets out, so it is held during the whole
    // wait and walk. Leaving the counter frees it again.
    _man->setTakeoutPositionState(takeoutPos, false);
    _switchState(Enter, CustomerState::EnterWaiting);
}

void Customer::startImmediate(const ObjectRef& takeoutPos) {
    _takeoutPos = takeoutPos;
    _man->setTakeoutPositionState(takeoutPos, false);
    // Placed straight at the counter: the switch below skips both `EnterWaiting` and `WalkIn`.
    setPosition(takeoutPos->position());
    _switchState(Enter, Waiting);
}

void Customer::_onEnterToEnterWaiting() {
    // The order matters: the entry is chosen first, the customer is put there, and the waiting
    // time is worked out from the distance between entry and spot.
    _setPosEntryExit();
    setPosition(_posEntryExit->position());
    _calculateEnterWaitingTime();
}

void Customer::_onForceWaiting() {
    // No one walks in here, but the customer still needs an exit to walk to later.
    _posEntryExit = _man->getRandomEntryExit();
    _onWalkInToWaiting();
}

void Customer::_setPosEntryExit() {
    const int spot = _man->indexOfTakeoutList(_takeoutPos);
    // A customer sent to a chosen spot at either end of the counter uses the entry of fixed index
    // 0 or 1. In other cases the entry is random.
    if (isChooseTakeoutPos && spot == 0)
        _posEntryExit = _man->getEntryExitByIndex(0);
    else if (isChooseTakeoutPos && spot == _man->getTakeoutListCount() - 1)
        _posEntryExit = _man->getEntryExitByIndex(1);
    else
        _posEntryExit = _man->getRandomEntryExit();
}

// However wide the screen is, a customer reaches its spot at the designed time: it walks faster, or sets out later.
void Customer::_calculateEnterWaitingTime() {
    const float way = _takeoutPos->position().x - _posEntryExit->position().x;
    const bool fromRight = way < 0;
    // An index of -1 for an unknown spot turns into a huge number here, so both size checks below
    // fail and the base speed and a designed time of 0 remain.
    const size_t spot = _man->indexOfTakeoutList(_takeoutPos);
    const std::vector<float>& speeds = fromRight ? _speedData.right : _speedData.left;
    if (spot < speeds.size()) _customerWalkSpeed = std::max(_customerWalkSpeed, speeds[spot]);

    float designed = 0;
    // If several rows match the side and reach this spot, the last one counts.
    for (const cusotmertime& row : _commonConfig->timeList)
        if (row.spawnSide == (fromRight ? "right" : "left") && spot < row.time.size()) designed = row.time[spot];
    _walkTime = _customerWalkSpeed > 0 ? std::abs(way) / _customerWalkSpeed : 0;
    // With a way of 1200 and a speed of 400 the walk takes 3 seconds, so a designed time of 5
    // leaves 2 to wait. With a designed time of 2 the wait is 0 and the customer arrives after 3.
    _enterWaitingTime = designed - _walkTime < 0.001f ? 0 : designed - _walkTime;
}

void Customer::_onUpdateEnterWaiting(float dt) {
    _enterWaitingTime = std::max(_enterWaitingTime - dt, 0.f);
    if (_enterWaitingTime == 0) _switchState(CustomerState::EnterWaiting, WalkIn);
}

void Customer::setPosition(engine::Vec3 position) {
    position_ = position;
    display().setPosition(position);
}

void Customer::walkTo(engine::Vec3 target) {
    // The side is taken from the position before the move. A target straight ahead counts as left.
    display().setDirection(target.x > position_.x ? CustomerDirection::Right : CustomerDirection::Left);
    // Target and customer get the same depth, so the distance that `walk` measures holds no part
    // in z.
    walkTarget_ = atDepth(target, kWalkDepth);
    setPosition(atDepth(position_, kWalkDepth));
}

void Customer::walk(float dt) {
    const engine::Vec3 way = walkTarget_ - position_;
    const float step = _customerWalkSpeed * dt, distance = way.length();
    // With 10 left and a step of 3 it moves 0.3 of the way. A distance of 0 never reaches the
    // division, as a step of 0 is not smaller.
    if (step < distance) return setPosition(position_ + way * (step / distance));
    if (!isWalkIn()) return _switchState(WalkOut, Exit);
    // The last step snaps to the target instead of passing it, and brings the customer forward to
    // the depth of those who stand.
    setPosition(atDepth(walkTarget_, kCounterDepth));
    _switchState(WalkIn, Waiting);
}

// The order

void Customer::_onWalkInToWaiting() {
    _curPatience = _maxPatience = _man->getCustomerMaxPatience();
    _patienceStageList.clear();
    for (const std::string& threshold : _commonConfig->patienceStage)
        _patienceStageList.push_back(GameUtil::floatParse(threshold));
    _curPatienceStage = topStage();
    const float topThreshold = _patienceStageList.size() > 2 ? _patienceStageList[2] : 0;
    // Lies 40% of the way from the third threshold to full patience: 0.75 gives 0.85. With fewer
    // than three thresholds it is 0.4.
    _angryFactor = topThreshold + (1 - topThreshold) * 0.4f;
    // `_foodList` shrinks as foods are given, while the other copy keeps the whole order.
    _foodList = _originalFoodList = _config->_timeLineConfig.foods;

    display().showIdle();
    SoundManager::ExecuteEvent("P000Cooking_GuestTip");
    display().showOrder(_foodList);
    dispatch<CUSTOMER_ORDER>(this);
}

float Customer::queryFoodOrder(int foodId) const {
    // Gives the patience left if this food is still wanted, which lets a caller compare customers,
    // and -1 if not.
    return isWaiting() && std::ranges::find(_foodList, foodId) != _foodList.end() ? _curPatience : -1;
}

bool Customer::provideFood(int foodId, MapSupplyArea* area) {
    if (queryFoodOrder(foodId) < 0) return false;
    _providedFoodList.push_back(foodId);
    _toPayFoodList.push_back(foodId);
    // Removes one entry only, so an order with the same food twice needs it twice. It goes when
    // the food sets out, not when it lands, so no second food can be sent for the same entry.
    _foodList.erase(std::ranges::find(_foodList, foodId));
    _man->addCustomerFinishedFoodCount();
    display().provideFood(foodId, area);
    // Patience stands still while this is above zero. The timer below brings it down again through
    // `onProvideFood`, once for each food.
    ++_foodFlyCount;
    Timer::getInstance()->addTimer(kFoodFlightMs, {this, &Customer::onProvideFood}, this);
    if (const FoodConfig* food = _man->getFoodMan().getFoodById(foodId))
        LogicZRImpl::getInstance()->addAchievementProgress(EAchievementType::DISH_SENT, food->name, {}, 1);
    invalidateHint();
    return true;
}

void Customer::onProvideFood() {
    // Counted down before the check on the state, so that the number stays right even if the
    // customer has stopped waiting.
    --_foodFlyCount;
    if (!isWaiting()) return;  // sent away while the food flew
    if (!isAllFoodCollected()) return _recoverPatienceByFood();
    display().playEffectFinished();
    // Patience is above zero as a rule at this point, and `_onWaitReviveToWaitFinishing` tells a
    // served customer from a disappointed one by it.
    _switchState(Waiting, WaitRevive);
}

void Customer::addCombo(int comboStage) {
    const int coins = _man->getFSM()->levelDataMan->getComboCoin(comboStage);
    if (coins > 0) display().showComboCoin(comboStage, coins);
}

void Customer::invalidateHint() {
    if (const auto& hint = _man->getFSM()->smartMan) hint->checkInvalidate();
}

// Patience

void Customer::_onUpdateWaiting(float dt) {
    if (isPatienceRunning()) _curPatience -= _reducePatienceSpeed * dt;
    if (_curPatience <= 0) {
        // Set to exactly 0, which later makes the customer sulk instead of showing joy.
        _curPatience = 0;
        return _switchState(Waiting, WaitRevive);
    }
    // Compared so that the tutorial hears of a stage once, when it changes. The refresh comes
    // before the event because the event carries the new stage. A rise through food is refreshed
    // in `_recoverPatienceByFood` and so is not reported here.
    const int stageBefore = _curPatienceStage;
    _refreshPatienceStage();
    display().setPatience(getPatiencePercentage(), _curPatienceStage, _angryFactor);
    if (_curPatienceStage == stageBefore) return;
    _man->getFSM()->inputFTEEvent(FTEEventType::CustomerPatienceStage, _curPatienceStage,
                                  _man->getCustomerCountInPatienceStage(_curPatienceStage));
    if (_curPatienceStage == 0) display().showAngryEffect();
}

bool Customer::isPatienceRunning() const { return _foodFlyCount == 0 && !_man->isPauseCustomerPatience(); }

// Starts at the top and steps down while patience is at or below the threshold beneath. With
// thresholds 0.25, 0.5 and 0.75 and a top stage of 3, a fraction of 0.5 passes 0.75 and 0.5 and
// ends at stage 1. The thresholds have to rise for this to work.
void Customer::_refreshPatienceStage() {
    const float fraction = getPatiencePercentage();
    _curPatienceStage = topStage();
    while (_curPatienceStage > 0 && fraction <= _patienceStageList[_curPatienceStage - 1]) --_curPatienceStage;
}

void Customer::_recoverPatienceByFood() {
    _curPatience = std::min(_curPatience + float(_commonConfig->recoverPatience), _maxPatience);
    _refreshPatienceStage();
    // A customer that is still in the lowest stage after the gain keeps its angry effect.
    if (_curPatienceStage == 0) return;
    display().removeAngryEffect();
    if (_changeOrderFrameToNormal) display().showNormalAni();
}

void Customer::setPatienceStage(int stage) {
    const bool hasThreshold = stage >= 0 && stage < topStage();  // the top stage ends at full patience
    // A threshold belongs to the stage below it, so this gives the most patience the stage allows:
    // 0.5 of a maximum of 40 is 20. A stage out of range fills patience up.
    _curPatience = hasThreshold ? _patienceStageList[stage] * _maxPatience : _maxPatience;
    // An update of zero seconds shows the new stage and reports it without using up patience.
    if (isWaiting() && isPatienceRunning()) _onUpdateWaiting(0);
}

void Customer::pauseReducePatience(bool isInPuddingEffect) {
    _isInPuddingEffect = isInPuddingEffect;
    // While a countdown is pending the speed is left alone, since `endPudding` will set it.
    if (!_puddingTimeOutAction) _reducePatienceSpeed = 0;
}

void Customer::resumeReducePatience() {
    // During a pudding effect this does nothing, and the patience starts to run again through
    // `endPudding`.
    if (!_isInPuddingEffect) _reducePatienceSpeed = _originalReducePatienceSpeed;
}

// A new duration replaces what is left of the old one and is not added to it.
void Customer::resumeReducePatienceAfter(float duration) { _puddingTimeOutAction = duration; }

void Customer::endPudding() {
    _reducePatienceSpeed = _originalReducePatienceSpeed;
    _isInPuddingEffect = false;
    // From now on food that lifts the customer out of the lowest stage also brings back the normal
    // order frame.
    _changeOrderFrameToNormal = true;
    _puddingTimeOutAction.reset();
    display().hideFreshBignessAni();
    display().setPatienceRainBow(false);
}

void Customer::playPuddingParticle() {
    display().PlayCutomerHeartParticle();
    display().PlayCustomerBlingParticle();
}

// Leaving

// Every wait ends through `WaitRevive`. Only a customer whose leaving loses the level stays there, for a second chance.
void Customer::_onWaitingToWaitRevive() {
    if (_man->canCustomerBreakGame(*this))
        _man->customerLeaveToBreakGame(*this);
    else
        _switchState(WaitRevive, WaitFinishing);
}

void Customer::_onWaitReviveToWaitFinishing() {
    // The display returns how long its joy lasts, and the customer stays for that time.
    _waitTime = _curPatience > 0 ? display().showHappy() : kSulkSeconds;
    _hideOrderDelay = kOrderLingerSeconds;
    invalidateHint();
    _man->calculateCustomerPay(*this);
}

void Customer::_onUpdateWaitFinishing(float dt) {
    _waitTime = std::max(_waitTime - dt, 0.f);
    _hideOrderDelay -= dt;
    if (_waitTime == 0)
        _switchState(WaitFinishing, WalkOut);
    else if (_hideOrderDelay <= 0)
        display().hideOrder(true);
}

void Customer::forceWalkOut() {
    // Only one that is walking in turns round. In the other states the request is ignored.
    if (!isWaiting()) return _switchState(WalkIn, WalkOut);
    // Passes through `WaitFinishing` so that the customer is counted and its order and spot are
    // cleared. This pair has no case in the callback, so no pay is worked out and there is no
    // lingering.
    _switchState(Waiting, WaitFinishing);
    _switchState(WaitFinishing, WalkOut);
}

void Customer::reviveCustomer() {
    if (getState() != WaitRevive) return;
    // Patience comes back before the switch, because a waiting customer at 0 would end its wait on
    // the next tick.
    recoverPatience();
    _switchState(WaitRevive, Waiting);
}

// Goes the way of an ordinary end of waiting: with patience at 0 the customer sulks, then leaves.
void Customer::giveUpReviveCustomer() { _switchState(WaitRevive, WaitFinishing); }

}
