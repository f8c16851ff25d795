/*
 * Picks one action per cool-down and carries it out. `update` counts the cool-down,
 * `getNextAction` refreshes the orders and then asks seven decisions in a fixed sequence until one
 * answers, and `doAction` performs the result. A decision describes its tap in a `NextAction` and
 * leaves the tray changes that belong to it in `preCallback`, so a candidate that loses a
 * comparison does not move orders between trays.
 */
#include "game/devtools/strategy/strategy_robot.h"

#include "game/devtools/robot/robot_tap.h"
#include "game/devtools/strategy/area_robot.h"
#include "game/devtools/strategy/click_robot.h"
#include "game/devtools/strategy/order_robot.h"
#include "game/devtools/strategy/robot2_man.h"
#include "game/level/states/game_fsm.h"

namespace zr {

using Choice = StrategyRobot::Choice;
using NextAction = StrategyRobot::NextAction;

namespace {
/// Of equal ones the first stays.
void keepLeast(Choice& best, Choice other, const auto& rank) {
    if (other && (!best || std::invoke(rank, *other) < std::invoke(rank, *best))) best = std::move(other);
}

/// The cooker with the greatest share of unfilled places first, one without places last.
float prepareRank(const NextAction& action) {
    // Less is better: 2 portions under way, 4 places that would take food and 4 places in all give
    // (2 - 4) / 4 = -0.5, which beats 1 under way for 2 places, at -0.25.
    return action.total > 0 ? float(action.done - action.need) / float(action.total) : INFINITY;
}
}

void StrategyRobot::init(const Ref<GameFSM>& level) {
    fsm = level;
    _work = true;
    cd = getCD();
    // The first action may come with the first update of the level.
    _cd = 0;
    areaRobot = robotMan.getAreaRobot();
    clickRobot = robotMan.getClickRobot();
    orderRobot = robotMan.getOrderRobot();
}

int StrategyRobot::getCD() const { return engine::parseInt(robotMan.getParameter("cd")); }
bool StrategyRobot::mayThrow() const { return !fsm->getLevelConfig()->hasLevelFailType(ELevelFailedType::Drop); }

NextAction StrategyRobot::tapOn(MapSupplyArea* area, std::string label) {
    return {.area = area, .click = area, .action = std::move(label)};
}

void StrategyRobot::update(double, double dtMs) {
    if (!_work || !isOpenToRobots(fsm)) return;
    // The cool-down stands still while the level is not open to robots.
    _cd -= dtMs;
    if (_cd > 0) return;
    if (const Choice action = getNextAction()) {
        doAction(*action);
        // Set afresh, not added, so an overshoot is lost: with 300 ms and steps of 16 ms the next
        // action comes after 19 steps, or 304 ms. When there was nothing to do the cool-down is
        // not started, and the next update asks again.
        _cd = cd;
    }
}

void StrategyRobot::doAction(const NextAction& action) {
    // The trays must have changed hands before the tap, which was chosen for the new arrangement.
    if (action.preCallback) action.preCallback();
    if (action.isThrow)
        clickRobot->triggerAreaForThrow(*action.component);
    else
        clickRobot->triggerArea(*action.click);
}

Choice StrategyRobot::getNextAction() {
    // Comes before the decisions, which read its results; order pointers from an earlier round end
    // here.
    orderRobot->refresh();
    Choice action = getHurryProvideAction();
    if (!action) action = getHurryCollectAction();
    if (!action) action = getThrowAction();
    if (!action) action = getPrepareAction(0);
    if (!action) action = getMakeAction();
    if (!action) action = getCollectAction();
    if (!action) action = getProvideAction();
    return action;
}

// The seven decisions

Choice StrategyRobot::getHurryProvideAction() {
    const OrderList urgent = orderRobot->getUrgentOrders();
    // A dish that is ready for any of the urgent orders is served before the costs of other steps
    // are compared.
    for (const Order* order : urgent)
        if (MapSupplyArea* area = areaRobot->findOrderProvider(*order))
            return NextAction{.area = area, .click = area, .trigger = "hurryProvide", .real = "provide"};
    Choice cheapest;
    for (Order* order : urgent)
        keepLeast(cheapest, getMakeOrderAction(*order, false, "hurryProvide"), &NextAction::cost);
    return cheapest;
}

Choice StrategyRobot::getHurryCollectAction() {
    const CookAreaComponent* cooker = areaRobot->getHurryCollectComponent();
    if (!cooker) return {};
    // If the tray in the way belongs to an order in PROCESSING, a step that brings that order
    // forward goes first. Without such a step the cooker is tapped all the same.
    if (const MapSupplyArea* block = areaRobot->getCollectBlockArea(cooker->currentOutput()))
        if (Order* order = orderRobot->findOrderByComponent(*block->areaComponents.front(), true, false))
            if (Choice step = getMakeOrderAction(*order, true, "")) return step;
    return tapOn(cooker->area);
}

Choice StrategyRobot::getThrowAction() const {
    // On levels that are lost by dropping food, burnt food stays where it is.
    CookAreaComponent* burnt = mayThrow() ? areaRobot->findScorchedComponent() : nullptr;
    return burnt ? Choice(NextAction{.isThrow = true, .component = burnt}) : std::nullopt;
}

Choice StrategyRobot::getPrepareAction(int food) const {
    Choice best;
    for (MapSupplyArea* area : areaRobot->getPrepareAreas(food)) {
        const int input = areaRobot->getCookerInput(*area, 0);
        // A cooker that needs an input is started by tapping the area that puts this input out;
        // one without is tapped itself. If no area offers the input, the cooker is passed over.
        MapSupplyArea* source = input > 0 ? areaRobot->findOutputArea(input) : area;
        if (!area->isIdle() || !source) continue;
        const CookAreaComponent& cooker = *area->cookers().front();
        const AreaRobot::NextStops& nexts = areaRobot->getAreaNextStops(*area);
        const NextAction start{.area = area,
                               .click = source,
                               .need = areaRobot->getAcceptableCount(cooker, nexts),
                               .done = areaRobot->getCookingCount(cooker.cookContent->getOutputByPhase(0)),
                               .cook = AreaRobot::portionsOf(cooker),
                               .total = areaRobot->getNextStopCount(cooker, &nexts)};
        // Starts a run if at least half of it will find a place beyond what is already cooking. A
        // run of 4 with 3 places and 1 portion under way passes, as 4 <= 2 * 2; with 2 under way
        // it does not, as 4 > 2 * 1. Where there are fewer places in all than portions, the places
        // are the measure.
        const bool halfFindsAPlace = std::min(start.cook, start.total) <= 2 * (start.need - start.done);
        if (halfFindsAPlace) keepLeast(best, start, prepareRank);
    }
    return best;
}

Choice StrategyRobot::getMakeAction() {
    OrderList orders = orderRobot->getOrdersToProcess();
    std::ranges::stable_sort(orders, {}, &Order::patience);
    for (Order* order : orders) {
        // Trays that already suit an order are handed out to all orders first, the least patient
        // choosing first, so that no ingredient is spent on a dish that exists.
        if (order->component || OrderRobot::isOrderProcessing(*order)) continue;
        if (Tray* ready = areaRobot->findPerfectComponent(order->seen)) orderRobot->setOrderComponent(*order, *ready);
    }
    for (Order* order : orders) {
        Choice step = _getMakeStep(*order);
        // An order that cannot go on does not hold up the more patient ones behind it.
        if (!step) continue;
        step->order = order;
        step->customer = order->customer;
        return step;
    }
    return {};
}

Choice StrategyRobot::getCollectAction() const {
    Choice soonest;
    for (MapSupplyArea* area : areaRobot->collectList) {
        const CookAreaComponent* done = areaRobot->getDoneComponent(*area);
        if (!done) continue;
        NextAction collect = tapOn(area);
        collect.need = areaRobot->getAcceptableCount(*done, areaRobot->getAreaNextStops(*area));
        collect.count = done->getGatherCount();
        collect.left = done->cookContent->phaseTime;
        // Food that no place would take stays on its cooker. Of the rest, the one with the least
        // time left is collected.
        if (collect.need > 0) keepLeast(soonest, collect, &NextAction::left);
    }
    return soonest;
}

Choice StrategyRobot::getProvideAction() {
    // Dishes may be held back here to build up a combo; urgent orders are served earlier and do
    // not pass this test.
    if (!orderRobot->canProvide2()) return {};
    const std::vector<int> wanted = orderRobot->getOrderFoods();
    Choice first;
    for (MapSupplyArea* area : areaRobot->provideList) {
        NextAction serve = tapOn(area);
        // A food that is not wanted gets the size of the list as its index and is rejected below:
        // with 7 and 4 wanted, an area with 4 gets 1 and an area with 9 gets 2. The lowest index
        // wins, and so the least patient customer's food.
        serve.index = int(std::ranges::find(wanted, areaRobot->getAreaOutput(*area)) - wanted.begin());
        if (!AreaRobot::isAreaBusy(*area) && serve.index < std::ssize(wanted))
            keepLeast(first, serve, &NextAction::index);
    }
    return first;
}

}
