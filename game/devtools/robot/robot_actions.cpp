/*
 * Gives each kind of action its start and its end. A tap or a throw goes to the board through the
 * controller, so bind must come before start, and then lasts for its waitSeconds or until its
 * tasks are over. A wait ends once Robot::onCookFinish has cleared its flag.
 */
#include "game/devtools/robot/robot_actions.h"

#include "game/devtools/robot/robot.h"

namespace zr {

namespace {
constexpr double kTapSeconds = 0.5, kThrowSeconds = 2, kThrowTimeout = 5;
}

void RobotAction::finish(FinishResult how) {
    result = how;
    status = ActionState::Finished;
}

void RobotAction::waitOut(double dt) {
    // Keeps the False of a dropped action, which could else turn to True and spare its own
    // failGroup.
    if (status == ActionState::Finished) return;
    if (tasksToWait.empty()) {
        waitSeconds -= dt;
        if (waitSeconds <= 0) finish(FinishResult::True);
        return;
    }
    taskTimeout -= dt;
    const auto isPending = [](const auto& task) { return !task->isDone && !task->isCancel; };
    if (taskTimeout > 0 && std::ranges::any_of(tasksToWait, isPending)) return;
    tasksToWait.clear();
    // A timeout also ends as True, so the actions that depend on this one go ahead.
    finish(FinishResult::True);
}

TriggerArea::TriggerArea(BasicAreaComponent* component) {
    area = component;
    waitSeconds = taskTimeout = kTapSeconds;
}

std::shared_ptr<TriggerArea> TriggerArea::make(BasicAreaComponent* component, std::string debugText) {
    auto tap = std::make_shared<TriggerArea>(component);
    tap->setDebugInfomation(std::move(debugText));
    return tap;
}

void TriggerArea::setExInfo(int food, BasicAreaComponent* second, BasicAreaComponent* third) {
    foodId = food;
    if (food <= 0) return;
    area2 = second;
    area3 = third;
}

void TriggerArea::start() {
    if (robot->controller.triggerArea(area.get(), tasksToWait, foodId, area2.get(), area3.get()))
        status = ActionState::Started;
    else if (foodId <= 0)
        finish(FinishResult::False);
    else
        waitSeconds = taskTimeout = kTapSeconds;  // it stays unstarted, and is tried again in the next frame
}

ThrowFood::ThrowFood(BasicAreaComponent* component) {
    area = component;
    waitSeconds = kThrowSeconds;
    taskTimeout = kThrowTimeout;
}

void ThrowFood::start() {
    robot->controller.triggerAreaForThrow(area.get(), tasksToWait);
    status = ActionState::Started;
}

void WaitAction::start() {
    status = ActionState::Started;
    // Ends the wait at once if its food was finished before it started.
    update(0);
}

void WaitAction::update(double) {
    if (!waiting) finish(FinishResult::True);
}

}
