#pragma once
#include "game/level/states/finate_state_machine.h"

// The three ways in which a level ends. None of them hears events any more.
namespace zr {

/// Shows and saves the win. Only the customers still move.
class WinState : public FSMState {
public:
    static constexpr std::string_view kName = "WinState";

    explicit WinState(FinateStateMachine* machine) : FSMState(machine, kName) {}
    void onEnter() override;
    void update(float dt) override { fsm->updateFinishedLogic(dt); }
};

/// The same for a loss.
class FailState : public FSMState {
public:
    static constexpr std::string_view kName = "FailState";

    explicit FailState(FinateStateMachine* machine) : FSMState(machine, kName) {}
    void onEnter() override;
    void update(float dt) override { fsm->updateFinishedLogic(dt); }
};

/// The player quits: no result is saved, and the level is disposed of during the entry.
class AbortGameState : public FSMState {
public:
    static constexpr std::string_view kName = "AbortGameState";

    explicit AbortGameState(FinateStateMachine* machine) : FSMState(machine, kName) {}
    void onEnter() override;
};

}
