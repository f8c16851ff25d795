/*
 * Answers the strategy robot's questions by joining two sources: the tables that init() builds for
 * the level, and the state of the components at the moment of the call. Formula lookups say what a
 * food is made of, producer lookups say where it can lie, and the order checks combine both to
 * choose the next tap. The mark on an area is shared state: searches for a free tray pass over
 * marked ones. Where several candidates fit equally, the earlier in the table wins.
 */
#include "game/devtools/strategy/area_robot.h"

#include <set>

#include "game/config/table.h"
#include "game/devtools/robot/robot_search.h"
#include "game/kitchen/board/map.h"
#include "game/kitchen/foods/food_man.h"
#include "game/level/states/game_fsm.h"

namespace zr {

using Type = AreaComponentType;
using namespace robotSearch;

namespace {
// Needs an area with at least one component. Trays and takers are judged by this one alone.
BasicAreaComponent& firstComponent(const MapSupplyArea& area) { return *area.areaComponents.front(); }
CookAreaComponent* workingCooker(const MapSupplyArea& area) {
    return dynamic_cast<CookAreaComponent*>(area.findActiveComponent());
}
// A tray marked as done is still tied to its order, so it is not free either.
bool isFreeTray(const BasicAreaComponent& c) { return c.type == Type::TRAY && !AreaRobot::isAreaAlloc(*c.area); }
}

// The graph

const AreaList& AreaRobot::areasOf(Type type) const { return listOf(_areaTypeDict, type); }

const AreaRobot::NextStops& AreaRobot::getAreaNextStops(const MapSupplyArea& area) const {
    return listOf(_nextDict, area.areaId);
}

// The first phase 0 output that has takers decides: if three trays take it, the answer is 3.
// Without a table the cooker's gather count stands in.
int AreaRobot::getNextStopCount(const CookAreaComponent& component, const NextStops* nexts) const {
    if (!nexts) return component.getGatherCount();
    for (const int food : component.cookContent->getAllOutputsByPhase(0))
        if (nexts->contains(food)) return int(nexts->at(food).size());
    return 0;
}

AreaList AreaRobot::getPrepareAreas(int food) const {
    AreaList areas = prepareList;
    // A cooker counts as producing a food only if some area takes that food next, so one that
    // serves customers directly drops out when a food is given.
    if (food > 0) std::erase_if(areas, [&](const MapSupplyArea* area) { return !canAreaProduce(*area, food); });
    return areas;
}

int AreaRobot::getCookerInput(const MapSupplyArea& cooker, int index) const {
    // A negative index means the first component; one past the end makes at() throw.
    const auto* component = dynamic_cast<CookAreaComponent*>(cooker.areaComponents.at(size_t(std::max(index, 0))));
    const FormulaConfig* formula = component ? component->cookContent->formulaOf(0) : nullptr;
    return !formula || component->cookContent->noInput() ? 0 : intOf(formula->ingredients.front());
}

// Cookers now

int AreaRobot::getAreaOutput(const MapSupplyArea& area) const {
    // The first component with food speaks for the whole area; 0 means that all are empty.
    const auto* holder =
        firstOf(area.areaComponents, [](const auto& component) { return component.currentOutput() > 0; });
    return holder ? holder->currentOutput() : 0;
}

MapSupplyArea* AreaRobot::findOutputArea(int food) const {
    return firstOf(_activeAreas, [&](const auto& area) { return getAreaOutput(area) == food; });
}

// The result is the best single food, not a sum: if two areas accept food 5 and one accepts food
// 6, it is 2. A cooker without next stops offers its full gather count, but only while idle.
int AreaRobot::getAcceptableCount(const CookAreaComponent& component, const NextStops& nexts) const {
    if (nexts.empty()) return component.isIdle() ? component.getGatherCount() : 0;
    int most = 0;
    for (const int food : component.cookContent->getAllOutputsByPhase(0)) {
        const auto accepts = [food](const MapSupplyArea* area) { return firstComponent(*area).canAcceptFood(food); };
        most = std::max(most, int(std::ranges::count_if(listOf(nexts, food), accepts)));
    }
    return most;
}

int AreaRobot::portionsOf(const CookAreaComponent& cooker) {
    return cooker.getAutoGatherCount() > 0 ? cooker.getAutoGatherCount() : cooker.getGatherCount();
}

int AreaRobot::getCookingCount(int food) const {
    int portions = 0;
    for (const MapSupplyArea* area : areasOf(Type::COOK)) {
        const CookAreaComponent* cooker = workingCooker(*area);
        // Past phase 0 a cooker counts only while its food is done, which leaves out food that has
        // gone beyond that.
        if (!cooker || (cooker->cookContent->currentPhaseId != 0 && !cooker->isFoodDone())) continue;
        if (has(cooker->cookContent->getAllOutputsByPhase(0), food)) portions += portionsOf(*cooker);
    }
    return portions;
}

CookAreaComponent* AreaRobot::findScorchedComponent() const {
    // Walks all areas of the map, not just those that the tables kept.
    for (const MapSupplyArea* area : fsm->map->areas)
        if (auto* burnt = firstOf(area->cookers(), [](const auto& cooker) { return cooker.isFoodScorch(); }))
            return burnt;
    return nullptr;
}

CookAreaComponent* AreaRobot::getDoneComponent(const MapSupplyArea& cooker) const {
    CookAreaComponent* working = workingCooker(cooker);
    return working && working->isFoodDone() ? working : nullptr;
}

CookAreaComponent* AreaRobot::getHurryCollectComponent() const {
    CookAreaComponent* soonest = nullptr;
    for (const MapSupplyArea* area : collectList) {
        CookAreaComponent* done = getDoneComponent(*area);
        // The limit tightens with each find: with 2.5 and then 1.0 seconds left, the second wins.
        // Exactly 3 seconds is not yet a hurry.
        const float limit = soonest ? soonest->cookContent->phaseTime : MIN_TIME_COLLECT;
        if (done && done->cookContent->phaseTime < limit) soonest = done;
    }
    return soonest;
}

bool AreaRobot::isEuqalTrayComponent(const BasicAreaComponent& a, const BasicAreaComponent& b) {
    return a.config == b.config;
}

MapSupplyArea* AreaRobot::getCollectBlockArea(int output) const {
    const BasicAreaComponent* receiver = nullptr;
    for (MapSupplyArea* area : areasOf(Type::TRAY)) {
        const BasicAreaComponent& tray = firstComponent(*area);
        // This test comes before the receiver is chosen, so that a busy receiver can't be returned
        // as the tray that blocks itself.
        if (receiver && isAreaBusy(*area) && isEuqalTrayComponent(*receiver, tray)) return area;
        if (!receiver && tray.canAcceptFood(output)) receiver = &tray;
    }
    return nullptr;
}

MapSupplyArea* AreaRobot::canCollectFood(int food) const {
    return firstOf(collectList, [&](const auto& area) { return getAreaOutput(area) == food; });
}

// Formulas

const AreaRobot::Ids& AreaRobot::getIngredients(int output) const {
    static const Ids none;
    const FormulasForFood* group = fsm->foodMan->_getFormulasByOutput(output);
    // Only the first combining formula counts when a food has several.
    return group && !group->combineFormulas.empty() ? group->combineFormulas.front()->ingredients : none;
}

AreaRobot::Ids AreaRobot::contentOf(int food) const {
    const Ids& ingredients = getIngredients(food);
    // A raw food 7 yields just "7", so raw and combined foods can be compared in the same way.
    return ingredients.empty() ? Ids{engine::toText(food)} : ingredients;
}

bool AreaRobot::canMakeUpWith(int output, int input) const {
    if (input <= 0) engine::logError("cannot make up ", output, " with none");
    const Ids& ingredients = getIngredients(output);
    // If 30 is made of 1, 2 and 3, a tray with 1 and 2 fits, but one with 1 and 4 does not. Only
    // membership is tested, not how often an ingredient occurs.
    return std::ranges::all_of(contentOf(input), [&](const std::string& item) { return has(ingredients, item); });
}

// For a food made of 1, 2 and 3 and a tray that holds 1 and 2, this gives 3. An empty tray misses
// everything.
AreaRobot::Ids AreaRobot::getNextIngredients(int food, const BasicAreaComponent& component) const {
    Ids missing = getIngredients(food);
    if (component.currentOutput() <= 0) return missing;
    const Ids content = contentOf(component.currentOutput());
    std::erase_if(missing, [&](const std::string& ingredient) { return has(content, ingredient); });
    return missing;
}

// Each missing ingredient needs a stack, and the first tray to accept it must be this one. A tray
// that already holds the finished food passes, as nothing is missing; an empty tray never does.
bool AreaRobot::canEasyMakeUp(int food, const BasicAreaComponent& component) const {
    return component.currentOutput() > 0 &&
           std::ranges::all_of(getNextIngredients(food, component), [&](const std::string& id) {
               return getComponentForFood(intOf(id)) && getAcceptTrayComponent(intOf(id)) == &component;
           });
}

// Producers

const ComponentList& AreaRobot::producersOf(int food) const {
    static const ComponentList none;
    const ComponentList* producers = _foodComponentDict.find(food);
    return producers ? *producers : none;
}

BasicAreaComponent* AreaRobot::getComponentForFood(int food) const {
    // The type is checked because the producers of a food may be trays or cookers instead of
    // stacks.
    return firstOf(producersOf(food),
                   [food](const auto& c) { return c.type == Type::DISH && c.currentOutput() == food; });
}

BasicAreaComponent* AreaRobot::getAcceptTrayComponent(int food) const {
    const auto* area =
        firstOf(areasOf(Type::TRAY), [food](const auto& tray) { return firstComponent(tray).canAcceptFood(food); });
    return area ? &firstComponent(*area) : nullptr;
}

BasicAreaComponent* AreaRobot::findTargetComponent(int food) const {
    BasicAreaComponent* fullest = nullptr;
    for (BasicAreaComponent* tray : producersOf(food)) {
        const int held = tray->currentOutput();
        // Empty trays are dropped before canMakeUpWith(), which logs an error for an input of 0.
        if (!isFreeTray(*tray) || held <= 0 || !canMakeUpWith(food, held)) continue;
        // For a food made of 1, 2 and 3, a tray with 1 and 2 beats a tray with only 1. On a tie
        // the earlier tray stays.
        if (!fullest || contentOf(held).size() > contentOf(fullest->currentOutput()).size()) fullest = tray;
    }
    return fullest;
}

BasicAreaComponent* AreaRobot::findPerfectComponent(int food) const {
    return firstOf(producersOf(food), [food](const auto& c) { return isFreeTray(c) && c.currentOutput() == food; });
}

MapSupplyArea* AreaRobot::findBaseArea(int food) const {
    const Ids& ingredients = getIngredients(food);
    if (ingredients.empty()) return nullptr;
    // The first ingredient is the base. Only the first tray that accepts it is considered, and it
    // must be free, empty and able to become `food`.
    const int base = intOf(ingredients.front());
    const BasicAreaComponent* tray = getAcceptTrayComponent(base);
    if (!tray || !isFreeTray(*tray) || tray->currentOutput() > 0 || !tray->isOutput(food)) return nullptr;
    return firstOf(areasOf(Type::DISH), [&](const auto& stack) { return getAreaOutput(stack) == base; });
}

bool AreaRobot::needAlloc(int food) const {
    const ComponentList& producers = producersOf(food);
    // The producers of one food share a type, so the first speaks for all.
    return !producers.empty() && producers.front()->type == Type::TRAY;
}

int AreaRobot::getDoneCount(int food) const {
    return int(std::ranges::count(producersOf(food), food, &BasicAreaComponent::currentOutput));
}

std::vector<int> AreaRobot::getDoneFoods() const {
    std::vector<int> foods;
    std::set<int> seenAreas;
    for (const auto& [food, producers] : _foodComponentDict)
        for (const BasicAreaComponent* producer : producers)
            if (seenAreas.insert(producer->area->areaId).second) foods.push_back(producer->currentOutput());
    return foods;
}

bool AreaRobot::isAllComponentHadFood() const {
    for (const auto& [food, producers] : _foodComponentDict)
        if (std::ranges::count(producers, 0, &BasicAreaComponent::currentOutput) > 0) return false;
    return true;
}

// Orders

MakeCheck AreaRobot::canMakeOrder(const Order& order, BasicAreaComponent* component) const {
    // Without a tray to work on, the answer is `noneValid`, with the first producer as a hint
    // where the food could be made.
    if (!component) component = order.component ? order.component.get() : findTargetComponent(order.seen);
    if (!component) {
        const ComponentList& producers = producersOf(order.seen);
        return {.noneValid = true, .target = producers.empty() ? nullptr : producers.front()};
    }
    const Ids missing = getNextIngredients(order.seen, *component);
    // The first missing ingredient that has a stack decides. If 2 and 3 are missing and only 3 has
    // a stack, the answer is about 3. Should another tray be first to accept it, that tray is
    // returned as the block; otherwise the stack is the area to tap.
    for (const std::string& ingredient : missing) {
        const BasicAreaComponent* stack = getComponentForFood(intOf(ingredient));
        if (!stack) continue;
        BasicAreaComponent* receiver = getAcceptTrayComponent(intOf(ingredient));
        if (receiver != component) return {.component = component, .block = receiver};
        return {.result = true, .area = stack->area, .component = component};
    }
    // Reached when no missing ingredient has a stack; the first of them is named as the lack.
    return {.component = component, .lack = missing.empty() ? "" : missing.front()};
}

MapSupplyArea* AreaRobot::findOrderProvider(const Order& order) const {
    // An order with its own tray is served from that tray alone, and only once it holds exactly
    // the ordered food. Other orders take from any unmarked area that provides it.
    if (order.component) return order.component->currentOutput() == order.seen ? order.component->area : nullptr;
    return firstOf(provideList,
                   [&](const auto& area) { return getAreaOutput(area) == order.seen && !isAreaAlloc(area); });
}

}
