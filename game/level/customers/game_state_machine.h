#pragma once
#include <array>
#include <functional>
#include <memory>

#include "engine/data/fields.h"

namespace zr {

enum class CustomerState { Enter, EnterWaiting, WalkIn, Waiting, WaitFinishing, WaitRevive, WalkOut, Exit };
ENGINE_ENUM(CustomerState, Enter, EnterWaiting, WalkIn, Waiting, WaitFinishing, WaitRevive, WalkOut, Exit)

/// One state of a customer.
class IState {
public:
    virtual ~IState() = default;
    virtual CustomerState GetStateID() const = 0;
    virtual void OnEnter(IState* /*prevState*/) {}
    virtual void OnLeave(IState* /*nextState*/) {}
    virtual void OnUpdate(float /*dt*/) {}
    virtual void OnFixedUpdate() {}
};

/// The states of one customer and which of them it is in.
class GameStateMachine {
public:
    using BetweenSwitchState = std::function<void(IState* from, IState* to)>;
    /// Runs inside each switch, before the new state's `OnEnter`. It may switch again.
    BetweenSwitchState BetweenSwitchStateCallBack;

    bool RegistState(std::unique_ptr<IState> state);  ///< false: null, or its id is taken
    bool SwitchState(CustomerState iNewStateID);      ///< false: it is the current one, or not registered
    CustomerState GetCurStateID() const { return m_curState ? m_curState->GetStateID() : CustomerState::Enter; }
    IState* GetCurState() const { return m_curState; }
    void OnUpdate(float dt);
    void OnFixedUpdate();

private:
    std::array<std::unique_ptr<IState>, size_t(CustomerState::Exit) + 1> m_dictState;
    IState* m_curState = nullptr;
};

}
