#include "game/level/customers/game_state_machine.h"

#include "game/config/item_types.h"

namespace zr {

bool GameStateMachine::RegistState(std::unique_ptr<IState> state) {
    if (!state) {
        engine::logWarning("StateMachine::RegistState->state is null");
        return false;
    }
    std::unique_ptr<IState>& slot = m_dictState.at(size_t(state->GetStateID()));
    if (slot) {
        engine::logWarning("StateMachine::RegistState->state had exist! state id=", nameOf(state->GetStateID()));
        return false;
    }
    slot = std::move(state);
    return true;
}

bool GameStateMachine::SwitchState(CustomerState iNewStateID) {
    IState* const next = m_dictState.at(size_t(iNewStateID)).get();
    if (!next || next == m_curState) return false;
    if (m_curState) m_curState->OnLeave(next);
    IState* const from = std::exchange(m_curState, next);
    if (BetweenSwitchStateCallBack) BetweenSwitchStateCallBack(from, next);
    next->OnEnter(from);
    return true;
}

void GameStateMachine::OnUpdate(float dt) {
    if (m_curState) m_curState->OnUpdate(dt);
}

void GameStateMachine::OnFixedUpdate() {
    if (m_curState) m_curState->OnFixedUpdate();
}

}
