#include "game/kitchen/areas/tray_area_component.h"

#include "game/kitchen/board/map.h"
#include "game/kitchen/foods/food_man.h"
#include "game/level/states/game_fsm.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/events/event_dispatcher.h"

namespace zr {

using Action = AreaComponentAction;

namespace {
bool isSuperCook() { return BoostManZRImp::isBoostInEffect(BoostType::SUPER_COOK, NAN); }
}

TrayAreaComponent::TrayAreaComponent(MapSupplyArea& owner, std::shared_ptr<const BasicAreaConfig> trayConfig)
    : BasicAreaComponent(owner, std::move(trayConfig)),
      _keepTimeMax(row().getDestroyTime(owner.level)),
      _superCook(isSuperCook()),
      _superCook_indeed(_superCook) {}

void TrayAreaComponent::onMapInit() { bindCooks = map().getSortedAreas(row().bindCookAreas); }

void TrayAreaComponent::reset() {
    foodId = keepTime = 0;
    ingredients.clear();
    paused = false;
    view().onTrayFoodChange(*this, false);
    _superCook = isSuperCook();
    showKeepTime();
}

// Taps

ActionList TrayAreaComponent::getValidActions() const {
    const int food = currentOutput();
    if (food <= 0) return {};
    ActionList actions;
    if (isOrdered(food))
        actions.push_back(Action::FOOD_TO_CUSTOMER);
    else if (map().getCookerForInput(food, bindCooks))
        actions.push_back(Action::FOOD_TO_COOKER);
    else if (getChangedFood() > 0)
        actions.push_back(Action::FOOD_CHANGE);
    else if (map().getSpareForFood(food))
        actions.push_back(Action::FOOD_TO_SPARE);
    if (!row().noThrow) actions.push_back(Action::THROW_FOOD);
    return actions;
}

bool TrayAreaComponent::startWork(Action action) {
    if (foodId <= 0) return true;
    const int food = currentOutput();
    if (action == Action::THROW_FOOD) throwFood();
    if (action == Action::FOOD_TO_SPARE && map().provideFoodToSpareArea(food, area)) takeOutput();
    if (action == Action::FOOD_TO_CUSTOMER && serve(food)) takeOutput();
    if (action == Action::FOOD_TO_COOKER && map().provideFoodToCookArea(food, area)) takeOutput();
    if (action == Action::FOOD_CHANGE && getChangedFood() > 0) _changeFood(getChangedFood(), false);
    return true;
}

void TrayAreaComponent::throwFood() {
    const int wasted = foodId;
    _changeFood(0, true);
    rememberWaste(wasted);
    view().playThrowSmoke("Particles/Partical_Prefab/P001_Chef/white_smokl.prefab");
    area->fsm->inputEvent({.type = GameFSMEventType::FoodWasted, .foodId = engine::toText(wasted)});
}

// Foods

int TrayAreaComponent::currentOutput() const {
    const bool standsForAnother = foodId > 0 && row().combineOneMaterial == engine::toText(foodId);
    return standsForAnother ? combine(0) : foodId;
}

int TrayAreaComponent::getChangedFood() const {
    const int changed = foodMan().getFoodChangeOutput(ingredients);
    return changed > 0 && isOutput(changed) ? changed : 0;
}

bool TrayAreaComponent::isBoundCookerWorking() const { return !std::ranges::all_of(bindCooks, &MapSupplyArea::isIdle); }

int TrayAreaComponent::combine(int food) const { return foodMan().getCombineOutput(ingredients, food); }

int TrayAreaComponent::resultOf(int food) const {
    if (isBoundCookerWorking()) return 0;
    const int result = foodId <= 0 ? food : combine(food);
    return isOutput(result) ? result : 0;
}

bool TrayAreaComponent::canAcceptCombineFood(int food) const { return foodId > 0 && canAcceptFood(food); }

bool TrayAreaComponent::canPlaceFood(int food, bool needEmpty) const {
    return !isBoundCookerWorking() && isOutput(food) && (!needEmpty || foodId <= 0);
}

bool TrayAreaComponent::canUseFoodForCombine(int food) const {
    const auto needsIt = [&](const std::string& dish) {
        return lists(foodMan().getCombineFormulaForOutput(engine::tryParseInt(dish).value_or(0)), food);
    };
    return isOutput(food) || std::ranges::any_of(row().supplyMaterials, needsIt);
}

bool TrayAreaComponent::acceptFood(int food, BasicAreaComponent* /*from*/) {
    const int result = resultOf(food);
    if (result <= 0) return false;
    if (needKeep() && lists(row().destroyFoodId, food)) {
        keepTime = _keepTimeMax;
        showKeepTime();
    }
    _changeFood(result, false);
    return true;
}

void TrayAreaComponent::_changeFood(int food, bool isThrow) {
    foodId = food;
    ingredients.clear();
    if (food > 0 && !isThrow && row().autoToCook && map().provideFoodToCookArea(food, area)) foodId = 0;
    if (foodId > 0) ingredients.push_back(engine::toText(foodId));
    if (needKeep() && foodId <= 0) {
        keepTime = 0;
        view().onTrayCountDown(*this);
    }
    view().onTrayFoodChange(*this, isThrow);
    dispatch<TRAY_ITEM_UPDATE>(this);
    onCookFinished(0, foodId);
    if (foodId <= 0) area->fsm->inputEvent({.type = GameFSMEventType::TrayTakeout, .component = this});
}

// The keep time

void TrayAreaComponent::showKeepTime() {
    _superCook_indeed = _superCook;
    view().onTrayCountDown(*this);
}

void TrayAreaComponent::onInGameUseBoosts(const std::vector<BoostType>&) {
    _superCook = isSuperCook();
    if (_superCook && needKeep() && keepTime > 0) showKeepTime();
}

void TrayAreaComponent::switchToScorch() {
    if (needKeep()) showKeepTime();
}

}
