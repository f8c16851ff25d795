/*
 * Owns the parts of the strategy robot and passes level starts and clock steps on to them. `start`
 * creates the parts, and `onLevelBegin` binds them to a level; parts created in the middle of a
 * level stay idle until the next one begins.
 */
#include "game/devtools/strategy/robot2_man.h"

#include "game/devtools/strategy/area_robot.h"
#include "game/devtools/strategy/click_robot.h"
#include "game/devtools/strategy/order_robot.h"
#include "game/devtools/strategy/strategy_robot.h"
#include "game/level/states/game_fsm.h"
#include "game/state/save/player_prefs_ex.h"

namespace zr {

Robot2Man::Robot2Man() = default;
Robot2Man::~Robot2Man() = default;

void Robot2Man::start() {
    loadParameters();
    areaRobot = std::make_unique<AreaRobot>();
    orderRobot = std::make_unique<OrderRobot>(*this);
    strategyRobot = std::make_unique<StrategyRobot>(*this);
    clickRobot = std::make_unique<ClickRobot>();
    Timer::getInstance()->addUpdateHandler(this);
}

void Robot2Man::stop() { Timer::getInstance()->removeUpdateHandler(this); }

/// Stored settings cannot change a parameter: the robot plays alike on every device.
void Robot2Man::loadParameters() {
    // Has to run before a level is bound, because `StrategyRobot::init` reads "cd" through `at`,
    // which throws for a missing key.
    getDefaultParameters();
    StorageController::getInstance()->getItem("robot2_settings", "");
}

void Robot2Man::getDefaultParameters() { parameters["cd"] = "300"; }

void Robot2Man::onLevelBegin(const std::shared_ptr<GameFSM>& fsm) {
    if (strategyRobot) {
        areaRobot->init(fsm.get());
        orderRobot->init(fsm.get());
        clickRobot->init(fsm.get());
        strategyRobot->init(fsm.get());
    }
    Timer::getInstance()->addUpdateHandler(this);  // the clock forgets its handlers with each level
}

void Robot2Man::update(double elapsed, double dtMs) {
    // A pause also stops the recognition delays and the cool-down.
    if (bPause || !strategyRobot) return;
    // Orders go first, so one recognised in this step can be acted on at once.
    orderRobot->update(elapsed, dtMs);
    strategyRobot->update(elapsed, dtMs);
}

}
