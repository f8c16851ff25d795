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
    robotMan->setActionDelay(minActionDelay / 1000, maxActionDelay / 1000);
    robotMan->start();
    const auto bus = EventDispatcher::getInstance();
    bus->addEventListener(LEVEL_BEGIN, {this, &AutoplayMan::onLevelBegin});
    bus->addEventListener(LEVEL_END, {this, &AutoplayMan::onLevelEnd});
    if (const auto& running = GameMan::getInstance()->fsm) _onLevelBegin(running.get());
}

void AutoplayMan::stop() {
    if (!std::exchange(bStarted, false)) return;
    const auto bus = EventDispatcher::getInstance();
    bus->removeEventListener(LEVEL_BEGIN, {this, &AutoplayMan::onLevelBegin});
    bus->removeEventListener(LEVEL_END, {this, &AutoplayMan::onLevelEnd});
    Timer::getInstance()->removeUpdateHandler(this);
    robotMan->stop();
    robotMan.reset();
}

void AutoplayMan::onLevelBegin(const engine::Any& fsm) { _onLevelBegin(fsm.get<Ref<GameFSM>>()); }

void AutoplayMan::_onLevelBegin(const Ref<GameFSM>& fsm) {
    if (const auto clock = Timer::getInstance(); !clock->hasUpdateHandler(this)) clock->addUpdateHandler(this);
    robotMan->onLevelBegin(fsm);
}

void AutoplayMan::onLevelEnd(const engine::Any&) { Timer::getInstance()->removeUpdateHandler(this); }

void AutoplayMan::update(double elapsed, double dtMs) {
    if (!bPaused && robotMan) robotMan->update(elapsed, dtMs / 1000);
}

}
