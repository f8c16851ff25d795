/*
 * Runs the states of a level one at a time. A requested state waits in `nextState` until
 * `checkSwitchState` leaves the old state and enters the new one. `update` ticks the current state
 * first and switches afterwards, while `switchStateNow` requests and switches in one go.
 */
#include "game/level/states/finate_state_machine.h"

#include "game/kitchen/board/auto_serve_man.h"
#include "game/level/customers/customer_man.h"
#include "game/level/states/end_states.h"
#include "game/level/states/level_data_man.h"
#include "game/tutorials/level/smart_man.h"

namespace zr {

FinateStateMachine::FinateStateMachine() = default;
FinateStateMachine::~FinateStateMachine() = default;

// A state may be left from inside one of its own calls, so each call holds it until it returns.

void FinateStateMachine::inputEvent(const CInputEvent& e) {
    if (const std::shared_ptr<FSMState> current = state) current->onEvent(e);
}

void FinateStateMachine::update(double dt) {
    if (const std::shared_ptr<FSMState> current = state) current->update(float(dt));
    checkSwitchState();
}

void FinateStateMachine::switchState(std::shared_ptr<FSMState> newState) { nextState = std::move(newState); }

void FinateStateMachine::checkSwitchState() {
    if (!nextState || nextState == state) return;
    if (state) state->onExit();
    // Emptied before `onEnter` runs, so that a switch requested from inside it stays pending for
    // the next check instead of being wiped out here.
    const std::shared_ptr<FSMState> entered = std::exchange(nextState, nullptr);
    state = entered;
    entered->fsm = this;
    entered->onEnter();
}

void FinateStateMachine::switchStateNow(std::shared_ptr<FSMState> newState) {
    switchState(std::move(newState));
    checkSwitchState();
}

void FinateStateMachine::onAbortGame() { switchStateNow(std::make_shared<AbortGameState>(this)); }

}
