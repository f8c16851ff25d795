#include "game/kitchen/areas/spare_area_component.h"

#include "game/kitchen/board/map.h"
#include "game/level/states/game_fsm.h"
#include "game/state/events/event_dispatcher.h"

namespace zr {

using Action = AreaComponentAction;

SpareAreaComponent::SpareAreaComponent(MapSupplyArea& owner, std::shared_ptr<const BasicAreaConfig> spareConfig)
    : BasicAreaComponent(owner, std::move(spareConfig)) {}

ActionList SpareAreaComponent::getValidActions() const {
    if (foodId <= 0) return {};
    if (isOrdered(foodId)) return {Action::FOOD_TO_CUSTOMER, Action::THROW_FOOD};
    if (map().getCookerForInput(foodId)) return {Action::FOOD_TO_COOKER, Action::THROW_FOOD};
    return {Action::THROW_FOOD};
}

bool SpareAreaComponent::startWork(Action action) {
    if (foodId <= 0) return true;
    if (action == Action::THROW_FOOD) throwFood();
    if (action == Action::FOOD_TO_COOKER && map().provideFoodToCookArea(foodId, area)) takeOutput();
    if (action == Action::FOOD_TO_CUSTOMER && serve(foodId)) takeOutput();
    return true;
}

void SpareAreaComponent::throwFood() {
    const int wasted = foodId;
    _changeFood(0, true);
    rememberWaste(wasted);
    area->fsm->inputEvent({.type = GameFSMEventType::FoodWasted, .foodId = engine::toText(wasted)});
}

bool SpareAreaComponent::acceptFood(int food, BasicAreaComponent* /*from*/) {
    if (!canAcceptFood(food)) return false;
    _changeFood(food, false);
    return true;
}

void SpareAreaComponent::reset() {
    foodId = 0;
    ingredients.clear();
    view().onSpareFoodChange(*this, false);
}

void SpareAreaComponent::_changeFood(int food, bool isThrow) {
    foodId = food;
    ingredients.clear();
    if (food > 0) ingredients.push_back(food);
    view().onSpareFoodChange(*this, isThrow);
    dispatch<SPARE_ITEM_UPDATE>(this);
    onCookFinished(0, food);
}

}
