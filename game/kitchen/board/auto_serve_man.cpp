#include "game/kitchen/board/auto_serve_man.h"

#include "game/kitchen/areas/cook_area_component.h"
#include "game/kitchen/areas/dish_area_component.h"
#include "game/kitchen/board/map.h"
#include "game/kitchen/foods/food_man.h"
#include "game/level/customers/customer_man.h"
#include "game/level/states/game_fsm.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/global_config.h"
#include "game/tutorials/level/fte_man.h"

namespace zr {

using Type = AreaComponentType;

namespace {
bool isMoreUrgent(const AutoServeMan::CheckResult& a, const AutoServeMan::CheckResult& b) {
    return std::tie(a.customerPatience, a.stateTime) < std::tie(b.customerPatience, b.stateTime);
}
}

AutoServeMan::AutoServeMan(GameFSM& fsm) : _fsm(fsm) { initData(); }

void AutoServeMan::initData() {
    subscribe(listeners());
    Timer::getInstance()->addUpdateHandler(this);

    for (BasicAreaComponent* stack : getAreasArray(Type::DISH))
        if (_fsm.foodMan->canServeCustomer(static_cast<DishAreaComponent*>(stack)->row().supplyMaterial))
            allFoodAreaComponents.push_back(stack);
    for (const Type type : {Type::COOK, Type::TRAY, Type::SPARE})
        for (BasicAreaComponent* component : getAreasArray(type)) allFoodAreaComponents.push_back(component);
    reset();
}

Subscriptions AutoServeMan::listeners() {
    return {on<COOKING_PHASE_UPDATE>(this, &AutoServeMan::onCookingPhaseUpdate),
            on<TRAY_ITEM_UPDATE>(this, &AutoServeMan::onTrayItemUpdate),
            on<DISH_COUNT_CHANGED>(this, &AutoServeMan::onDisCountChanged),
            on<SPARE_ITEM_UPDATE>(this, &AutoServeMan::onSpareFoodChanged)};
}

ComponentList AutoServeMan::getAreasArray(Type type) const { return _fsm.map->findAllComponentsByType(type); }

void AutoServeMan::reset() {
    SERVER_INTERVAL = GlobalConfig::autoServeInterval;
    FOOD_DELAY_TIME = GlobalConfig::autoServeFoodDelay;
    for (const auto& component : allFoodAreaComponents) component->__stateTimeForAutoServe = 0;
    _elpasedTime = _serveInterval = 0;
    refreshBoostState();
}

void AutoServeMan::dispose() {
    unsubscribe(listeners());
    if (const auto clock = Timer::getInstance()) clock->removeUpdateHandler(this);
}

void AutoServeMan::refreshBoostState() { _autoEnabled = BoostManZRImp::isBoostInEffect(BoostType::AUTO_SERVE, NAN); }

void AutoServeMan::stampChange(const Ref<BasicAreaComponent>& changed) {
    if (changed) changed->__stateTimeForAutoServe = _elpasedTime;
}

bool AutoServeMan::canServeToCustomer(const BasicAreaComponent& component) const {
    // A component offers to serve only what is ordered and may be served; nothing that it offers may rank higher.
    const ActionList actions = component.getValidActions();
    return !actions.empty() && std::ranges::max(actions) == AreaComponentAction::FOOD_TO_CUSTOMER;
}

AutoServeMan::CheckResult AutoServeMan::getCheckResult(BasicAreaComponent& component) const {
    const CustomerQueryResult wanted = _fsm.customerMan->queryCustomersFoodOrder(component.currentOutput());
    return {&component, component.__stateTimeForAutoServe, wanted.requireCount > 0 ? float(wanted.minPatience) : 0};
}

bool AutoServeMan::mayServeNow() {
    if (_serveInterval < SERVER_INTERVAL) return false;
    const auto tutorials = FTEMan::getInstance();
    if (tutorials->getIsPauseAutoServe() || tutorials->inDoing()) return false;
    refreshBoostState();
    return _autoEnabled;
}

void AutoServeMan::update(double elpasedTime, double dt) {
    _elpasedTime = elpasedTime;
    _serveInterval += dt;
    if (!mayServeNow()) return;

    std::optional<CheckResult> first;
    for (const auto& component : allFoodAreaComponents) {
        if (!component || _elpasedTime - component->__stateTimeForAutoServe < FOOD_DELAY_TIME) continue;
        if (!canServeToCustomer(*component)) continue;
        const CheckResult candidate = getCheckResult(*component);
        if (!first || isMoreUrgent(candidate, *first)) first = candidate;
    }
    if (!first) return;
    _fsm.map->triggerAreaComponent(first->component, AreaComponentAction::FOOD_TO_CUSTOMER, true);
    _serveInterval = 0;
}

}
