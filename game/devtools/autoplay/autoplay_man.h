#pragma once
#include "game/state/events/timer.h"

namespace zr {

class GameFSM;
class RobotMan;

/// Owns the first robot while a run is going on, and moves it with the clock of each level.
class AutoplayMan : public Singleton<AutoplayMan>, public UpdateHandler {
public:
    static Ref<AutoplayMan> getInstance() { return Instance(); }

    void start();
    void stop();
    void setDesciption(std::string text) { description = std::move(text); }
    void update(double elapsed, double dtMs) override;
    void onLevelBegin(const Ref<GameFSM>& fsm);
    void onLevelEnd();

    std::shared_ptr<RobotMan> robotMan;
    bool bStarted = false;
    float minActionDelay = 0, maxActionDelay = 0;  ///< milliseconds before each action; read by `start`
    bool bPaused = false;
    std::string description;  ///< what the strategy robot thinks of the orders

private:
    void _onLevelBegin(const Ref<GameFSM>& fsm);
};

}
