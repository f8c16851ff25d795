/*
 * Runs the guests of a level from arrival to departure and reports what they do to the score and
 * the state machine. In each frame `update` moves the finish delay, the combo time and the queue,
 * then the customers themselves. A served food goes to one customer at once, but raises the combo
 * only when its flight ends; the bill is booked separately in `calculateCustomerPay`. Spots move
 * between a free and a busy list, while `takeoutList` stays as the fixed reference. Combo, finish
 * delay and counters live in `run_`, which `reset` clears before it builds a new queue.
 */
#include "game/level/customers/customer_man.h"

#include "game/config/config_man.h"
#include "game/config/map_data_config.h"
#include "game/kitchen/board/map.h"
#include "game/kitchen/foods/food_man.h"
#include "game/level/difficulty/player_man.h"
#include "game/level/difficulty/time_line_man.h"
#include "game/level/states/game_fsm.h"
#include "game/level/states/level_data_man.h"
#include "game/level/states/level_statistics_data.h"
#include "game/level/states/logic_zr_impl.h"
#include "game/retention/tasks/new_daily_task_man.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/economy/item_config.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/events/timer.h"

namespace zr {

namespace {
// Gives null for an empty list, so a caller can pass on "no place" without a check of its own.
ObjectRef anyOf(const CustomerMan::Places& places) {
    return places.empty() ? nullptr : places[engine::random().range(0, int(places.size()))];
}
}

CustomerMan::CustomerMan(GameFSM* fsm, const GameFSMConfig& mapConfig, const Places& customerOutRefList,
                         const ObjectRef& customerParent, const Places& freeTakeoutList)
    : _fsm(fsm),
      _levelConfig(mapConfig.levelConfig),
      _config(mapConfig.customerLevel),
      _commonConfig(mapConfig.customerCommon) {
    initView(customerOutRefList, customerParent, freeTakeoutList);
    // Must come before `initData`, which reads the spawn mode when it decides on alternate foods.
    initSpawnMode();
    initData();
}

CustomerMan::~CustomerMan() = default;

void CustomerMan::initView(const Places& customerOutRefList, const ObjectRef& customerParent,
                           const Places& freeTakeoutList) {
    _customerOutRefList = customerOutRefList;
    _customerParent = customerParent;
    // `takeoutList` keeps the given order and tells which spots are the ends. The free list loses
    // its order, because a spot that is given back goes to its end.
    takeoutList = _freeTakeoutList = freeTakeoutList;
    _busyTakeoutList.clear();
}

void CustomerMan::initSpawnMode() {
    const std::string& mapId = _levelConfig->spawnMapId();
    const auto map = ConfigMan::getInstance()->getMapDataConfig(mapId);
    // The mode keeps its former value when the map is unknown or, with an error logged, when it
    // has no spawn mode configured.
    if (!map) return;
    if (!map->commonConfig || !map->commonConfig->spawnMode)
        return engine::logError("CustomerMan no common config (spawn mode) in map data config for map ", mapId);
    _spawnMode = PlayerMan::getInstance()->getSpawnMode(*_levelConfig, 1);
}

void CustomerMan::initData() {
    const LevelConfig& level = *_levelConfig;
    const auto generator = TimeLineMan::getInstance();
    generator->resetDescription();
    std::shared_ptr<CustomerLevelConfig> timeline;
    // The generator is asked when it has priority or when there is no authored timeline. If it
    // returns null, the authored one is used, or else a level without customers.
    if (generator->isPriorForLevel(level) || !_config)
        timeline = generator->generateAndToCustomerLevel(level, _fsm->foodMan);
    const bool isDynamic = timeline != nullptr;
    // Needs a generated timeline with at least one customer.
    if (isDynamic) timeline->customerList.front()->_timeLineConfig.time = 0;  // as in the authored ones
    if (!isDynamic) timeline = _config ? _config : std::make_shared<CustomerLevelConfig>();
    // Applies to authored and generated timelines alike, and comes before the alternate foods and
    // the queue are made from the result.
    timeline = PlayerMan::getInstance()->adjustCustomerTimes(level, timeline);

    std::vector<std::string> alternateFoods, fteFoods;
    const auto keeper = LogicZRImpl::getInstance();
    if (isDynamic && keeper->isDynamicFoodWeight() && _spawnMode == 1 && level.countsDishesOrLikes())
        alternateFoods = generator->generateAlternateFoodList(level, _fsm->foodMan, keeper->failCountBefore, *timeline);
    if (isDynamic) fteFoods = generator->getFteFoods(level);

    _customerMaxPatience = PlayerMan::getInstance()->getCustomerPatience(level);
    _queue = std::make_unique<CustomerQueue>(this, *timeline, _commonConfig, _levelConfig, std::move(alternateFoods),
                                             fteFoods);
    subscribe({on<TIMER_PAUSE>(this, &CustomerMan::onTimerPause), on<TIMER_RESUME>(this, &CustomerMan::onTimerResume)});
}

void CustomerMan::reset() {
    while (!_customerList.empty()) drop(*_customerList.back());
    // The guests went through `drop` and not `removeCustomer`, so no `CUSTOMER_LEAVE` is
    // dispatched for them.
    run_ = {};
    initData();
}

void CustomerMan::dispose() {
    // From here on `getMap` returns null, and `getFoodMan` and `score` must not be called because
    // they dereference `_fsm`. Listeners of the `CUSTOMER_LEAVE` events sent below already run in
    // this condition.
    _fsm = nullptr;
    while (!_customerList.empty()) removeCustomer(_customerList.back().get());
    unsubscribe(
        {on<TIMER_PAUSE>(this, &CustomerMan::onTimerPause), on<TIMER_RESUME>(this, &CustomerMan::onTimerResume)});
}

// Once the level is finished, the combo time and the queue stand still, but the customers are
// still moved so that they can walk out.
void CustomerMan::update(float dt, bool isFinished) {
    if (!isFinished) {
        if (run_._delayFinishTime > 0) {
            // Clamping makes the test for exactly 0 reliable: a delay of 0.000001 less a frame of
            // 0.016 gives 0, not a negative number. The frame that ends the delay returns before
            // the customers are moved.
            run_._delayFinishTime = std::max(run_._delayFinishTime - dt, 0.f);
            if (run_._delayFinishTime == 0) return _setCustomerFinished();
        }
        _checkCombo(dt);
        _queue->update(dt);
    }
    // Backwards and by index: a customer who reaches the exit leaves the list.
    for (size_t i = _customerList.size(); i-- > 0;) {
        // One step can shorten the list by more than one entry, so the index is checked again
        // before use.
        if (i >= _customerList.size()) continue;
        Customer& customer = *_customerList[i];
        if (!run_._pauseCustomer) customer.update(dt);
        customer.updateActions(dt);
    }
}

void CustomerMan::onTimerPause() {
    for (const auto& customer : _customerList) customer->display().pause();
}

void CustomerMan::onTimerResume() {
    for (const auto& customer : _customerList) customer->display().resume();
}

// Coming and going

ObjectRef CustomerMan::getFreeTakeoutPosition(bool isChooseTakeoutPos) const {
    if (!ConfigMan::getInstance()->getMapDataConfig(_levelConfig->spawnMapId())) {
        engine::logError("CustomerMan no map data config for map ", _levelConfig->spawnMapId());
        return nullptr;
    }
    if (_spawnMode != 0 && _spawnMode != 1) {
        engine::logError("invalid spawn mode, check config, we should never go to here");
        return nullptr;
    }
    // In mode 0 guests come in one at a time, so nobody gets a spot while another is still walking
    // in. Mode 1 leaves out that check.
    if ((_spawnMode == 0 && isAnybodyWalkingIn()) || !hasUnbookedSpot()) return nullptr;

    if (isChooseTakeoutPos) {
        // Prefers a spot that is not at either end. With spots A, B, C, D and A, C, D free, the
        // choice is C; with only A and D free, it is one of those two.
        Places middle = _freeTakeoutList;
        std::erase(middle, takeoutList.front());
        std::erase(middle, takeoutList.back());
        return anyOf(middle.empty() ? _freeTakeoutList : middle);
    }
    // -1 stands for no fixed spot. While the queue's count is 0 the guest goes to one of the two
    // ends, later to a random free spot.
    if (run_._fixedTakeoutPositionIndex == -1)
        return anyOf(_queue->getCustomerCount() == 0 ? Places{takeoutList.front(), takeoutList.back()}
                                                     : _freeTakeoutList);
    // The index counts within the free list, so the same number can mean another spot once spots
    // have been taken or given back. Past the end of the list there is no spot.
    const size_t fixed = run_._fixedTakeoutPositionIndex;
    return fixed < _freeTakeoutList.size() ? _freeTakeoutList[fixed] : nullptr;
}

ObjectRef CustomerMan::getFreeTakoutPositionFromLeftToRight() const {
    if (isAnybodyWalkingIn() || !hasUnbookedSpot()) return nullptr;
    // The search runs in the order of `takeoutList`, so the shuffled order of the free list does
    // not matter.
    const auto leftmost = std::ranges::find_first_of(takeoutList, _freeTakeoutList);
    return leftmost == takeoutList.end() ? nullptr : *leftmost;
}

bool CustomerMan::isAnybodyWalkingIn() const { return std::ranges::any_of(_customerList, &Customer::isWalkIn); }

Customer& CustomerMan::produceCustomer(std::shared_ptr<const CustomerConfig> config, const CustomerAvatar& avatar,
                                       const WalkSpeeds& speedData) {
    // The list holds pointers, so this reference stays valid when the list grows.
    Customer& customer = *_customerList.emplace_back(std::make_unique<Customer>());
    // The data comes before the view, whose `init` expects the look and the manager to be set. The
    // event goes out last, so listeners get a customer that is ready. Without a parent the
    // customer keeps the display that shows nothing.
    customer.initData(this, avatar, _commonConfig, std::move(config), speedData);
    if (_customerParent) customer.createView(_customerParent);
    dispatch<CUSTOMER_BORN>(&customer);
    return customer;
}

Customer& CustomerMan::addCustomer(std::shared_ptr<const CustomerConfig> config, const CustomerAvatar& avatar,
                                   const WalkSpeeds& speedData) {
    return produceCustomer(std::move(config), avatar, speedData);
}

void CustomerMan::removeCustomer(Customer* customer) {
    if (!customer) return;
    // Sent while the customer is still in the list and still has its view.
    dispatch<CUSTOMER_LEAVE>(customer);
    drop(*customer);
}

void CustomerMan::drop(Customer& customer) {
    const auto owner = std::ranges::find(_customerList, &customer, &std::unique_ptr<Customer>::get);
    // A customer that is no longer in the list is left alone, so a second call does nothing.
    if (owner == _customerList.end()) return;
    customer.clear();
    customer.destroyView();
    // Ownership moves out before the entry is erased, so `erase` removes only an empty pointer and
    // does not destroy a customer whose own method is still running.
    engine::retire(std::move(*owner));  // it leaves from inside its own walk
    _customerList.erase(owner);
}

void CustomerMan::setTakeoutPositionState(const ObjectRef& takeoutPos, bool isFree) {
    Places& from = isFree ? _busyTakeoutList : _freeTakeoutList;
    Places& to = isFree ? _freeTakeoutList : _busyTakeoutList;
    const ObjectRef spot = takeoutPos;  // a copy: the argument may be an entry of the list
    // The spot is added only if it was really taken from the other list. Setting the same state
    // twice, or passing an unknown spot, therefore changes nothing and makes no duplicates.
    if (std::erase(from, spot) > 0) to.push_back(spot);
}

int CustomerMan::indexOfTakeoutList(const ObjectRef& takeoutPos) const {
    const auto found = std::ranges::find(takeoutList, takeoutPos);
    return found == takeoutList.end() ? -1 : int(found - takeoutList.begin());
}

ObjectRef CustomerMan::getRandomEntryExit() const { return anyOf(_customerOutRefList); }

bool CustomerMan::isCustomerInView(const std::string& id) const {
    return std::ranges::find(_customerList, id, &Customer::customerId) != _customerList.end();
}

void CustomerMan::onQueueFinished() {
    // Starts the delay only when no spot is busy and none is running yet. `update` counts it down
    // and then reports the end to the state machine.
    if (_busyTakeoutList.empty() && run_._delayFinishTime == 0) run_._delayFinishTime = 0.000001f;  // the next frame
}

void CustomerMan::onQueueTimeout() { _setCustomerFinished(); }

void CustomerMan::_setCustomerFinished() { _fsm->inputEvent({.type = GameFSMEventType::CustomerFinished}); }

// Serving

std::vector<CustomerQueryResult> CustomerMan::queryCustomersFoodOrder(const std::vector<int>& foodIdList) const {
    std::vector<CustomerQueryResult> results;
    // Gives one result for each id in the same order, repeated ids included.
    for (const int foodId : foodIdList) results.push_back(queryCustomersFoodOrder(foodId));
    return results;
}

CustomerQueryResult CustomerMan::queryCustomersFoodOrder(int foodId) const {
    CustomerQueryResult demand{.foodId = foodId};
    for (const auto& customer : _customerList) {
        const float patience = customer->queryFoodOrder(foodId);
        // Negative means that the customer does not wait for this food; a patience of 0 still
        // counts as demand.
        if (patience < 0) continue;
        ++demand.requireCount;
        // Fractions are cut off, so 7.9 is compared as 7. If nobody wants the food, the default
        // stays.
        demand.minPatience = std::min(demand.minPatience, int(patience));
    }
    return demand;
}

bool CustomerMan::provideFood(int foodId, MapSupplyArea* area) {
    Ref<Customer> chosen;
    for (const auto& customer : _customerList) {
        const float patience = customer->queryFoodOrder(foodId);
        // The least patient customer gets the food. With patience 12, 8 and 8 it is the second,
        // since an equal value does not replace the earlier choice.
        if (patience >= 0 && (!chosen || patience < chosen->_curPatience)) chosen = customer.get();
    }
    if (!chosen) return false;
    chosen->provideFood(foodId, area);
    const auto onArrival = [this, chosen] {
        // The customer can leave the list while the food is in the air. Then the arrival is
        // ignored and neither combo nor score changes.
        const auto owner = std::ranges::find(_customerList, chosen.get(), &std::unique_ptr<Customer>::get);
        if (owner != _customerList.end()) onProvideFood(*chosen);
    };
    Timer::getInstance()->addTimer(Customer::kFoodFlightMs, onArrival, this);
    // Tells that the food was accepted, not that it has arrived.
    return true;
}

void CustomerMan::onProvideFood(Customer& customer) {
    engine::logInfo(customer.customerId, "_", customer.customerAvatar.name, ":onProvideFood");
    // Counts from 1 to the maximum and then starts over: with a maximum of 5, stage 0 becomes 1, 4
    // becomes 5, and 5 becomes 1.
    const int stage = run_._comboStage % _maxComboStage + 1;
    run_._comboStage = stage;
    // Each arrival sets the full time again; what was left of the old time is not added.
    run_._comboLeastTime = float(PlayerMan::getInstance()->getComboTime(*_levelConfig, _commonConfig->comboTime));
    if (BoostManZRImp::isBoostInEffect(BoostType::COMBO_DELAY, getRealTotalElapseTime()))
        run_._comboLeastTime *= ItemConfig::combo_more_time::num;

    // Books the served food alone. Coins, tip and like are 0 here and follow when the customer
    // pays, where the fourth number is 0 instead.
    score().addSuccessCustomerData(0, 0, 0, 1, &customer);
    score().addCustomerCombo(stage, &customer);
    customer.addCombo(stage);
    const auto keeper = LogicZRImpl::getInstance();
    if (stage == _maxComboStage) keeper->incNewTaskProgress(NewDailyTaskType::COMBO5, 1);
    keeper->addAchievementProgress(EAchievementType::COMBO, stage, {}, 1);
    _fsm->inputEvent({.type = GameFSMEventType::CustomerProvided, .customer = &customer, .comboStage = stage});
}

void CustomerMan::_checkCombo(float dt) {
    // A combo time of 0 means that no combo runs, so the clear event below is sent once, in the
    // frame in which the time runs out. While paused, the remaining time is kept.
    if (run_._comboPaused || run_._comboLeastTime <= 0) return;
    run_._comboLeastTime = std::max(run_._comboLeastTime - dt, 0.f);
    if (run_._comboLeastTime > 0) return;
    run_._comboStage = 0;
    _fsm->inputEvent({.type = GameFSMEventType::CustomerComboClear});
}

void CustomerMan::onInGameUseBoosts(const std::vector<BoostType>& boosts) {
    if (std::ranges::find(boosts, BoostType::COMBO_DELAY) == boosts.end()) return;
    // Stretches the time of a combo that is running. Without one the time is 0 and stays 0, so the
    // boost does not start a combo.
    if (!BoostManZRImp::isBoostInLimitedEffect(BoostType::COMBO_DELAY, getRealTotalElapseTime()))
        run_._comboLeastTime *= ItemConfig::combo_more_time::num;
}

// Paying

int CustomerMan::billOf(const Customer& customer) const {
    int coins = 0;
    // A food that is in the list twice is charged twice.
    for (const int foodId : customer.getToPayFoodIdList()) coins += getFoodMan().getFoodPrice(foodId);
    return coins;
}

void CustomerMan::calculateCustomerPay(Customer& customer) {
    const float fraction = customer.getPatiencePercentage();
    // Worked out before the event and the clearing below, since the bill depends on the list of
    // foods to pay.
    const int coins = billOf(customer);
    std::string priceText;  // for developers
    for (const int foodId : customer.getToPayFoodIdList())
        priceText += engine::concat(priceText.empty() ? "" : " , ", "FoodId: ", foodId,
                                    ", price: ", getFoodMan().getFoodPrice(foodId));

    const auto keeper = LogicZRImpl::getInstance();
    // These count every customer who gets here, whether patience was left or not.
    keeper->addAchievementProgress(EAchievementType::SERVE_CUSTOMER, /*arg1=*/{}, /*arg2=*/{}, 1);
    keeper->incTaskProgress(DailyTaskType::SERVE, 0);
    keeper->incNewTaskProgress(NewDailyTaskType::ORDER, 1);

    // Without patience the coins are booked as a failure, and there is neither tip nor like.
    if (fraction <= 0) {
        ++run_._customerFailedCount;
        score().addFailedCustomerData(coins, &customer);
    } else {
        ++run_._customerSuccessCount;
        // Sent before the coins are booked and before the list is cleared, so whoever handles it
        // can still read the foods to pay.
        _fsm->inputEvent({.type = GameFSMEventType::CustomerSuccess, .customer = &customer});
        const int like = customer.getPraiseCount();
        // Patience left, bill and tip factor are multiplied and rounded, with halves going up: 0.5
        // of the patience, 30 coins and a factor of 0.5 give 7.5, so the tip is 8.
        const int tip = int(std::lround(fraction * float(coins) * _commonConfig->tipFactor));
        // An order counts as complete only when no food is still wanted; the customer pays for
        // what it got in either case.
        score().getLevelStatisticData().addCustomerCompleteCount(customer.getUnprovidedFoodIdList().empty() ? 1 : 0);
        score().addSuccessCustomerData(coins, tip, like, 0, &customer);
        priceText += engine::concat(" , otherAddPrice: ", tip);
        // The like is given only in the top patience stage, so a single customer below it ends the
        // perfect run.
        if (like == 0) score().setPerfect(false);
    }
    // Keeps the same foods from being billed again, here or in `getLeftPayCustomerList`.
    customer.clearToPayFoodList();
    if (!priceText.empty()) dispatch<SHOW_FOODPRICE>(priceText);
    score().getLevelStatisticData().tellCustomerSatisfy(fraction);
}

std::vector<PayCustomer> CustomerMan::getLeftPayCustomerList() {
    std::vector<PayCustomer> bills;
    for (const auto& customer : _customerList) {
        if (!customer->isWaiting() && !customer->isWaitingFinished()) continue;
        if (const int coins = billOf(*customer); coins > 0) bills.push_back({coins, customer.get()});
        // Cleared even when the bill is 0, so a second call finds nothing more to collect. The
        // coins are only returned here, not booked; customers in other states keep their lists.
        customer->clearToPayFoodList();
    }
    return bills;
}

bool CustomerMan::canCustomerBreakGame(const Customer& customer) const {
    return customer.getPatiencePercentage() <= 0 && _levelConfig->hasLevelFailType(ELevelFailedType::Leave);
}

void CustomerMan::customerLeaveToBreakGame(Customer& customer) {
    run_._latelyFailedLeaveCustomer = &customer;
    score().customerLeaveToBreakGame();
}

// Patience boosts and extensions

CustomerMan::Customers CustomerMan::getRecoverCustomers(bool isFixed) const {
    Customers waiting = getWaitingCustomers();
    // A fixed boost helps everybody who waits. The check for an empty list must stay ahead of
    // `min`, which needs at least one entry.
    if (isFixed || waiting.empty()) return waiting;
    const Ref<Customer> mostImpatient = std::ranges::min(waiting, {}, &Customer::getPatiencePercentage);
    // With 1, 0.4 and 0.7 of their patience left, the customer at 0.4 is chosen. If even the
    // lowest is full, nobody needs help and the list is empty.
    return mostImpatient->getPatiencePercentage() < 1 ? Customers{mostImpatient} : Customers();
}

// Either kind of boost helps exactly when somebody waits with less than full patience.
bool CustomerMan::canRecoverCustomers(bool) const { return !getRecoverCustomers(false).empty(); }

void CustomerMan::recoverCustomerPatience(bool isFixed, const Customers& customer, BoostType boostType,
                                          bool isPlayParticle) {
    // A fixed boost ignores the list passed in and takes those waiting now. Otherwise the list
    // must hold exactly one customer, or nobody is helped.
    const Customers helped = isFixed ? getWaitingCustomers() : customer.size() == 1 ? customer : Customers();
    for (const Ref<Customer>& each : helped) {
        if (!each) continue;
        if (isPlayParticle) each->playPuddingParticle();
        each->recoverPatience();
    }
    // Counted as used even if nobody was helped.
    if (boostType == BoostType::CUPCAKE) score().getLevelStatisticData().incCupcakeUsed();
    if (boostType == BoostType::PUDDING) score().getLevelStatisticData().incPuddingUsed();
}

// These three walk over a copy of the list, so a change to `_customerList` during the calls does
// not upset the loop.
void CustomerMan::reviveCustomers() { std::ranges::for_each(getCustomers(), &Customer::reviveCustomer); }
void CustomerMan::giveUpReviveCustomers() { std::ranges::for_each(getCustomers(), &Customer::giveUpReviveCustomer); }
void CustomerMan::setAllCustomerWalkOut() { std::ranges::for_each(getCustomers(), &Customer::forceWalkOut); }

// Who is there

CustomerMan::Customers CustomerMan::getCustomers() const {
    Customers all;
    for (const auto& customer : _customerList) all.push_back(customer.get());
    return all;
}

CustomerMan::Customers CustomerMan::getWaitingCustomers() const {
    Customers waiting;
    for (const auto& customer : _customerList)
        if (customer->isWaiting()) waiting.push_back(customer.get());
    return waiting;
}

int CustomerMan::getCustomerWaitingCount() const {
    // Includes those still walking in, unlike `getWaitingCustomers`; customers who are finishing
    // or walking out are not counted.
    return int(std::ranges::count_if(_customerList, [](const auto& c) { return c->isWaiting() || c->isWalkIn(); }));
}

int CustomerMan::getCustomerCountInPatienceStage(int stage) const {
    return int(std::ranges::count(getWaitingCustomers(), stage, &Customer::getPatienceStage));
}

int CustomerMan::getUncalculateOrderCount() const {
    int foods = 0;
    // Foods in flight are included: a customer who wants two more while one is on its way adds 3.
    for (const auto& customer : _customerList) foods += customer->getUncalculatedOrderCount();
    return foods;
}

// Needs a live state machine with a map, whereas `getMap` answers null after `dispose`.
std::string CustomerMan::getMapId() const { return getMap()->mapConfig->mapId; }
Ref<Map> CustomerMan::getMap() const { return _fsm ? _fsm->map : nullptr; }
FoodMan& CustomerMan::getFoodMan() const { return *_fsm->foodMan; }
LevelDataMan& CustomerMan::score() const { return *_fsm->levelDataMan; }

}
