#pragma once
#include "game/level/states/finate_state_machine.h"

namespace zr {

/// The player cooks: drives the level, and turns its events into bookkeeping, reactions of the kitchen and
/// announcements for the top bar.
class InGameState : public FSMState {
public:
    static constexpr std::string_view kName = "InGameState";

    explicit InGameState(FinateStateMachine* machine) : FSMState(machine, kName) {}
    void onEnter() override;
    void update(float dt) override { fsm->updateLogic(dt); }
    void onEvent(const CInputEvent& e) override;

private:
    void onCustomerProvided(const CInputEvent& e);
    void onFoodScorched();
    void onFoodWasted(bool isFoodScorched);
};

/// Tells the top bar of a payment that moved the score. Dishes are not told here: they count when they are served.
void announcePayment(const LevelConfig& level, const CInputEvent& e);

}
