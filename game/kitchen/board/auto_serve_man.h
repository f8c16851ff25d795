#pragma once
#include "game/kitchen/areas/basic_area_component.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/events/timer.h"

namespace zr {

class GameFSM;

/// The auto-serve boost: hands ready foods to waiting customers, one at a time, and only where a tap would do the
/// same. Made by the level's state machine once board and customers exist.
class AutoServeMan : public engine::Tracked, public UpdateHandler {
public:
    struct CheckResult {
        BasicAreaComponent* component = nullptr;
        double stateTime = 0;        ///< level time at which it became ready
        float customerPatience = 0;  ///< of the least patient customer who wants its food
    };

    explicit AutoServeMan(GameFSM& fsm);

    void reset();
    void dispose();
    void update(double elpasedTime, double dt) override;
    void onInGameUseBoosts(const std::vector<BoostType>&) { refreshBoostState(); }
    void refreshBoostState();
    bool canServeToCustomer(const BasicAreaComponent& component) const;
    CheckResult getCheckResult(BasicAreaComponent& component) const;

private:
    void initData();
    ComponentList getAreasArray(AreaComponentType type) const;
    Subscriptions listeners();
    void onCookingPhaseUpdate(const Ref<BasicAreaComponent>& cooker) { stampChange(cooker); }
    void onTrayItemUpdate(const Ref<BasicAreaComponent>& tray) { stampChange(tray); }
    void onDisCountChanged(const Ref<BasicAreaComponent>& stack) { stampChange(stack); }
    void onSpareFoodChanged(const Ref<BasicAreaComponent>& slot) { stampChange(slot); }
    void stampChange(const Ref<BasicAreaComponent>& changed);
    bool mayServeNow();

    float SERVER_INTERVAL = 0;  ///< milliseconds between two serves
    float FOOD_DELAY_TIME = 0;  ///< milliseconds for which a food is left to the player
    double _elpasedTime = 0, _serveInterval = 0;
    bool _autoEnabled = false;
    GameFSM& _fsm;
    std::vector<Ref<BasicAreaComponent>> allFoodAreaComponents;
};

}
