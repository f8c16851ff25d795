// The next tap for one order: the plain one, and what the strategy robot resorts to when the order is urgent.
#include "game/config/table.h"
#include "game/devtools/strategy/area_robot.h"
#include "game/devtools/strategy/order_robot.h"
#include "game/devtools/strategy/strategy_robot.h"

namespace zr {

using Choice = StrategyRobot::Choice;

namespace {
// Lower wins among the steps for urgent orders: -1 for serving after a swap, 0 for adding to the
// order's own tray, then 1 to 7 for steps that interfere more and more, and 9 for throwing food
// away, the last resort.
enum Cost { kServeOwn = -1, kMake, kAlloc, kSwitch, kServeOther, kFetch, kRealloc, kRob, kSteal, kThrow = 9 };

Choice costing(Choice step, int cost) {
    if (step) step->cost = cost;
    return step;
}
}

// Without hurry

Choice StrategyRobot::_getMakeStep(Order& order) {
    Tray* mine = order.component ? order.component.get() : areaRobot->findTargetComponent(order.seen);
    if (!mine) return getBaseStep(order);
    // The dish is complete; adding to it is over, and serving is another decision.
    if (mine->currentOutput() == order.seen) return {};
    for (const std::string& ingredient : areaRobot->getNextIngredients(order.seen, *mine)) {
        const BasicAreaComponent* stack = areaRobot->getComponentForFood(intOf(ingredient));
        // A tapped ingredient goes to the tray that accepts it, which need not be this order's.
        // Each case below therefore arranges that the receiving tray belongs to the order by the
        // time of the tap.
        Tray* receiver = areaRobot->getAcceptTrayComponent(intOf(ingredient));
        if (!stack || !receiver) continue;
        NextAction step = tapOn(stack->area);
        if (receiver == mine) {
            // The allocation waits for the tap itself. Keeping a reference to the order is
            // possible because `StrategyRobot::update` carries the action out right after choosing
            // it, before another refresh can erase the order.
            step.preCallback = [=, this, &order] { allocOwn(order, *mine); };
        } else if (!AreaRobot::isAreaAlloc(*receiver->area)) {
            engine::logError("[ROBOT] not alloc area block!!!");
            if (!canSwitchOrderToFreeComponent(order, *mine, *receiver)) continue;
            step.preCallback = [=, this, &order] { switchOrderToFreeComponent(order, *mine, *receiver); };
        } else {
            // The receiver is allocated already, so its order has to agree to a swap; otherwise
            // the next ingredient is tried.
            if (!canSwitchOrderComponents(order, mine, *receiver, true)) continue;
            step.preCallback = [=, this, &order] {
                // The order needs a tray of its own before there is anything to swap.
                allocOwn(order, *mine);
                switchOrderComponents(order, *receiver);
            };
        }
        return step;
    }
    return {};
}

/// Where a dish begins with something from a stack, a bun for example, no cooker ever lays the first piece.
Choice StrategyRobot::getBaseStep(Order& order) {
    MapSupplyArea* stack = areaRobot->findBaseArea(order.seen);
    if (!stack) return {};
    Tray* tray = areaRobot->getAcceptTrayComponent(areaRobot->getAreaOutput(*stack));
    NextAction step = tapOn(stack);
    step.preCallback = [=, this, &order] { allocOwn(order, *tray); };
    return step;
}

// In a hurry

Choice StrategyRobot::getMakeOrderAction(Order& order, bool onlyMake, const std::string& caller) {
    const MakeCheck check = areaRobot->canMakeOrder(order, nullptr);
    if (check.result && order.component) return costing(tapOn(check.area, "makeOrder"), kMake);

    // The first case that applies decides, and if its step comes back empty the later cases are
    // not tried. Serving the blocking tray is the exception: it is tested within its condition, so
    // a failure leads on to unblocking. `onlyMake` ends the search after the tray swap, before
    // other orders are served or robbed and before food is fetched or thrown away.
    Choice step;
    if (check.result)
        step = makeOn(order, *check.component, "alloc&makeOrder", kAlloc,
                      [=, this, &order] { allocOwn(order, *check.component); });
    else if (check.block && canSwitchOrderComponents(order, check.component, *check.block, false))
        step = getSwitchStep(order, check);
    else if (onlyMake)
        return {};
    else if (const Choice serve = check.block ? getProvideOrderStep(*check.block) : std::nullopt)
        return costing(serve, kServeOther);
    else if (check.block)
        step = getUnblockStep(order, check);
    else if (check.noneValid && check.target)
        step = getStealStep(order, *check.target);
    else if (!check.lack.empty())
        step = getLackStep(order, check);
    if (step) step->trigger = caller;
    return step;
}

/// The tap that adds to `tray`, which `before` gives to the order.
Choice StrategyRobot::makeOn(const Order& order, Tray& tray, std::string label, int cost, Callback before) const {
    // Asks again about this particular tray, because `before` has not run yet and the order may
    // still hold another one or none.
    const MakeCheck check = areaRobot->canMakeOrder(order, &tray);
    if (!check.result) return {};
    NextAction step = tapOn(check.area, std::move(label));
    step.preCallback = std::move(before);
    return costing(std::move(step), cost);
}

Choice StrategyRobot::getSwitchStep(Order& order, const MakeCheck& check) {
    const auto switchTrays = [=, this, &order] {
        allocOwn(order, *check.component);
        switchOrderComponents(order, *check.block);
    };
    // The blocking tray is unfinished for this order: after the swap the ingredient lands where it
    // is wanted.
    if (check.block->currentOutput() != order.seen)
        return makeOn(order, *check.block, "switch&makeOrder", kSwitch, switchTrays);
    // The blocking tray already holds this order's food, so after the swap the tap serves it. That
    // gets the lowest cost of all.
    Choice serve = getProvideOrderStep(*check.block);
    if (serve) serve->preCallback = switchTrays;
    return costing(std::move(serve), kServeOwn);
}

Choice StrategyRobot::getUnblockStep(Order& order, const MakeCheck& check) {
    Tray* block = check.block;
    // A free tray can simply be taken over, an allocated one has to be robbed from its order.
    // Throwing its food away is considered when neither is permitted.
    const bool isFree = !AreaRobot::isAreaAlloc(*block->area);
    if (isFree && canReallocArea(order, *block))
        return makeOn(order, *block, "realloc&makeOrder", kRealloc, [=, this, &order] { reallocArea(order, *block); });
    if (!isFree && canRobArea(order, *block))
        return makeOn(order, *block, "rob&makeOrder", kRob, [=, this, &order] {
            // As with a swap, the order takes its own tray before the other one changes hands.
            allocOwn(order, *check.component);
            robArea(order, *block);
        });
    return getThrowStep(*block);
}

Choice StrategyRobot::getStealStep(Order& order, Tray& target) {
    // An empty producer has nothing to take or to throw away.
    if (target.currentOutput() <= 0) return {};
    if (!canStealArea(order, target)) return getThrowStep(target);
    return makeOn(order, target, "stealFirst&makeOrder", kSteal, [this, &order, &target] { stealArea(order, target); });
}

Choice StrategyRobot::getLackStep(const Order& order, const MakeCheck& check) const {
    // If the missing ingredient is not a number, the search is for the ordered food itself.
    const int food = engine::tryParseInt(check.lack).value_or(order.seen);
    MapSupplyArea* cooker = areaRobot->canCollectFood(food);
    // A portion that can be collected now is preferred to starting a cooker. Both count as
    // fetching.
    return costing(cooker ? tapOn(cooker, "collectFood") : getPrepareAction(food), kFetch);
}

Choice StrategyRobot::getProvideOrderStep(const Tray& tray) const {
    // Two things must agree: the area is marked as done, and the order that holds the tray is
    // DONE.
    if (!AreaRobot::isAreaDone(*tray.area) || !orderRobot->findOrderByComponent(tray, false, true)) return {};
    return tapOn(tray.area, "provideOrder");
}

Choice StrategyRobot::getThrowStep(Tray& tray) {
    if (!mayThrow()) return {};
    const auto takeFromItsOrder = [this, &tray] {
        // The holder goes back to WAITING and will look for a tray again. `dropComponent` leaves
        // the area allocated, hence the separate call that frees it.
        if (Order* holder = orderOn(tray)) OrderRobot::dropComponent(*holder);
        AreaRobot::freeArea(*tray.area);
    };
    // `click` stays null, which `doAction` allows because it looks at `isThrow` first.
    return NextAction{
        .action = "throw", .cost = kThrow, .preCallback = takeFromItsOrder, .isThrow = true, .component = &tray};
}

}
