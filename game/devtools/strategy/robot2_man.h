#pragma once
#include "game/state/events/timer.h"

namespace zr {

class AreaRobot;
class ClickRobot;
class GameFSM;
class OrderRobot;
class StrategyRobot;

/// The strategy robot: it plays the running level with the taps that a player has, one after each cool-down. This is
/// its driver, which owns its parts, binds them to each level and moves them with the level's clock.
class Robot2Man : public engine::Tracked, public UpdateHandler {
public:
    Robot2Man();
    ~Robot2Man() override;

    void start();
    void stop();
    void onLevelBegin(const std::shared_ptr<GameFSM>& fsm);
    void update(double elapsed, double dtMs) override;
    void pause() { bPause = true; }
    void resume() { bPause = false; }

    const std::string& getParameter(const std::string& key) const { return parameters.at(key); }
    // Null before `start`
    AreaRobot* getAreaRobot() const { return areaRobot.get(); }
    OrderRobot* getOrderRobot() const { return orderRobot.get(); }
    ClickRobot* getClickRobot() const { return clickRobot.get(); }

    bool bPause = false;

private:
    void loadParameters();
    void getDefaultParameters();

    std::map<std::string, std::string> parameters;
    std::unique_ptr<AreaRobot> areaRobot;
    std::unique_ptr<OrderRobot> orderRobot;
    std::unique_ptr<StrategyRobot> strategyRobot;
    std::unique_ptr<ClickRobot> clickRobot;
};

}
