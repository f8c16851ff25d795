/*
 * Works out which single area an idle player should tap next and withdraws the hint once that
 * answer changes. The search starts from the foods of the waiting customers and goes backwards
 * through the kitchen, from tray to dish to cooker, until something can be tapped. It only reads
 * the kitchen, so it can be repeated at any time. The state of the shown hint is _work and
 * currentActionArea, which FTEMan::_fillSmartGuide sets and checkInvalidate compares with a fresh
 * search.
 */
#include "game/tutorials/level/smart_man.h"

#include "game/kitchen/areas/cook_area_component.h"
#include "game/kitchen/areas/tray_area_component.h"
#include "game/kitchen/board/map.h"
#include "game/kitchen/foods/food_man.h"
#include "game/level/customers/customer.h"
#include "game/level/customers/customer_man.h"
#include "game/level/states/game_fsm.h"
#include "game/tutorials/fte_config.h"

namespace zr {

using Type = AreaComponentType;

namespace {

constexpr int kNoHint = 0, kTryNext = -1;

const BasicAreaComponent* findHolding(const ComponentList& components, int food) {
    const auto found = std::ranges::find(components, food, &BasicAreaComponent::currentOutput);
    return found == components.end() ? nullptr : *found;
}

// The cast is unchecked, so only components found under Type::COOK may come here.
const MapCookContent& contentOf(const BasicAreaComponent* cook) {
    return *static_cast<const CookAreaComponent*>(cook)->cookContent;
}

}

void SmartMan::reset() {
    _work = false;
    currentActionArea = 0;
}

void SmartMan::invalidate() {
    _work = false;  // first: the end of this hint may start the next one
    // The hint's step has this event as its finish event.
    fsm.inputFTEEvent(FTEEventType::SmartInvalidate);
}

// Repeats the whole search, but only while a hint is shown. If the hand is on area 12 and the
// search now says 15, or 0, the hint ends.
void SmartMan::checkInvalidate() {
    if (_work && _getNextActionArea() != currentActionArea) invalidate();
}

void SmartMan::onClickArea() {
    if (_work) invalidate();
}

// The first food with an answer other than kTryNext decides, even when that answer is 0. A food
// worth waiting for thus silences the hint, though a later food could be started.
int SmartMan::_getNextActionArea() const {
    for (const int food : getOrderFoods())
        if (const int area = getAreaForFood(food); area != kTryNext) return area;
    return kNoHint;
}

std::vector<int> SmartMan::getOrderFoods() const {
    auto waiting = fsm.customerMan->getWaitingCustomers();
    // Patience is cut to whole percents: 0.424 and 0.429 both become 42, and the stable sort then
    // keeps the customers in their given order.
    std::ranges::stable_sort(waiting, {}, [](const auto& guest) { return int(guest->getPatiencePercentage() * 100); });
    std::vector<int> foods;
    // Each order is read from its end, and a repeated food keeps its most urgent place. Orders {5,
    // 7} and {7, 9} give 7, 5, 9.
    for (const auto& guest : waiting)
        for (const int food : std::views::reverse(guest->_foodList))
            if (std::ranges::count(foods, food) == 0) foods.push_back(food);
    return foods;
}

ComponentList SmartMan::findMakers(Type type, int food) const {
    return fsm.map->findAllComponentsByType(
        type, [food](BasicAreaComponent& component) { return component.isOutput(food); }, std::nullopt);
}

// The stage closest to serving that can give the food handles it alone. A food that no area makes
// ends the search with 0.
int SmartMan::getAreaForFood(int food) const {
    if (const auto trays = findMakers(Type::TRAY, food); !trays.empty()) return getAreaForTrayFood(food, trays);
    if (const auto dishes = findMakers(Type::DISH, food); !dishes.empty()) return getAreaForDishFood(food, dishes);
    if (const auto cooks = findMakers(Type::COOK, food); !cooks.empty()) return getAreaForCookFood(food, cooks);
    return kNoHint;
}

int SmartMan::getAreaForTrayFood(int food, const Components& trays) const {
    if (const auto* ready = findHolding(trays, food)) return ready->area->areaId;
    std::vector<CValid> candidates;
    for (BasicAreaComponent* tray : trays)
        if (auto need = _getIngredientsNeeded(tray->currentOutput(), food); !need.empty())
            candidates.push_back({tray, std::move(need)});
    // The tray with the fewest missing parts goes first. For a dish of 3, 4 and 5, a tray with 3
    // and 4 needs only {5} and beats an empty one.
    std::ranges::stable_sort(candidates, {}, [](const CValid& candidate) { return candidate.need.size(); });

    for (const auto& [tray, need] : candidates) {
        const int next = need.front();
        // Only the first missing part is tried, and only if the map would choose this very tray
        // for it.
        if (fsm.map->getTrayForFood(next) != tray) continue;
        if (const int area = getAreaForDishFood(next, findMakers(Type::DISH, next)); area != kTryNext) return area;
    }
    return kTryNext;
}

// Also serves parts that no dish area stocks: the list is then empty and the search moves on to
// the cookers.
int SmartMan::getAreaForDishFood(int food, const Components& dishes) const {
    const auto* stocked = findHolding(dishes, food);
    return stocked ? stocked->area->areaId : getAreaForCookFood(food, findMakers(Type::COOK, food));
}

int SmartMan::getAreaForCookFood(int food, const Components& cooks) const {
    for (const BasicAreaComponent* cook : cooks)
        if (std::ranges::count(contentOf(cook).currentAllOutputs(), food) > 0) return cook->area->areaId;
    // No finished food was found above, so a cooker in phase 0 means waiting rather than starting
    // another.
    if (std::ranges::any_of(cooks, [](const auto* cook) { return contentOf(cook).currentPhaseId == 0; }))
        return kNoHint;

    for (const BasicAreaComponent* cook : cooks) {
        if (!cook->isIdle()) continue;
        const MapCookContent& content = contentOf(cook);
        // Such a cooker needs no tap to start, so there is nothing to point at.
        if (content.isAutomaticCook()) return kNoHint;
        if (content.noInput()) return cook->area->areaId;
        const auto inputs = content.getPhaseInputs(0);
        if (inputs.empty()) continue;
        // The hand goes to the area that holds the first input, not to the cooker. If none holds
        // it, the next cooker is tried.
        if (const auto* bin = findHolding(fsm.map->findAllComponentsByType(Type::DISH), engine::parseInt(inputs[0])))
            return bin->area->areaId;
    }
    return kTryNext;
}

// A food without a formula is its own single ingredient. An id of 0 or less, as on an empty tray,
// has none.
std::vector<int> SmartMan::_getIngredients(int food) const {
    std::vector<int> ingredients;
    if (food <= 0) return ingredients;
    for (const std::string& id : fsm.foodMan->getCombineFormulaForOutput(food))
        ingredients.push_back(engine::parseInt(id));
    return ingredients.empty() ? std::vector{food} : ingredients;
}

/// Empty when the held food is no part of the dish.
std::vector<int> SmartMan::_getIngredientsNeeded(int held, int food) const {
    // Each held part strikes out one match, so duplicates count: {3, 3, 4} with 3 on the tray
    // leaves {3, 4}. A part that doesn't belong empties the result, and so does a complete dish.
    std::vector<int> need = _getIngredients(food);
    for (const int ingredient : _getIngredients(held)) {
        const auto found = std::ranges::find(need, ingredient);
        if (found == need.end()) return {};
        need.erase(found);
    }
    return need;
}

}
