/*
 * Keeps a RobotMan alive for one run and feeds it time while a level is played. LEVEL_BEGIN
 * registers this object with the Timer and hands the level's state machine to the robot; LEVEL_END
 * takes it off the Timer again. In between, update() passes each tick on unless paused.
 */
#include "game/devtools/autoplay/autoplay_man.h"

#include "game/devtools/robot/robot_controller.h"
#include "game/devtools/robot/robot_man.h"
#include "game/level/states/game_fsm.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/game_man.h"

namespace zr {

void AutoplayMan::start() {
    bStarted = true;
    robotMan = std::make_shared<RobotMan>();
    robotMan->init(std::make_shared<RobotController>());
    // The delays are floats in milliseconds and the robot gets seconds, so 500 arrives as 0.5.
    // Changing the fields later has no effect until the next start().
    robotMan->setActionDelay(minActionDelay / 1000, maxActionDelay / 1000);
    robotMan->start();
    subscribe({on<LEVEL_BEGIN>(this, &AutoplayMan::onLevelBegin), on<LEVEL_END>(this, &AutoplayMan::onLevelEnd)});
    // A run started in the middle of a level has missed its LEVEL_BEGIN, so the robot is given
    // that level here.
    if (const auto& running = GameMan::getInstance()->fsm) _onLevelBegin(running.get());
}

void AutoplayMan::stop() {
    // Without this guard a second stop() would call through the robotMan pointer that the first
    // one reset.
    if (!std::exchange(bStarted, false)) return;
    unsubscribe({on<LEVEL_BEGIN>(this, &AutoplayMan::onLevelBegin), on<LEVEL_END>(this, &AutoplayMan::onLevelEnd)});
    // A run can stop in mid-level, before LEVEL_END has removed the handler.
    Timer::getInstance()->removeUpdateHandler(this);
    robotMan->stop();
    robotMan.reset();
}

void AutoplayMan::onLevelBegin(const Ref<GameFSM>& fsm) { _onLevelBegin(fsm); }

void AutoplayMan::_onLevelBegin(const Ref<GameFSM>& fsm) {
    // The check keeps a single registration when a level is reported both by start() and by its
    // event; two would move the robot twice per tick.
    if (const auto clock = Timer::getInstance(); !clock->hasUpdateHandler(this)) clock->addUpdateHandler(this);
    robotMan->onLevelBegin(fsm);
}

void AutoplayMan::onLevelEnd() { Timer::getInstance()->removeUpdateHandler(this); }

void AutoplayMan::update(double elapsed, double dtMs) {
    if (!bPaused && robotMan) robotMan->update(elapsed, dtMs / 1000);
}

}
