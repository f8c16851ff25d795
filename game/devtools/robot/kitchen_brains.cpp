/*
 * Keeps the kitchen busy without looking at single orders: burnt food is thrown away, done food
 * collected, and idle cookers filled ahead of demand. On a pass the brains append taps to the
 * robot's action list. Throwing and collecting remember the last action per cooker, in separate
 * slots, so a cooker is not tapped again while that action is pending. Preparing counts its
 * pending taps per food instead, and gives them back when a cooker starts or a tap fails.
 */
#include "game/devtools/robot/kitchen_brains.h"

#include "game/config/table.h"
#include "game/devtools/robot/robot.h"
#include "game/kitchen/areas/map_supply_area.h"

namespace zr {

using engine::concat;

namespace {
constexpr int kNoLimit = 999;

/// The first positive `count(base, output)` among the formulas "base + `food` = output".
int countOverPairs(const Robot& robot, int food, const std::function<int(int base, int output)>& count) {
    // The food has to be the second of exactly two ingredients. For food 20 the formula 10 + 20 =
    // 30 leads to count(10, 30); once a positive count is found, it is passed through unchanged.
    const auto step = [&](const FoodMan::Ids& ingredients, int output, int found) {
        if (found > 0 || ingredients.size() != 2 || intOf(ingredients[1]) != food) return found;
        return count(intOf(ingredients[0]), output);
    };
    return robot.controller.walkFoodMenuWithComponent(food, step, 0);
}
}

bool CookerSlots::isFree(const BasicAreaComponent* cooker) const {
    // A cooker without an entry has had no action yet and counts as free.
    const auto last = actions_.find(cooker);
    return last == actions_.end() || last->second->isFinished();
}

// Replaces the cooker's earlier entry, so ask isFree first. The list and the map share one action
// object, which is how its finishing is noticed here.
void CookerSlots::fill(const BasicAreaComponent* cooker, std::shared_ptr<RobotAction> action, RobotActions& container) {
    container.push_back(action);
    actions_[cooker] = std::move(action);
}

// Throwing

void ThrowBrain::insertAction(RobotActions& container) {
    const RobotController& view = robot.controller;
    if (view.isNoThrowMode()) return;
    for (CookAreaComponent* cooker : robot.cookAreas)
        if (slots_.isFree(cooker) && view.isFoodScorched(view.getCurrentCookOutput(*cooker)))
            slots_.fill(cooker, std::make_shared<ThrowFood>(cooker), container);
}

// Collecting

void CollectBrain::insertAction(RobotActions& container) {
    std::map<int, int> collected;
    for (CookAreaComponent* cooker : robot.cookAreas) {
        const int food = robot.controller.getCurrentCookOutput(*cooker);
        // The order of the conditions matters: only a free cooker with food raises the count. With
        // two places and three such cookers of one food, the first two are tapped and the third,
        // counting 3, waits for a later pass.
        if (food > 0 && slots_.isFree(cooker) && ++collected[food] <= getPlaceCount(food))
            slots_.fill(cooker, TriggerArea::make(cooker, concat("collect cooked foods ", food)), container);
    }
}

int CollectBrain::getPlaceCount(int food) const {
    // A food that no tray takes by itself is counted by the trays that hold its base instead.
    const bool fitsOnTray = robot.getTrayCountForFood(food, false) > 0;
    return fitsOnTray ? robot.getAcceptTrayCountForFood(food) : getMenuOutputTrayCountForFood(food);
}

int CollectBrain::getMenuOutputTrayCountForFood(int food) const {
    return countOverPairs(robot, food, [this](int base, int) { return robot.getTrayCountContainsFood(base); });
}

// Preparing

/// An exception is written into the food's row, where the order brain reads it.
int PrepareBrain::effectiveFlag(int food) {
    FoodConfig& row = *robot.controller.getFood(food);
    if (const engine::Any exception = robot.getExceptionConfig("noRobotPrepare", food); !exception.isNone())
        row.noRobotPrepare = exception.get<int>();
    return row.noRobotPrepare;
}

void PrepareBrain::prepare() {
    const RobotController& view = robot.controller;
    foodToPrepare.clear();
    for (const int food : robot.allCookOutputs) {
        if (!view.getFood(food)) continue;
        const int flag = effectiveFlag(food);
        if (flag == ExceptionDic::kCookOnDemand) continue;
        const int input = view.getCookInputForOutput(food);
        // An input is made when it is itself cooked from something or has a formula. If 30 is
        // cooked from 20 and 20 from 10, food 30 is left out unless it is flagged as always
        // prepared.
        const bool inputIsMade = input > 0 && input != food &&
                                 (view.getCookInputForOutput(input) > 0 || !view.getFoodFormula(input).empty());
        if (!inputIsMade || flag == ExceptionDic::kAlwaysPrepared) foodToPrepare.push_back(food);
    }
}

void PrepareBrain::insertAction(RobotActions& container) {
    // A list that has been chosen is kept for later passes; an empty one is worked out again on
    // the next pass.
    if (foodToPrepare.empty()) prepare();
    for (const int food : foodToPrepare) {
        // With 3 usable slots, no cooker counted by its last output and 1 already cooking, 2
        // places remain. Given 4 empty cookers and 1 pending tap, that makes 1 new tap.
        const int places = getUsableSlotCount(food) + robot.getEmptyCookerProduceFoodAsLastOutput(food) -
                           robot.getCookerCountCookingFood(food);
        const int count =
            std::min(robot.getEmptyCookerCountForOutput(food), places) - getCurrentPrepareActionsForFood(food);
        const int input = robot.cookOutputToInputMap[food];
        const CookerList& cookers = robot.cookersOf(food);
        // A separate input is tapped once per missing portion. A food that is its own input is
        // started at the cookers, with at most one tap per pass.
        if (input != food)
            for (int i = 0; i < count; ++i) addPrepareAction(food, robot.stacksOf(input), container);
        else if (count > 0)
            addPrepareAction(food, ComponentList(cookers.begin(), cookers.end()), container);
    }
}

void PrepareBrain::addPrepareAction(int food, const ComponentList& sources, RobotActions& actionList) {
    if (sources.empty()) return;
    // Gives null past the end, so a food with fewer than three sources can still fill the extra
    // information below.
    const auto source = [&](size_t index) { return index < sources.size() ? sources[index] : nullptr; };
    const auto tap = TriggerArea::make(source(0), concat("prepare foods ", food));
    tap->setExInfo(effectiveFlag(food) == ExceptionDic::kAlwaysPrepared ? food : 0, source(1), source(2));
    actionList.push_back(tap);
    addCombinedPrepareAction(food, actionList);
    // Counted as soon as the tap is queued, so the next pass does not order the same portion
    // again; settle takes it off.
    ++foodWillCookCount[food];
}

/// With each portion, what it will be put on is laid out.
void PrepareBrain::addCombinedPrepareAction(int food, RobotActions& actionList) const {
    const auto step = [&](const FoodMan::Ids& ingredients, int, BasicAreaComponent* found) {
        if (found || ingredients.size() < 2 || intOf(ingredients[1]) != food) return found;
        const ComponentList& stacks = robot.stacksOf(intOf(ingredients[0]));
        // Null lets the walk go on to a later formula whose base does have a stack.
        return stacks.empty() ? nullptr : stacks.front();
    };
    if (auto* stack = robot.controller.walkFoodMenuWithComponent<BasicAreaComponent*>(food, step, nullptr))
        actionList.push_back(
            TriggerArea::make(stack, concat("prepare area ", stack->area->areaId, " for foods ", food)));
}

int PrepareBrain::getUsableSlotCount(int food) const {
    const auto traysForDish = [&](bool needEmpty) {
        return countOverPairs(robot, food, [&](int, int dish) { return robot.getTrayCountForFood(dish, needEmpty); });
    };
    // The first kind of place that exists decides, and the kinds are not added up: empty trays for
    // the food, then a dish area, which counts as 1, then empty trays for a dish made with it.
    if (const int trays = robot.getTrayCountForFood(food, true); trays > 0) return trays;
    if (robot.getDishAreaCountForFood(food, true) > 0) return 1;
    if (const int trays = traysForDish(true); trays > 0) return trays;
    const bool goesStraightToGuests =
        robot.getTrayCountForFood(food, false) == 0 && robot.stacksOf(food).empty() && traysForDish(false) == 0;
    // Where no tray or stack could hold the food at all, only the empty cookers limit it: with 2
    // of them, the smaller of 2 and 999 is 2.
    return goesStraightToGuests ? kNoLimit : 0;
}

int PrepareBrain::getCurrentPrepareActionsForFood(int food) const {
    const auto pending = foodWillCookCount.find(food);
    return pending == foodWillCookCount.end() ? 0 : pending->second;
}

/// Never below 0: cookers are also started by themselves, by the player and by the other robot, and a negative count
/// would have this brain tap for cookers that are not there.
void PrepareBrain::settle(int food) {
    if (getCurrentPrepareActionsForFood(food) > 0) --foodWillCookCount[food];
}

}
