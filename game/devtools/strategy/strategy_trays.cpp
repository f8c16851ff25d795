// A tap puts an ingredient on the first tray that takes it, so the strategy robot moves its orders between the trays.
#include "game/devtools/strategy/area_robot.h"
#include "game/devtools/strategy/order_robot.h"
#include "game/devtools/strategy/strategy_robot.h"

namespace zr {

namespace {
// Logs all its arguments and gives back false, so that a check can log and refuse in one return
// statement.
bool refuse(const auto&... reason) {
    engine::logError(reason...);
    return false;
}

bool isAllocated(const BasicAreaComponent& tray) { return AreaRobot::isAreaAlloc(*tray.area); }
}

Order* StrategyRobot::orderOn(const Tray& tray) const { return orderRobot->findOrderByComponent(tray, true, true); }

// An empty tray suits every order. Otherwise the food already on it must be something that
// order.seen can be made up with.
bool StrategyRobot::canContinueOn(const Order& order, const Tray& tray) const {
    return tray.currentOutput() <= 0 || areaRobot->canMakeUpWith(order.seen, tray.currentOutput());
}

// An order that already has a tray keeps it, so a repeated call moves nothing.
void StrategyRobot::allocOwn(Order& order, Tray& tray) {
    if (!order.component) orderRobot->setOrderComponent(order, tray);
}

// Two orders change trays

bool StrategyRobot::canSwitchOrderComponents(const Order& order, const Tray* mine, const Tray& target,
                                             bool mustEqual) const {
    // A null mine stands for the order's own tray. Both trays must hold food, and with mustEqual
    // equal outputs decide alone, before the order on the target is looked up.
    if (!isAllocated(target)) return refuse("try switch but not alloc");
    if (!mine) mine = order.component.get();
    const int myFood = mine ? mine->currentOutput() : 0, otherFood = target.currentOutput();
    if (myFood <= 0) return refuse("try switch but has not alloc mine");
    if (otherFood <= 0) return false;
    if (mustEqual) return myFood == otherFood;
    // Without mustEqual the foods must fit crosswise: the target's food has to serve this order,
    // and this order's food has to serve both the target's output and the order waiting there.
    if (!areaRobot->canMakeUpWith(order.seen, otherFood) || !areaRobot->canMakeUpWith(otherFood, myFood)) return false;
    const Order* other = orderOn(target);
    return other && areaRobot->canMakeUpWith(other->seen, myFood);
}

void StrategyRobot::switchOrderComponents(Order& order, Tray& target) {
    Order* other = orderOn(target);
    // Both checks come before the first assignment, so a failed switch leaves the two orders as
    // they were.
    if (!other) return engine::logError("[ROBOT] order switch error !");
    if (!order.component) return engine::logError("[ROBOT] order switch error 2!");
    // The other order gets its new tray first, while order.component still names the old one. In
    // reverse order it would be handed the target, its own tray.
    orderRobot->setOrderComponent(*other, *order.component);
    orderRobot->setOrderComponent(order, target);
}

// An order moves to a free tray

bool StrategyRobot::canSwitchOrderToFreeComponent(const Order& order, const Tray& mine, const Tray& target) const {
    if (!order.component) engine::logError("[ROBOT] switch to free: no mine");
    // The outputs must be equal, not merely compatible. The parameter mine counts only when the
    // order has no component.
    return (order.component ? *order.component : mine).currentOutput() == target.currentOutput();
}

void StrategyRobot::switchOrderToFreeComponent(Order& order, Tray& mine, Tray& target) {
    if (!order.component) engine::logError("[ROBOT] switch to free: logic error");
    // The old tray is freed before the assignment, because afterwards order.component no longer
    // leads to it.
    AreaRobot::freeArea(*(order.component ? *order.component : mine).area);
    orderRobot->setOrderComponent(order, target);
}

bool StrategyRobot::canReallocArea(const Order& order, const Tray& tray) const {
    // The order must hold a tray to give up, and the target must be neither allocated nor bound to
    // an order.
    if (!order.component || isAllocated(tray)) return refuse("[ROBOT] cannot re-alloc");
    if (orderOn(tray)) return refuse("[ROBOT] cannot re-alloc error");
    return canContinueOn(order, tray);
}

void StrategyRobot::reallocArea(Order& order, Tray& tray) {
    // Reads order.component unchecked, so canReallocArea has to have passed first.
    AreaRobot::freeArea(*order.component->area);
    orderRobot->setOrderComponent(order, tray);
}

// An order takes another's tray. Who robs gives up a tray of its own; who steals had none.

bool StrategyRobot::canRobArea(const Order& order, const Tray& tray) const {
    if (!isAllocated(tray)) return refuse("[ROBOT] cannot rob");
    if (!orderOn(tray)) return refuse("[ROBOT] cannot rob error");
    return canContinueOn(order, tray);
}

void StrategyRobot::robArea(Order& order, Tray& tray) {
    // The order must have a tray here. Once that is freed, robbing goes on exactly as stealing
    // does.
    AreaRobot::freeArea(*order.component->area);
    stealArea(order, tray);
}

bool StrategyRobot::canStealArea(const Order& order, const Tray& tray) const {
    if (!isAllocated(tray)) return refuse("[ROBOT] cannot steal ", tray.area->areaId, " for order ", order.seen);
    if (!orderOn(tray)) return refuse("[ROBOT] cannot steal error");
    return canContinueOn(order, tray);
}

void StrategyRobot::stealArea(Order& order, Tray& tray) {
    // The victim is looked up before the tray changes hands, since a later lookup could find the
    // new owner and drop that one. Without a victim the error is logged and the tray is still
    // taken.
    if (Order* victim = orderOn(tray))
        OrderRobot::dropComponent(*victim);
    else
        engine::logError("[ROBOT] rob error");
    orderRobot->setOrderComponent(order, tray);
}

}
