// How the board finds the component for a food, and moves the food there.
#include "game/kitchen/areas/anim_area_component.h"
#include "game/kitchen/areas/cook_area_component.h"
#include "game/kitchen/areas/dish_area_component.h"
#include "game/kitchen/areas/spare_area_component.h"
#include "game/kitchen/areas/tray_area_component.h"
#include "game/kitchen/board/map.h"
#include "game/kitchen/foods/food_man.h"
#include "game/level/states/game_fsm.h"

namespace zr {

using Type = AreaComponentType;

namespace {
/// The first component of class `T` that passes `test`; `type` is the type of that class.
template <class T>
T* pick(const Map& map, Type type, const AreaList& among, const auto& test) {
    const auto passes = [&](BasicAreaComponent& component) { return test(static_cast<const T&>(component)); };
    return static_cast<T*>(map.findComponentByType(type, passes, among));
}

template <class T>
T* pickAccepting(const Map& map, Type type, const AreaList& among, int foodId) {
    return pick<T>(map, type, among, [foodId](const T& component) { return component.canAcceptFood(foodId); });
}

bool deliver(BasicAreaComponent* receiver, int foodId, const MapSupplyArea* giver) {
    if (!receiver) return false;
    if (giver) receiver->area->view().playFoodMove(foodId, giver->view().getFoodPosition());
    return receiver->acceptFood(foodId, nullptr);
}
}

// Searches

MapSupplyArea* Map::findAreaById(int areaId) const {
    const auto found = std::ranges::find(areas, areaId, &MapSupplyArea::areaId);
    return found == areas.end() ? nullptr : *found;
}

MapSupplyArea* Map::getAreaById(const std::string& areaId) const {
    const AreaList found = getSortedAreas({areaId});
    return found.empty() ? nullptr : found.front();
}

AreaList Map::getSortedAreas(const std::vector<std::string>& areaIds) const {
    AreaList found;
    for (MapSupplyArea* area : areas)
        if (std::ranges::find(areaIds, engine::toText(area->areaId)) != areaIds.end()) found.push_back(area);
    return found;
}

AreaList Map::findAllAreasByFoodId(int foodId, Type type) const {
    const ComponentTest canHoldIt = [foodId](BasicAreaComponent& component) { return component.isOutput(foodId); };
    AreaList found;
    for (MapSupplyArea* area : areas)
        if (area->findComponentByType(type, canHoldIt)) found.push_back(area);
    return found;
}

BasicAreaComponent* Map::findComponentByType(Type type, const ComponentTest& cb, const AreaList& among) const {
    for (const MapSupplyArea* area : among.empty() ? areas : among)
        if (BasicAreaComponent* found = area->findComponentByType(type, cb)) return found;
    return nullptr;
}

BasicAreaComponent* Map::findIdleComponentByType(Type type, const ComponentTest& cb, const AreaList& among) const {
    for (const MapSupplyArea* area : among.empty() ? areas : among) {
        if (!area->isIdle()) continue;
        if (BasicAreaComponent* found = area->findComponentByType(type, cb)) return found;
    }
    return nullptr;
}

bool Map::walkComponentsByType(Type type, const ComponentTest& cb, const AreaList& among) const {
    return cb && findComponentByType(type, cb, among);
}

bool Map::walkIdleComponentsByType(Type type, const ComponentTest& cb, const AreaList& among) const {
    return cb && findIdleComponentByType(type, cb, among);
}

ComponentList Map::findAllComponentsByType(Type type, const std::optional<AreaList>& among) const {
    return findAllComponentsByType(
        type, [](BasicAreaComponent&) { return true; }, among);
}

ComponentList Map::findAllComponentsByType(Type type, const ComponentTest& cb,
                                           const std::optional<AreaList>& among) const {
    ComponentList found;
    const ComponentTest collect = [&](BasicAreaComponent& component) {
        if (cb && cb(component)) found.push_back(&component);
        return false;
    };
    for (const MapSupplyArea* area : among ? *among : areas) area->walkComponentsByType(type, collect);
    return found;
}

bool Map::walkAllComponents(const ComponentTest& cb, const std::optional<AreaList>& among) const {
    return std::ranges::any_of(among ? *among : areas,
                               [&](const MapSupplyArea* area) { return area->walkAllComponents(cb); });
}

// The component for a food

TrayAreaComponent* Map::getCombineTrayForFood(int foodId, const AreaList& among) const {
    return pick<TrayAreaComponent>(*this, Type::TRAY, among,
                                   [&](auto& tray) { return tray.canAcceptCombineFood(foodId); });
}

TrayAreaComponent* Map::getTrayForFood(int foodId, const AreaList& among) const {
    return pickAccepting<TrayAreaComponent>(*this, Type::TRAY, among, foodId);
}

TrayAreaComponent* Map::getTrayForPlaceFood(int foodId, bool needEmpty, const AreaList& among) const {
    return pick<TrayAreaComponent>(*this, Type::TRAY, among,
                                   [&](auto& tray) { return tray.canPlaceFood(foodId, needEmpty); });
}

DishAreaComponent* Map::getDishForFood(int foodId, const AreaList& among) const {
    return pickAccepting<DishAreaComponent>(*this, Type::DISH, among, foodId);
}

SpareAreaComponent* Map::getSpareForFood(int foodId, const AreaList& among) const {
    return pickAccepting<SpareAreaComponent>(*this, Type::SPARE, among, foodId);
}

CookAreaComponent* Map::getCookerForInput(int foodId, const AreaList& among) const {
    return pickAccepting<CookAreaComponent>(*this, Type::COOK, among, foodId);
}

CookAreaComponent* Map::getCookerForOutput(int foodId, const AreaList& among) const {
    return pick<CookAreaComponent>(*this, Type::COOK, among, [&](auto& cooker) { return cooker.isOutput(foodId); });
}

AnimAreaComponent* Map::getAnimAreaForAreaId(const std::string& areaId) const {
    return pick<AnimAreaComponent>(*this, Type::ANIM, {}, [&](auto& worker) { return worker.canAcceptArea(areaId); });
}

std::vector<CookAreaComponent*> Map::getCookersSupplyFood(int foodId, const AreaList& among) const {
    std::vector<CookAreaComponent*> found;
    for (const MapSupplyArea* area : among.empty() ? areas : among)
        for (CookAreaComponent* cooker : area->cookers())
            if (cooker->row().supplyMaterial == foodId && area->isIdle()) found.push_back(cooker);
    return found;
}

// Moving food

bool Map::provideFoodToCombineTrayArea(int foodId, const AreaList& among, const MapSupplyArea* giver) {
    return deliver(getCombineTrayForFood(foodId, among), foodId, giver);
}

bool Map::provideFoodToTrayArea(int foodId, const AreaList& among, const MapSupplyArea* giver) {
    return deliver(getTrayForFood(foodId, among), foodId, giver);
}

bool Map::provideFoodToSpareArea(int foodId, const MapSupplyArea* giver) {
    return deliver(getSpareForFood(foodId), foodId, giver);
}

bool Map::provideFoodToDishArea(int foodId) { return deliver(getDishForFood(foodId), foodId, nullptr); }

bool Map::provideFoodToCookArea(int foodId, const MapSupplyArea* giver) {
    const FoodConfig* food = fsm->foodMan->getFoodById(foodId);
    const int most = food ? food->maxCookCount : 1;
    int filled = 0;
    while (filled < most && deliver(getCookerForInput(foodId), foodId, giver)) ++filled;
    return filled > 0;
}

bool Map::forceAddFoodInCook(int foodId) {
    CookAreaComponent* cooker = getCookerForOutput(foodId);
    if (cooker) cooker->forceFinishCook();
    return cooker != nullptr;
}

void Map::gatherCookFood(MapCookContent& cookContent, bool isAuto, bool ignoreAutoCook) {
    for (const int output : cookContent.currentAllOutputs()) _gatherCookFood(output, cookContent, isAuto);
    cookContent.component->takeOutput(/*isThrow=*/false, /*isForRecook=*/false, ignoreAutoCook);
}

void Map::_gatherCookFood(int output, MapCookContent& cookContent, bool isAuto) {
    CookAreaComponent& cooker = *cookContent.component;
    const CookComponentConfig& row = cooker.row();
    int portions = isAuto ? cookContent.getAutoGatherCount() : cookContent.getGatherCount();

    if (cooker.getBindTrayAreas().empty()) {
        for (; portions > 0; --portions) {
            DishAreaComponent* stack = getDishForFood(output, cooker.getBindDishAreas());
            if (!stack) break;
            stack->acceptFood(output, &cooker);
        }
        if (row.foodToDishOnly || !cooker.getBindDishAreas().empty()) return;
    }

    const auto nextTray = [&] {
        if (!isAuto || !row.autoGatherCanCombine) return getTrayForPlaceFood(output, true);
        TrayAreaComponent* combining = row.ignoreCombineFirst ? nullptr : getCombineTrayForFood(output);
        return combining ? combining : getTrayForFood(output);
    };
    while (portions > 0 && deliver(nextTray(), output, cooker.area)) --portions;
}

void Map::onDishAllTakeout(int inputFoodId, BasicAreaComponent* /*component*/) {
    for (CookAreaComponent* cooker : getCookersSupplyFood(inputFoodId)) cooker->cookContent->checkAutoCook();
}

void Map::onTrayTakeout(BasicAreaComponent* component) {
    for (BasicAreaComponent* binder : component->getBinders(Type::COOK))
        static_cast<CookAreaComponent*>(binder)->cookContent->checkAutoCook();
}

}
