/*
 * Runs the robot's frame: it advances the actions that have started, asks the brains for new ones
 * at most every 0.1 seconds, and then starts those whose delay has run out. An action stays in
 * actionList from its planning until it has a result, and the brains are asked again only when
 * none in the list is still unstarted. Events of the level pass through to the brains, which exist
 * only after onBeginLevel, so that call must come before the first update.
 */
#include "game/devtools/robot/robot.h"

#include "game/devtools/robot/kitchen_brains.h"
#include "game/devtools/robot/order_brain.h"

namespace zr {

namespace {
constexpr double kThinkSeconds = 0.1;

bool isUnstarted(const std::shared_ptr<RobotAction>& action) { return action->status == ActionState::NotStart; }
}

Robot::Robot(RobotController& view) : controller(view) {}
Robot::~Robot() = default;

void Robot::onBeginLevel() {
    refreshCookInformation();
    actionWaitingForCookFood.clear();
    collectBrain = std::make_unique<CollectBrain>(*this);
    orderBrain = std::make_unique<OrderBrain>(*this);
    prepareBrain = std::make_unique<PrepareBrain>(*this);
    throwBrain = std::make_unique<ThrowBrain>(*this);
}

void Robot::setActionDelay(float min, float max) {
    actionDelayMin = min;
    actionDelayMax = max;
}

float Robot::getActionDelay() const { return engine::random().range(actionDelayMin, actionDelayMax); }

// One frame

void Robot::update(double dt) {
    if (cookAreas.empty()) refreshCookInformation();
    stepStartedActions(dt);
    think(dt);
    startDueActions(dt);
}

void Robot::stepStartedActions(double dt) {
    // Runs backwards so that an erase does not shift the entries still to be visited. The shared
    // pointer keeps the action alive past the erase, for its failGroup is read afterwards.
    for (size_t i = actionList.size(); i-- > 0;) {
        const std::shared_ptr<RobotAction> action = actionList[i];
        if (isUnstarted(action)) continue;
        action->update(dt);
        if (!action->isFinished()) continue;
        if (action->finishCB) action->finishCB();
        actionList.erase(actionList.begin() + ptrdiff_t(i));
        if (action->result != FinishResult::False) continue;
        // A dependent that has not started yet is finished here, so it never starts and no longer
        // holds up the planning; a later pass removes it.
        for (const auto& dependent : action->failGroup) dependent->finish(FinishResult::False);
    }
}

void Robot::think(double dt) {
    thinkDelay -= dt;
    if (thinkDelay > 0) return;
    thinkDelay = kThinkSeconds;
    for (const auto& action : createActionForCurrent(dt)) {
        action->delay = getActionDelay();
        action->bind(this);
        actionList.push_back(action);
    }
}

const RobotActions& Robot::createActionForCurrent(double dt) {
    tempActionList.clear();
    if (std::ranges::any_of(actionList, isUnstarted)) return tempActionList;
    throwBrain->insertAction(tempActionList);
    if (tempActionList.empty()) prepareBrain->insertAction(tempActionList);
    if (tempActionList.empty()) collectBrain->insertAction(tempActionList);
    if (tempActionList.empty()) orderBrain->insertAction(tempActionList, dt);
    return tempActionList;
}

/// Taps that prepare a food start side by side, all others one in each frame.
void Robot::startDueActions(double dt) {
    const auto countDown = [dt](RobotAction& action) {
        action.delay -= dt;
        if (action.delay <= 0) action.start();
    };
    for (const auto& action : actionList)
        if (action->foodId > 0 && isUnstarted(action)) countDown(*action);
    // Only the first unstarted action without a food counts down, so the delays add up: with 0.2
    // and 0.3 seconds the second starts after about 0.5, whether or not the first has finished.
    for (const auto& action : actionList)
        if (action->foodId <= 0 && isUnstarted(action)) return countDown(*action);
}

// What the level tells

std::shared_ptr<WaitAction> Robot::waitingForFoodToCook(int food) {
    auto wait = std::make_shared<WaitAction>();
    actionWaitingForCookFood[food].push_back(wait);
    return wait;
}

void Robot::onCookFinish(int food, CookAreaComponent& cooker) {
    // One finish releases one wait: if two orders wait for the same food, the older goes on and
    // the other stays until the next finish.
    if (RobotActions& waits = actionWaitingForCookFood[food]; !waits.empty()) {
        waits.front()->waiting = false;
        waits.erase(waits.begin());
    }
    if (orderBrain) orderBrain->onCookFinish(food, cooker);
}

void Robot::onCookStart(int food) {
    if (prepareBrain) prepareBrain->onCookStart(food);
}
void Robot::triggerAreaFailed(int foodId) {
    if (prepareBrain) prepareBrain->triggerAreaFailed(foodId);
}
void Robot::onCustomerBorn(Customer& customer) {
    if (orderBrain) orderBrain->onCustomerBorn(customer);
}
void Robot::onCustomerOrder(Customer& customer) {
    if (orderBrain) orderBrain->onCustomerOrder(customer);
}
void Robot::onCustomerLeave(Customer& customer) {
    if (orderBrain) orderBrain->onCustomerLeave(customer);
}

}
