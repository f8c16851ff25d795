/*
 * Answers the robot's questions from the running level and passes its taps to the board. Foods and
 * formulas come from the menu and the map's configuration, cookers, trays and stacks from the map;
 * the lists are put together afresh at each call, while Robot keeps its own tables of them. Level
 * events go straight to the robot, but frames reach it only while the level is open to robots.
 */
#include "game/devtools/robot/robot_controller.h"

#include "game/config/map_data_config.h"
#include "game/config/table.h"
#include "game/devtools/robot/robot.h"
#include "game/devtools/robot/robot_tap.h"
#include "game/kitchen/areas/dish_area_component.h"
#include "game/kitchen/board/map.h"
#include "game/level/customers/customer.h"
#include "game/level/states/game_fsm.h"

namespace zr {

RobotController::RobotController() = default;
RobotController::~RobotController() = default;

// The level

bool RobotController::isNoThrowMode() const { return game->getLevelConfig()->hasLevelFailType(ELevelFailedType::Drop); }
bool RobotController::isCoinMode() const { return game->getLevelConfig()->passType() == ELevelPassType::Coin; }

const std::vector<int>& RobotController::getCustomerOrders(const Customer& customer) const {
    return customer.getUnprovidedFoodIdList();
}
const std::vector<int>& RobotController::getOrignalCustomerOrders(const Customer& customer) const {
    return customer.getOriginalFoodIdList();
}
float RobotController::getCustomerPatiencePercentage(const Customer& customer) const {
    return customer.getPatiencePercentage();
}

// Foods and formulas

FoodMan& RobotController::menu() const { return *game->foodMan; }

int RobotController::getFormulaOutput(const FoodMan::Ids& formula, int beginIdx, int endIdx) const {
    // getTreeFormula asks for 0 to −1 at the first ingredient and relies on the 0.
    if (endIdx < beginIdx) return 0;  // the menu would read −1 as "up to the last"
    return menu().getCombineOutput(formula, 0, beginIdx, endIdx);
}

// A food comes once for each cook formula that makes it, so the list can hold repeats;
// refreshCookInformation skips them.
std::vector<int> RobotController::getAllProcessedFood() const {
    std::vector<int> foods;
    for (const auto& formula : game->config->mapDataConfig->formulaConfigs)
        if (formula->isCookFormula) foods.push_back(formula->output);
    return foods;
}

// Cook formulas with two or more ingredients are passed over, and the first match in the
// configuration wins.
int RobotController::getCookInputForOutput(int output) const {
    for (const auto& formula : game->config->mapDataConfig->formulaConfigs)
        if (formula->isCookFormula && formula->output == output && formula->ingredients.size() <= 1)
            return formula->ingredients.empty() ? output : intOf(formula->ingredients.front());
    return 0;
}

// The board

CookerList RobotController::getCookAreas() const {
    CookerList all;
    for (const MapSupplyArea* area : game->map->areas)
        all.insert(all.end(), area->cookers().begin(), area->cookers().end());
    return all;
}

ComponentList RobotController::getTrayAreas() const {
    return game->map->findAllComponentsByType(AreaComponentType::TRAY);
}

std::map<int, ComponentList> RobotController::getDishAreaMap() const {
    std::map<int, ComponentList> stacks;
    // The cast relies on the filter for DISH. A food without a stack gets no entry.
    for (BasicAreaComponent* stack : game->map->findAllComponentsByType(AreaComponentType::DISH))
        stacks[static_cast<DishAreaComponent*>(stack)->row().supplyMaterial].push_back(stack);
    return stacks;
}

CookerList RobotController::getCookAreasForOutput(int output) const {
    CookerList cookers = getCookAreas();
    std::erase_if(cookers, [output](const CookAreaComponent* cooker) { return !cooker->isOutput(output); });
    return cookers;
}

int RobotController::getCookOutput(const CookAreaComponent& cooker, int phaseId) {
    // Takes the level from the cooker itself, so `game` changes as a side effect and the methods
    // built on this one cannot be const.
    game = cooker.area->fsm;
    return std::max(cooker.cookContent->getOutputByPhase(phaseId), 0);
}

int RobotController::getCookLastOutput(const CookAreaComponent& cooker) {
    const int output = getCookOutput(cooker, int(cooker.cookContent->phases.size()) - 1);
    return isFoodScorched(output) ? output : 0;
}

// A null dish counts as not full.
bool RobotController::isDishAreaFull(const BasicAreaComponent* dish) const {
    return dish && static_cast<const DishAreaComponent*>(dish)->isFull();
}

int RobotController::getFoodCount(const BasicAreaComponent& dish) const {
    const auto& stack = static_cast<const DishAreaComponent&>(dish);
    // A negative limit stands for no limit, so the stack reports kUnlimited whatever its count.
    return stack.row().limit < 0 ? kUnlimited : stack.count;
}

bool RobotController::isCooking(const CookAreaComponent& cooker) const { return !cooker.area->isIdle(); }

// Looks at the phase before the current one and at all later ones: at phase 2 of a cooker with
// phases 0 to 3 it checks 1, 2 and 3, so a food from phase 0 is no longer found. The food must be
// above 0, because getCookOutput lifts negative outputs to 0.
bool RobotController::isProducing(const CookAreaComponent& cooker, int food) {
    for (int phase = std::max(getCookPhase(cooker) - 1, 0); phase < std::ssize(cooker.cookContent->phases); ++phase)
        if (getCookOutput(cooker, phase) == food) return true;
    return false;
}

// Taps

bool RobotController::triggerArea(BasicAreaComponent* component, const TaskList&, int foodId, BasicAreaComponent* area2,
                                  BasicAreaComponent* area3) {
    return robotTap(*game->map, component, foodId, area2, area3, robot.get());
}

// Reports no result, so ThrowFood counts as started whatever the board makes of it.
void RobotController::triggerAreaForThrow(BasicAreaComponent* component, const TaskList&) {
    game->map->triggerAreaComponent(component, AreaComponentAction::THROW_FOOD, false);
}

// On to the robot

void RobotController::onCustomerBorn(Customer& customer) { robot->onCustomerBorn(customer); }
void RobotController::onCustomerOrder(Customer& customer) { robot->onCustomerOrder(customer); }
void RobotController::onCustomerLeave(Customer& customer) { robot->onCustomerLeave(customer); }
void RobotController::onBeginLevel() { robot->onBeginLevel(); }
void RobotController::update(double dt) {
    if (isOpenToRobots(game)) robot->update(dt);
}

}
