// The first robot's tables of the kitchen, and the counts that its brains ask for.
#include "game/config/table.h"
#include "game/devtools/robot/robot.h"
#include "game/devtools/robot/robot_search.h"

namespace zr {

using robotSearch::listOf;

namespace {
// An empty Any means that there is no entry, which callers must tell apart from an entry of 0.
template <class Value>
engine::Any entryOf(const std::map<int, Value>& table, int food) {
    const auto found = table.find(food);
    return found == table.end() ? engine::Any() : engine::Any(found->second);
}

int countOf(const auto& components, const auto& test) {
    return int(std::ranges::count_if(components, [&](const auto* component) { return test(*component); }));
}

// All or nothing: it works on a copy, so a recipe that lacks one of the inputs stays as it was.
// Each input takes out one ingredient, and the output goes to the end: [1, 2, 3] with inputs 1 and
// 3 and output 9 becomes [2, 9].
void merge(FoodMan::Ids& recipe, const merge1& rule) {
    FoodMan::Ids merged = recipe;
    for (const int input : rule.input) {
        const auto found = std::ranges::find(merged, engine::toText(input));
        if (found == merged.end()) return;
        merged.erase(found);
    }
    merged.push_back(engine::toText(rule.output));
    recipe = std::move(merged);
}
}

// Builds the tables anew and drops the planned actions and the cached recipe trees, so references
// from getTreeFormula end here.
void Robot::refreshCookInformation() {
    tempActionList.clear();
    actionList.clear();
    cookOutputTrays.clear();
    allCookInputs.clear();
    allCookOutputs.clear();
    cookOutputToInputMap.clear();
    cookInputToOutputsMap.clear();
    cookOutputCookAreasMap.clear();
    cachedFormula.clear();
    dishAreaMap = controller.getDishAreaMap();
    trayAreas = controller.getTrayAreas();
    cookAreas = controller.getCookAreas();

    const std::vector<int> cooked = controller.getAllProcessedFood();
    // The backward order settles what a shared input maps to: if foods 5 and 6, listed in this
    // order, both come from 3, then 6 is entered first and 5 replaces it in cookInputToOutputsMap,
    // while allCookInputs holds 3 twice.
    for (auto at = cooked.rbegin(); at != cooked.rend(); ++at) {
        const int food = *at;
        // cookOutputTrays gets an entry for each food handled, even one that fits no tray, so it
        // also marks the repeats.
        if (cookOutputTrays.contains(food) || controller.isFoodScorched(food)) continue;
        allCookOutputs.push_back(food);
        const engine::Any changed = getExceptionConfig("changeInput", food);
        const int input = changed.isNone() ? controller.getCookInputForOutput(food) : changed.get<int>();
        cookOutputToInputMap[food] = input;
        // A food with an input of 0 is left out of the input lists only; it still gets its cookers
        // and trays.
        if (input > 0) {
            allCookInputs.push_back(input);
            cookInputToOutputsMap[input] = food;
        }
        cookOutputCookAreasMap[food] = controller.getCookAreasForOutput(food);
        ComponentList& trays = cookOutputTrays[food];
        for (BasicAreaComponent* tray : trayAreas)
            if (controller.canFoodInTray(food, *tray)) trays.push_back(tray);
    }
}

const ComponentList& Robot::stacksOf(int food) const { return listOf(dishAreaMap, food); }
const CookerList& Robot::cookersOf(int food) const { return listOf(cookOutputCookAreasMap, food); }

engine::Any Robot::getExceptionConfig(std::string_view key, int subKey) const {
    if (key == "noRobotPrepare") return entryOf(exceptionDic.noRobotPrepare, subKey);
    if (key == "mergeFood") return entryOf(exceptionDic.mergeFood, subKey);
    if (key == "changeInput") return entryOf(exceptionDic.changeInput, subKey);
    return {};
}

int Robot::getTrayCountForFood(int food, bool needEmpty) const {
    return countOf(trayAreas, [&](const auto& tray) {
        return controller.canFoodInTray(food, tray) && (!needEmpty || controller.getTrayFood(tray) <= 0);
    });
}

int Robot::getAcceptTrayCountForFood(int food) const {
    return countOf(trayAreas, [&](const auto& tray) { return controller.canFoodSentToTray(food, tray); });
}

int Robot::getTrayCountContainsFood(int food) const {
    return countOf(trayAreas, [&](const auto& tray) { return controller.getTrayFood(tray) == food; });
}

int Robot::getDishAreaCountForFood(int food, bool /*needEmpty*/) const {
    return countOf(stacksOf(food), [&](const auto& stack) { return !controller.isDishAreaFull(&stack); });
}

int Robot::getEmptyCookerCountForOutput(int food) const {
    return countOf(cookersOf(food), [&](const auto& cooker) { return !controller.isCooking(cooker); });
}

int Robot::getCookerCountCookingFood(int food) const {
    return countOf(cookersOf(food), [&](const auto& cooker) {
        return controller.isCooking(cooker) && controller.isProducing(cooker, food);
    });
}

int Robot::getEmptyCookerProduceFoodAsLastOutput(int food) const {
    return countOf(cookersOf(food), [&](const auto& cooker) {
        return !controller.isCooking(cooker) && controller.getCookLastOutput(cooker) == food;
    });
}

const std::vector<CachedFormula>& Robot::getTreeFormula(int food) {
    const auto [cached, isNew] = cachedFormula.try_emplace(food);
    // A known tree is returned as it is, even an empty one, so a food without a recipe is looked
    // up only once.
    if (!isNew) return cached->second;
    FoodMan::Ids recipe = controller.getFoodFormula(food);
    if (const engine::Any rule = getExceptionConfig("mergeFood", food); !rule.isNone())
        merge(recipe, rule.get<merge1>());

    // Works from the last ingredient to the first and steps down wherever the ones before it make
    // a food of their own. With [1, 2, 3, 4], where 1, 2 and 3 make 9 and 1 and 2 make 8, it gives
    // [9(8(1, 2), 3), 4]. Once it has stepped down, the outer list is not touched again, so the
    // pointer stays valid.
    std::vector<CachedFormula>* nodes = &cached->second;
    for (int last = int(recipe.size()) - 1; last >= 0; --last) {
        nodes->insert(nodes->begin(), {intOf(recipe[size_t(last)]), {}});
        if (const int base = controller.getFormulaOutput(recipe, 0, last - 1); base > 0)
            nodes = &nodes->insert(nodes->begin(), {base, {}})->children;
    }
    return cached->second;
}

}
