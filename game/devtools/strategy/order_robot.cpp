/*
 * Keeps a record per customer with an entry per ordered food, and moves the entries from
 * RECOGNIZING through WAITING, PROCESSING and DONE to FINISH. Events add and remove records,
 * `update` runs down the recognition delays, and `refresh` compares the entries with what
 * customers have received and what their trays still hold. The queries filter the records through
 * `allOrders` and hand out raw pointers into them. Which food to serve, which customer is urgent
 * and whether a combo is worth waiting for are all worked out afresh from these records.
 */
#include "game/devtools/strategy/order_robot.h"

#include "game/config/map_data_config.h"
#include "game/devtools/autoplay/autoplay_man.h"
#include "game/devtools/strategy/area_robot.h"
#include "game/devtools/strategy/robot2_man.h"
#include "game/level/customers/customer.h"
#include "game/level/customers/customer_man.h"
#include "game/level/states/game_fsm.h"
#include "game/state/events/event_dispatcher.h"

namespace zr {

using enum OrderProcessState;

namespace {
// `canProvide2` holds dishes back with the lower stage in view; `getUrgentOrders` counts up to the
// higher one.
constexpr int kPayingCombo = 3, kFullCombo = 5;  // stages
constexpr size_t kManyCustomers = 4;
constexpr float kHappyPatience = 0.6f;  // share of the patience that must be left for a like

float patienceOf(const CustomerData& record) { return record.customer ? record.customer->_curPatience : 0; }
void sortLeastPatientFirst(OrderList& orders) { std::ranges::stable_sort(orders, {}, &Order::patience); }
}

float Order::patience() const { return customer ? customer->_curPatience : 0; }

void OrderRobot::init(const Ref<GameFSM>& level) {
    fsm = level;
    _customerDatas.clear();
    areaRobot = robotMan.getAreaRobot();
    subscribe({on<CUSTOMER_BORN>(this, &OrderRobot::onCustomerBorn),
               on<CUSTOMER_ORDER>(this, &OrderRobot::onCustomerOrder),
               on<CUSTOMER_LEAVE>(this, &OrderRobot::onCustomerLeave)});
}

// Following the level

void OrderRobot::onCustomerOrder(const Ref<Customer>& customer) {
    if (!fsm || !customer) return;  // a later level, which the robot does not play
    CustomerData record{.customer = customer};
    for (const int food : customer->_originalFoodList) {
        const auto row = fsm->config->mapDataConfig->getFoodById(engine::toText(food));
        // A food without a config row counts as having no delay, so its order starts as WAITING.
        const double delay = row ? row->recognizeDelay : 0;
        record.orders.push_back(std::make_shared<Order>(Order{.origin = food,
                                                              .seen = food,
                                                              .delay = delay,
                                                              .state = delay > 0 ? RECOGNIZING : WAITING,
                                                              .customer = customer}));
    }
    _customerDatas.push_back(std::move(record));
}

void OrderRobot::onCustomerLeave(const Ref<Customer>& customer) {
    // There is no record for a customer who leaves before ordering, or whose finished orders
    // `refresh` has already erased.
    const auto record = std::ranges::find(_customerDatas, customer, &CustomerData::customer);
    if (record == _customerDatas.end()) return;
    // The trays are freed before the record goes, because the orders hold the link to them.
    for (const auto& order : record->orders) release(*order);
    _customerDatas.erase(record);
}

void OrderRobot::update(double, double dtMs) {
    for (Order* order : allOrders([](const Order& one) { return one.delay > 0; })) {
        order->delay -= dtMs;
        // `refresh` may already have finished an order that was served before it was recognised;
        // without the state check it would fall back to WAITING and be made again.
        if (order->delay <= 0 && order->state == RECOGNIZING) order->state = WAITING;
    }
}

void OrderRobot::refresh() {
    for (const CustomerData& record : _customerDatas) finishServed(record);
    // A tray serves the least patient customer, whoever it was filled for: any order may find its own one empty.
    for (Order* order :
         allOrders([](const Order& one) { return one.component && one.component->currentOutput() <= 0; })) {
        release(*order);
        // The food went to somebody else, so this order starts over. Orders in RECOGNIZING or
        // FINISH keep their state.
        if (order->isOpen()) order->state = WAITING;
    }
    // One open order keeps the whole record, finished orders included. Erasing a record destroys
    // its orders, which is why pointers from before a refresh must not be used after it.
    std::erase_if(_customerDatas, [](const CustomerData& record) {
        return std::ranges::all_of(record.orders, [](const auto& order) { return order->state == FINISH; });
    });
}

/// A restart sends customers away unannounced: their orders are finished too.
void OrderRobot::finishServed(const CustomerData& record) {
    // Marks are rebuilt at each refresh: clear while the customer is there, all set once the
    // customer is gone.
    for (const auto& order : record.orders) order->_mark = !record.customer;
    if (record.customer)
        for (const int food : record.customer->_providedFoodList) {
            // Each provided food marks one order that has no mark yet, so duplicates are counted
            // singly: with orders 5, 5, 7 and one 5 provided, the first 5 is finished and the
            // second stays open. The finished one need not be the one whose tray was emptied;
            // `refresh` sorts that out afterwards.
            const auto served =
                std::ranges::find_if(record.orders, [food](const auto& o) { return o->origin == food && !o->_mark; });
            if (served != record.orders.end()) (*served)->_mark = true;
        }
    for (const auto& order : record.orders) {
        if (!order->_mark) continue;
        order->state = FINISH;
        release(*order);
    }
}

// Orders and their trays

void OrderRobot::release(Order& order) {
    // Frees the area and cuts the link, but leaves the state alone: the caller decides whether the
    // order is finished or waits again.
    if (order.component) AreaRobot::freeArea(*order.component->area);
    order.component = nullptr;
}

// Unlike `release`, this leaves the area's allocation as it is, so the caller has to free or
// reassign the area.
void OrderRobot::dropComponent(Order& order) {
    order.component = nullptr;
    order.state = WAITING;
}

void OrderRobot::setOrderComponent(Order& order, BasicAreaComponent& component) {
    order.component = &component;
    // The tray's present content decides the state, so calling this again with the same tray turns
    // PROCESSING into DONE once the food is complete. A tray that the order held before is not
    // freed here.
    order.state = component.currentOutput() == order.seen ? DONE : PROCESSING;
    if (order.state == DONE)
        AreaRobot::markArea(*component.area);
    else
        AreaRobot::allocArea(*component.area);
}

Order* OrderRobot::findOrderByComponent(const BasicAreaComponent& component, bool processing, bool done) const {
    const OrderList holders = allOrders([&](const Order& order) { return order.component == &component; });
    if (holders.empty()) return nullptr;
    // Should several orders hold the tray, the first one decides. Null therefore means either that
    // nobody holds it or that the holder is in a state the caller did not ask for.
    Order* order = holders.front();
    if (order->state == DONE) return done ? order : nullptr;
    if (order->state == PROCESSING) return processing ? order : nullptr;
    engine::logError("[ROBOT] order and component not match!");
    return nullptr;
}

// What to do first

OrderList OrderRobot::allOrders(const std::function<bool(const Order&)>& test) const {
    // The result follows the sequence of the records. The orders live behind shared pointers, so
    // adding or sorting records does not invalidate the result, but erasing them does.
    OrderList found;
    for (const CustomerData& record : _customerDatas)
        for (const auto& order : record.orders)
            if (test(*order)) found.push_back(order.get());
    return found;
}

OrderList OrderRobot::getOrdersToProcess() const {
    return allOrders([](const Order& order) { return order.state == WAITING || order.state == PROCESSING; });
}

std::vector<int> OrderRobot::getOrderFoods() {
    // This reorders the stored records themselves, so later queries also meet the least patient
    // customers first, until new ones are appended.
    std::ranges::stable_sort(_customerDatas, {}, patienceOf);
    std::vector<int> foods;
    for (Order* order : allOrders(&Order::isOpen)) {
        // Looks at the tray again: if its food has been completed since, the order becomes DONE
        // and is listed below.
        if (order->state == PROCESSING && order->component) setOrderComponent(*order, *order->component);
        if (order->state != PROCESSING) foods.push_back(order->origin);
    }
    return foods;
}

/// `onTrays` learns how many of them have a tray.
OrderList OrderRobot::getWillDone(size_t* onTrays) const {
    // Collects the orders that could be served soon: those whose own tray is done or easily
    // completed, then those whose food needs no allocated tray, as far as done portions reach.
    // With two done portions and three orders for that food, the two least patient are counted.
    OrderList willDone;
    engine::OrderedMap<int, OrderList> withoutTray;  // by food
    for (Order* order : allOrders(&Order::isOpen)) {
        if (order->state == DONE || (order->component && areaRobot->canEasyMakeUp(order->seen, *order->component)))
            willDone.push_back(order);
        else if (!areaRobot->needAlloc(order->seen))
            withoutTray[order->seen].push_back(order);
    }
    // Has to be taken here, before the orders without a tray are added.
    if (onTrays) *onTrays = willDone.size();
    for (auto& [food, orders] : withoutTray) {
        sortLeastPatientFirst(orders);
        willDone.insert(willDone.end(), orders.begin(),
                        orders.begin() + std::min<ptrdiff_t>(areaRobot->getDoneCount(food), std::ssize(orders)));
    }
    // `getUrgentOrders` relies on the least patient order being in front.
    sortLeastPatientFirst(willDone);
    return willDone;
}

OrderList OrderRobot::getUrgentOrders() const {
    const int combo = getCurCombo();
    if (isCoinLevel() && (fsm->getLevelConfig()->timeout > 0 || combo > 0) && combo < kFullCombo) {
        const OrderList willDone = getWillDone();
        // At combo stage 2 three such orders are enough, since 5 - 2 = 3. The stage is below 5
        // here, so at least one order is required and `front` is valid.
        if (std::ssize(willDone) >= kFullCombo - combo) return {willDone.front()};
    }
    OrderList open = allOrders(&Order::isOpen);
    // `min` needs a list that is not empty.
    if (open.empty()) return {};
    const Ref<Customer> leastPatient = std::ranges::min(open, {}, &Order::patience)->customer;
    if (!leastPatient || (!isHurried(*leastPatient) && !isLevelHurried())) return {};
    // The whole remaining meal of this one customer is urgent, not just a single dish.
    std::erase_if(open, [&](const Order* order) { return order->customer != leastPatient; });
    return open;
}

bool OrderRobot::isHurried(const Customer& customer) const {
    const bool needsLikes = fsm->getLevelConfig()->passType() == ELevelPassType::Happy;
    // Where likes are needed, the patience that a like requires is set aside first: of a maximum
    // of 50, 0.6 * 50 = 30 must remain, so the customer is hurried below 32. On other levels the
    // limit is 2.
    return customer._curPatience - (needsLikes ? kHappyPatience * customer._maxPatience : 0) < PATIENCE_NEED_AT_ONCE;
}

bool OrderRobot::isLevelHurried() const {
    const CustomerMan& customers = *fsm->customerMan;
    // Without a time limit, the level is hurried once no customers remain by this count; the least
    // patient customer is then urgent whatever patience is left.
    return customers.hasTimeLimit() ? customers.getRemainTime() < PATIENCE_NEED_AT_ONCE
                                    : customers.getRemainCustomerCount() <= 0;
}

// Combos

bool OrderRobot::isCoinLevel() const { return fsm->getLevelConfig()->passType() == ELevelPassType::Coin; }
int OrderRobot::getCurCombo() const { return fsm->customerMan->getComboStage(); }

OrderList OrderRobot::neededOrders() const {
    // Unlike `isOpen`, this includes orders that are still RECOGNIZING, but leaves out customers
    // who are not waiting.
    return allOrders(
        [](const Order& order) { return order.state != FINISH && order.customer && order.customer->isWaiting(); });
}

int OrderRobot::getDoneNeedCount() const {
    std::vector<int> ready = areaRobot->getDoneFoods();
    const size_t before = ready.size();
    // A done food is struck off when an order claims it, so no portion counts twice: foods 3, 3, 4
    // against orders 3, 4, 4 give 3 - 1 = 2.
    for (const Order* order : neededOrders())
        if (const auto food = std::ranges::find(ready, order->seen); food != ready.end()) ready.erase(food);
    return int(before - ready.size());
}

bool OrderRobot::canProvide2() const {
    if (!isCoinLevel()) return true;
    // At combo stage 1 two needed orders are enough. From stage 3 on `needCombo` is zero or less,
    // so serving is allowed at once.
    const int needCombo = kPayingCombo - getCurCombo(), needCount = getNeedCount(), doneNeed = getDoneNeedCount();
    const bool isKitchenFull = areaRobot->isAllComponentHadFood();
    size_t onTrays = 0;
    const size_t willDone = getWillDone(&onTrays).size();
    AutoplayMan::getInstance()->setDesciption(engine::concat(
        "WillDone=", onTrays < kFullCombo ? willDone : onTrays, ",CurCombo=", getCurCombo(), ",needCombo=", needCombo,
        ",needCount=", needCount, ",isHad=", isKitchenFull ? "True" : "False", ",DoneNeed=", doneNeed));
    // The last condition is the way out of a deadlock: with food on all components and four
    // customers recorded, holding dishes back would gain nothing.
    return needCount >= needCombo || doneNeed >= needCombo ||
           (isKitchenFull && _customerDatas.size() >= kManyCustomers);
}

}
