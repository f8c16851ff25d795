#pragma once
#include "game/level/states/c_input_event.h"

namespace zr {

class AutoServeMan;
class CustomerMan;
class FinateStateMachine;
class GameFSMConfig;
class LevelDataMan;
class Map;
class SmartMan;
enum class FTEEventType;

enum class GameEndType { PlayThrough = 1, Interrupted = 2, Restart = 3 };

/// One phase of a level. Made anew for each switch into it; callbacks that it hands out hold it by `Ref`.
class FSMState : public engine::Tracked {
public:
    FinateStateMachine* fsm;
    const std::string_view name;

    explicit FSMState(FinateStateMachine* machine, std::string_view stateName = "FSMState")
        : fsm(machine), name(stateName) {}
    virtual void onEvent(const CInputEvent&) {}
    virtual void update(float /*dt*/) {}
    virtual void onExit() {}
    virtual void onEnter() {}
};

/// Switches between the states of a level and holds what they work on.
class FinateStateMachine : public engine::Tracked {
public:
    static constexpr std::string_view name = "FinateStateMachine";
    std::shared_ptr<FSMState> state, nextState;
    std::shared_ptr<GameFSMConfig> config;
    std::unique_ptr<LevelDataMan> levelDataMan;
    // These three are made last: they are null while the board is built.
    std::unique_ptr<CustomerMan> customerMan;
    std::unique_ptr<AutoServeMan> autoServeveMan;
    std::unique_ptr<SmartMan> smartMan;
    Ref<Map> map;
    int buySecondChanceTimes = 0, buyCustomerTimes = 0;  ///< offers considered in this run
    bool isExtraGame = false;                            ///< more time or more customers were bought
    float inGameTime = 0;                                ///< seconds played before that

    FinateStateMachine();
    ~FinateStateMachine() override;

    virtual void inputEvent(const CInputEvent& e);  ///< to the current state
    virtual void updateFinishedLogic(float /*dt*/) {}
    virtual void finishGameStatistic(GameEndType) {}
    virtual void onLevelEnd() {}
    virtual void updateLogic(float /*dt*/) {}
    virtual void inputFTEEvent(FTEEventType, const engine::Any& /*param1*/ = {}, const engine::Any& /*param2*/ = {}) {}

    void switchState(std::shared_ptr<FSMState> newState);  ///< pending until `checkSwitchState`
    void checkSwitchState();
    void update(double dt);  ///< seconds
    void onAbortGame();
    bool isInState(std::string_view stateName) const { return state && state->name == stateName; }

protected:
    void switchStateNow(std::shared_ptr<FSMState> newState);
};

}
