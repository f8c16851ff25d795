/*
 * Relays level events to one RobotController and turns each settled level into a RobotResult. The
 * controller must be set through init() before any other step, and start() must create its robot
 * before cooking events arrive. From then on onLevelBegin() hands over the level and notes the
 * time, the event handlers pass on what happens, and the settled result closes the round by
 * reading the same level and that start time.
 */
#include "game/devtools/robot/robot_man.h"

#include "game/config/table.h"
#include "game/devtools/robot/robot.h"
#include "game/kitchen/areas/map_supply_area.h"
#include "game/level/customers/customer.h"
#include "game/level/customers/customer_man.h"
#include "game/level/states/game_fsm.h"
#include "game/level/states/level_data_man.h"
#include "game/level/states/level_statistics_data.h"
#include "game/state/events/event_dispatcher.h"

namespace zr {

void RobotMan::start() {
    robotController->robot = std::make_unique<Robot>(*robotController);
    // Delays set before the robot existed were only kept in the fields, so they are sent again now
    // that there is a robot to take them.
    setActionDelay(actionDelayMin, actionDelayMax);
    registerEvents();
}

void RobotMan::setActionDelay(float min, float max) {
    actionDelayMin = min;
    actionDelayMax = max;
    // A `max` of 0 or less means a fixed delay: 0.5 and 0 reach the robot as 0.5 and 0.5, while
    // the fields keep the 0.
    if (robotController && robotController->robot) robotController->robot->setActionDelay(min, max > 0 ? max : min);
}

void RobotMan::onLevelBegin(const Ref<GameFSM>& fsm) {
    currentBeginTick = Timer::getInstance()->elapsedTime();
    robotController->game = fsm;
    robotController->onBeginLevel();
}

void RobotMan::update(double, double dt) { robotController->update(dt); }

// Events

Subscriptions RobotMan::listeners() {
    return {on<CUSTOMER_BORN>(this, &RobotMan::onCustomerBorn), on<CUSTOMER_ORDER>(this, &RobotMan::onCustomerOrder),
            on<CUSTOMER_LEAVE>(this, &RobotMan::onCustomerLeave),
            on<LEVEL_RESULT_SETTLED>(this, &RobotMan::onResultSettled),
            on<COOKING_PHASE_UPDATE>(this, &RobotMan::onCookingPhaseUpdate)};
}

void RobotMan::registerEvents() {
    // Dropping the old subscriptions first keeps a repeated start() from having each event handled
    // twice.
    unregisterEvents();
    subscribe(listeners());
}

void RobotMan::unregisterEvents() { unsubscribe(listeners()); }

void RobotMan::onCustomerBorn(const Ref<Customer>& customer) { robotController->onCustomerBorn(*customer); }
void RobotMan::onCustomerOrder(const Ref<Customer>& customer) { robotController->onCustomerOrder(*customer); }
void RobotMan::onCustomerLeave(const Ref<Customer>& customer) { robotController->onCustomerLeave(*customer); }

void RobotMan::onCookingPhaseUpdate(const Ref<CookAreaComponent>& cooker) {
    RobotController& view = *robotController;
    if (!cooker || cooker->area->fsm != view.game) return;  // the robot's tables are those of another kitchen
    const int phase = view.getCookPhase(*cooker);
    // Entering phase 0 reports the food that begins to cook. Entering phase 2 reports the output
    // of phase 1, the one that has just ended. A negative phase reports nothing.
    if (phase == 0) view.robot->onCookStart(view.getCookOutput(*cooker, 0));
    if (phase > 0) view.robot->onCookFinish(view.getCookOutput(*cooker, phase - 1), *cooker);
}

void RobotMan::onResultSettled(const CInputEvent& event) {
    if (robotController->game) onLevelFinish(event.result, event.statistic);
}

void RobotMan::onLevelFinish(const LevelResult& levelResult,
                             std::shared_ptr<const LevelStatisticsData> levelStatistic) {
    const GameFSM& level = *robotController->game;
    const LevelDataMan& score = *level.levelDataMan;
    // In coin mode, 100 reward coins with 20 from combos and 5 from tips leave a `totalPoint` of
    // 75. In other modes nothing is taken off.
    const int extras = robotController->isCoinMode() ? levelResult.comboScore + score._tipCount : 0;
    const int dishes = score._orderCount, customers = level.customerMan->getCustomerSuccessCount();
    // Read here because the initializers below run in order, and `levelStatistic` has been moved
    // away by the time the click counts are set.
    const int clicks = levelStatistic->data.valid_action;
    // The averages are whole numbers, rounded down: 25 clicks for 4 customers give 6. With no
    // customers or no dishes they are 0.
    results.push_back({.levelId = intOf(level.getLevelConfig()->levelId),
                       .allPoint = levelResult.rewardCoins,
                       .totalPoint = levelResult.rewardCoins - extras,
                       .comboPoint = levelResult.comboScore,
                       .tipsPoint = score._tipCount,
                       .serveDishCount = dishes,
                       .serveCustomerCount = customers,
                       .likeCount = score._praiseCount,
                       .duration = Timer::getInstance()->elapsedTime() - currentBeginTick,
                       .levelStatistic = std::move(levelStatistic),
                       .clickCount = clicks,
                       .clickCountPerCustomer = customers > 0 ? clicks / customers : 0,
                       .clickCountPerDish = dishes > 0 ? clicks / dishes : 0});
}

}
