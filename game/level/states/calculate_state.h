#pragma once
#include "game/config/item_types.h"
#include "game/level/states/finate_state_machine.h"

namespace zr {

/// Play has ended: those still waiting pay, and the level is won, or the player is offered to play on. While an offer
/// is open the level clock stands; every way out of an offer starts it again.
class CalculateState : public FSMState {
public:
    static constexpr std::string_view kName = "CalculateState";

    explicit CalculateState(FinateStateMachine* machine) : FSMState(machine, kName) {}
    void onEnter() override;
    void update(float dt) override;
    void onEvent(const CInputEvent& e) override;

private:
    void _checkMoreCustomer();
    bool offerExtension();  // false: there is none for this player
    bool offerSecondChance();
    void showMoreRequest(BoostType boostType);
    void showSecondChanceRequest(ELevelFailedType triggeredType);
    void _applyMoreCustomer(BoostType type, bool isAds);
    void applySecondChance();
    void cacheUseSecondChance();
    void confirmRefusal(Callback offerAgain);
    void playOn();
    void giveUp();
    void _forceAllCustomerWalkOut();
    /// The callback, but silent once the level has left this state.
    template <class F>
    auto whileCurrent(F callback);

    bool _nextFrameFailed = false;
};

}
