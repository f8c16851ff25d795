/*
 * Turns customers' orders into taps. New orders gather in a pool, are released in batches sorted
 * by patience, and are then tried on each pass: serve what is ready, else combine it on a tray,
 * else cook it. Pending actions are filed under a key of food and customer, and a filled list
 * keeps an order from being planned twice. Foods cooked on demand take a shorter way: they are put
 * on when ordered, and when done they are collected, combined and served at once, outside the
 * action list.
 */
#include "game/devtools/robot/order_brain.h"

#include "game/config/map_data_config.h"
#include "game/config/table.h"
#include "game/config/tables/kitchen.h"
#include "game/devtools/robot/kitchen_brains.h"
#include "game/devtools/robot/robot_search.h"
#include "game/level/customers/customer.h"
#include "game/level/states/game_fsm.h"

namespace zr {

using engine::concat;
using namespace robotSearch;

namespace {
constexpr double kPoolSeconds = 20;
constexpr float kLeastPatienceToHold = 0.3f;
constexpr size_t kBatch = 5;  // orders

// Yields the size of the list when the component is not in it.
int positionOf(const auto& components, const BasicAreaComponent* component) {
    return int(std::ranges::find(components, component) - components.begin());
}
}

OrderBrain::OrderBrain(Robot& owner) : robot(owner), view_(owner.controller) { initFoodGroup(); }

void OrderBrain::initFoodGroup() {
    // Only whether the row has merge foods matters here; the rule for such orders is applied in
    // pullOrders.
    for (const FoodGroupConfigTemplate* row : view_.game->config->mapDataConfig->foodGroup)
        if (!row->kestelMergeFood.empty()) kestelMergeFoodMap.insert(row->id);
}

// Customers

void OrderBrain::onCustomerBorn(Customer& customer) {
    totalCustomers.push_back({.customerId = customerIdSeed++, .customer = &customer});
    customersToProcess.emplace_back(&customer);
}

void OrderBrain::onCustomerOrder(Customer& customer) {
    if (!findRecord(&customer)) onCustomerBorn(customer);  // was already walking in when the robot was switched on
    for (const int food : view_.getCustomerOrders(customer)) orderPool.push_back({.customer = &customer, .food = food});
}

void OrderBrain::onCustomerLeave(Customer& customer) {
    // The record in totalCustomers stays, so the numbers given to other customers do not shift.
    std::erase(customersToProcess, &customer);
    for (auto* orders : {&ordersToProcess, &orderPool})
        std::erase_if(*orders, [&](const CustomerData& order) { return order.customer == &customer; });
}

const CustomerData* OrderBrain::findRecord(const Ref<Customer>& customer) const {
    const auto found = std::ranges::find(totalCustomers, customer, &CustomerData::customer);
    // An empty reference would match a record whose own reference is empty, so it is refused.
    return customer && found != totalCustomers.end() ? &*found : nullptr;
}

std::string OrderBrain::generateFoodKey(int food, const CustomerData& guest) {
    // Food 1423 for customer 2 gives "3423". Two portions of one food for the same customer share
    // a key, and so one list of pending actions.
    return engine::toText(food + guest.customerId * 1000);
}

// Thinking

void OrderBrain::insertAction(RobotActions& actions, double dt) {
    refreshCookNoPrepareFood();
    // Has to come before the loop, which takes a list that is not empty as work in progress.
    dropFinishedActions();
    pullOrders(dt);
    for (const CustomerData& order : ordersToProcess) {
        const CustomerData* guest = findRecord(order.customer);
        // Serving does not take an order out of the list. It is passed over here once the customer
        // no longer asks for the food.
        if (!guest || !has(view_.getCustomerOrders(*order.customer), order.food)) continue;
        const std::string key = generateFoodKey(order.food, *guest);
        if (!foodAction[key].empty()) continue;
        if (tryTriggerFood(order.food, actions, *guest, key)) continue;
        if (!tryCombineFoodInTray(order.food, actions, *guest, key))
            tryMakeCookedFood(order.food, actions, *guest, key);
    }
}

void OrderBrain::dropFinishedActions() {
    const auto isFinished = [](const auto& action) { return action->isFinished(); };
    std::erase_if(cookerWaitAction, isFinished);
    for (auto* lists : {&foodAction, &combineAction})
        for (auto& [key, list] : *lists) std::erase_if(list, isFinished);
}

void OrderBrain::pullOrders(double dt) {
    if (orderPool.empty()) return;
    if (orderPoolTimer <= 0) orderPoolTimer = kPoolSeconds;
    orderPoolTimer -= dt;
    const auto patience = [this](const CustomerData& order) {
        // An order without a customer counts as 0, which sorts it to the front and ends the
        // waiting below.
        return order.customer ? view_.getCustomerPatiencePercentage(*order.customer) : 0;
    };
    // Least patience first; orders with equal patience keep their order in the pool.
    std::ranges::stable_sort(orderPool, {}, patience);
    // In coin mode 3 orders with patience of 0.6 or more are held until the timer runs out. A
    // fifth order, or one whose patience falls below 0.3, releases the batch at once. Outside coin
    // mode nothing is held.
    const bool canWait = patience(orderPool.front()) >= kLeastPatienceToHold && orderPool.size() < kBatch;
    if (view_.isCoinMode() && canWait && orderPoolTimer > 0) return;

    const auto isMergeFood = [this](const CustomerData& order) { return kestelMergeFoodMap.contains(order.food); };
    for (size_t i = 0; i < kBatch && !orderPool.empty(); ++i) {
        CustomerData order = std::move(orderPool.front());
        orderPool.erase(orderPool.begin());
        // A merge food goes back to the end of the pool while another is in process. That still
        // uses up one of the five turns, so the loop ends even when such orders are all that is
        // left.
        const bool hasToWait = isMergeFood(order) && std::ranges::any_of(ordersToProcess, isMergeFood);
        (hasToWait ? orderPool : ordersToProcess).push_back(std::move(order));
    }
    orderPoolTimer = kPoolSeconds;
}

// Where a food lies ready

BasicAreaComponent* OrderBrain::getDishAvailableArea(int food) const {
    // Any count other than 0 passes as available, a negative one included.
    return firstOf(robot.stacksOf(food), [&](const auto& stack) { return view_.getFoodCount(stack) != 0; });
}

BasicAreaComponent* OrderBrain::getCookAvailableArea(int food) const {
    return firstOf(robot.cookAreas, [&](const auto& cooker) { return view_.getCurrentCookOutput(cooker) == food; });
}

BasicAreaComponent* OrderBrain::getTrayDishAvailableArea(int food) const {
    return firstOf(robot.trayAreas, [&](const auto& tray) { return view_.getTrayFood(tray) == food; });
}

BasicAreaComponent* OrderBrain::getEmptyTrayForCombineFood(int food) const {
    // A tray food of 0 or less means that the tray is empty.
    return firstOf(robot.trayAreas,
                   [&](const auto& tray) { return view_.getTrayFood(tray) <= 0 && view_.canFoodInTray(food, tray); });
}

// Serving

void OrderBrain::plan(const std::shared_ptr<RobotAction>& action, RobotActions& actions, const std::string& key) {
    // The same object goes into both lists, so when the robot finishes it, dropFinishedActions can
    // free the key.
    foodAction[key].push_back(action);
    actions.push_back(action);
}

bool OrderBrain::tryTriggerFood(int food, RobotActions& actions, const CustomerData& guest, const std::string& key) {
    return tryTriggerFoodInTray(food, actions, guest, key) || tryTriggerFoodInCooker(food, actions, guest, key) ||
           tryTriggerFoodInDishArea(food, actions, guest, key);
}

bool OrderBrain::tryTriggerFoodInTray(int food, RobotActions& actions, const CustomerData& guest,
                                      const std::string& key) {
    BasicAreaComponent* tray = getTrayDishAvailableArea(food);
    if (!tray) return false;
    const std::string text = concat("click tray ", positionOf(robot.trayAreas, tray), " give foods ", food,
                                    " to customer ", guest.customerId);
    plan(TriggerArea::make(tray, text), actions, key);
    return true;
}

bool OrderBrain::tryTriggerFoodInCooker(int food, RobotActions& actions, const CustomerData& guest,
                                        const std::string& key) {
    const CookerList& cookers = robot.cookersOf(food);
    BasicAreaComponent* cooker = firstOf(cookers, [&](const auto& c) { return view_.getCurrentCookOutput(c) == food; });
    // Done food is served from the cooker only if it may go directly to a customer; otherwise the
    // dish stacks are tried next.
    if (!cooker || !view_.isFoodDirectToCustomer(food)) return false;
    const std::string text =
        concat("click cooker ", positionOf(cookers, cooker), " give foods ", food, " to customer ", guest.customerId);
    plan(TriggerArea::make(cooker, text), actions, key);
    return true;
}

bool OrderBrain::tryTriggerFoodInDishArea(int food, RobotActions& actions, const CustomerData& guest,
                                          const std::string& key) {
    BasicAreaComponent* stack = getDishAvailableArea(food);
    if (!stack) return false;
    plan(TriggerArea::make(stack, concat("click dish ", food, " give to customer ", guest.customerId)), actions, key);
    return true;
}

// Making

bool OrderBrain::tryCombineFoodInTray(int food, RobotActions& actions, const CustomerData&, const std::string& key) {
    RobotActions& taps = combineAction[key];
    const std::vector<CachedFormula>& tree = robot.getTreeFormula(food);
    // Taps from an earlier pass are still pending, so the dish is not begun a second time.
    if (!taps.empty()) return false;
    // The first run passes no list and just checks that the dish can be built; the second records
    // the taps. Without the check, a dish that fails halfway would leave taps for its first parts
    // behind.
    if (fillFoodFormulaAction(food, tree, nullptr))
        fillFoodFormulaAction(food, tree, &taps);
    else if (const int topping = findTopping(food))
        taps.push_back(TriggerArea::make(getDishAvailableArea(topping), concat("click ", topping, " for foods")));
    else
        return false;
    actions.insert(actions.end(), taps.begin(), taps.end());
    // With taps A, B and C, the group of A becomes B and C. The check for empty is needed because
    // begin() + 1 would otherwise run past the end.
    if (!taps.empty()) taps.front()->failGroup.assign(taps.begin() + 1, taps.end());
    return true;
}

/// A recipe tree knows one order of the ingredients, and the collect brain may have begun another: the tree wants the
/// lettuce before the patty, but the patty is on the bun as soon as it is done.
int OrderBrain::findTopping(int food) const {
    for (const int part : recipeOf(food)) {
        const auto* tray = firstOf(robot.trayAreas, [&](const auto& t) { return view_.canFoodSentToTray(part, t); });
        if (!tray || !getDishAvailableArea(part)) continue;
        // What lies on the tray and the new part are looked up together: with 10 on the tray and
        // 20 as the part, 20 is returned only if the two give the wanted food.
        const FoodMan::Ids together{engine::toText(view_.getTrayFood(*tray)), engine::toText(part)};
        if (view_.getFormulaOutput(together, 0, 1) == food) return part;
    }
    // No part fits; the caller takes 0 as none.
    return 0;
}

bool OrderBrain::fillFoodFormulaAction(int food, const std::vector<CachedFormula>& tree,
                                       RobotActions* container) const {
    // A food without a recipe cannot be built from parts, so the checking run, which has no list,
    // gets false here.
    if (tree.empty()) return container && !container->empty();
    const auto sourceOf = [this](const CachedFormula& node) {
        if (BasicAreaComponent* stack = getDishAvailableArea(node.name)) return stack;
        if (BasicAreaComponent* cooker = getCookAvailableArea(node.name)) return cooker;
        return getTrayDishAvailableArea(node.name);
    };
    // The dish needs somewhere to grow: an empty tray that takes it, or a part that already lies
    // on a tray.
    bool hasTray = getEmptyTrayForCombineFood(food) != nullptr;
    for (const CachedFormula& node : tree) {
        const BasicAreaComponent* source = sourceOf(node);
        // A part that lies nowhere is acceptable if it can be built in turn, which is checked down
        // its own branch of the tree.
        if (!source && !fillFoodFormulaAction(node.name, node.children, nullptr)) return false;
        hasTray |= source && source->type == AreaComponentType::TRAY;
    }
    // The checking run ends here with its answer, before anything is recorded.
    if (!hasTray || !container) return hasTray;

    for (const CachedFormula& node : tree) {
        BasicAreaComponent* source = sourceOf(node);
        if (!source && !fillFoodFormulaAction(node.name, node.children, container)) return false;
        // A part on a tray is already where the dish is put together and needs no tap. The other
        // taps follow the order of the tree, with a missing part's own taps in its place.
        if (source && source->type != AreaComponentType::TRAY)
            container->push_back(TriggerArea::make(source, concat("click ", node.name, " for foods")));
    }
    return true;
}

bool OrderBrain::tryMakeCookedFood(int food, RobotActions& actions, const CustomerData& guest, const std::string& key) {
    if (!view_.getFood(food) || isCookedOnDemand(food)) return false;
    const int input = view_.getCookInputForOutput(food);
    // Taps that still wait for a cooker count as if they had taken one: with 2 empty cookers and 2
    // such taps, nothing more is started. A food that is its own input has nothing separate to put
    // on.
    if (input == food || robot.getEmptyCookerCountForOutput(food) <= std::ssize(cookerWaitAction)) return false;
    // The input is not at hand, so it is built first, under the key of the dish; cooking it is
    // left to a later pass.
    if (!tryTriggerFood(input, actions, guest, key)) return tryCombineFoodInTray(input, actions, guest, key);
    // The last action is the tap that tryTriggerFood has just planned. It has to be taken before
    // the next line appends the waiting action, which also keeps the key filled.
    cookerWaitAction.push_back(actions.back());
    plan(robot.waitingForFoodToCook(food), actions, key);
    return true;
}

// Foods that are cooked on demand

bool OrderBrain::isCookedOnDemand(int food) const {
    const FoodConfig* row = view_.getFood(food);
    return row && row->noRobotPrepare == ExceptionDic::kCookOnDemand;
}

std::vector<int> OrderBrain::recipeOf(int food) const {
    std::vector<int> recipe;
    for (const std::string& ingredient : view_.getFoodFormula(food)) recipe.push_back(intOf(ingredient));
    // A food without a formula is its own single part, so callers can treat plain foods and dishes
    // alike.
    return recipe.empty() ? std::vector{food} : recipe;
}

// Carries the action out within this call instead of queueing it, so the next step can build on
// its result. It is bound to the robot before it starts.
void OrderBrain::performNow(RobotAction& action) {
    action.bind(&robot);
    action.start();
    action.forceFinish();
}

void OrderBrain::refreshCookNoPrepareFood() {
    for (CustomerData& guest : totalCustomers) {
        if (!guest.customer) continue;
        // Filled once and then kept, so the positions used in the keys below stay the same while
        // the customer is being served.
        if (guest.foodList.empty()) guest.foodList = view_.getOrignalCustomerOrders(*guest.customer);
        // The position tells equal foods apart: food 20 ordered twice by customer 1 gives "1020_0"
        // and "1020_1", so both portions are cooked.
        for (size_t i = 0; i < guest.foodList.size(); ++i)
            tryCookNoPrepareFood(guest.foodList[i], guest, concat(generateFoodKey(guest.foodList[i], guest), "_", i));
    }
}

void OrderBrain::tryCookNoPrepareFood(int food, CustomerData& guest, const std::string& workKey) {
    for (const int part : recipeOf(food)) {
        if (!isCookedOnDemand(part)) continue;
        // The part's name is in the marker because one dish may have several parts that are cooked
        // on demand.
        const std::string marker = concat("cookNoPreparedFood_", workKey, "_", view_.getFood(part)->name);
        const int input = view_.getCookInputForOutput(part);
        if (guest.customerData.contains(marker) || input == part || robot.getEmptyCookerCountForOutput(part) == 0)
            continue;
        if (BasicAreaComponent* stack = getDishAvailableArea(input)) {
            performNow(*TriggerArea::make(stack, ""));
            // Set only after the tap, so a portion that found no empty cooker or no input is tried
            // again on the next pass.
            guest.customerData.insert(marker);
        }
    }
}

void OrderBrain::onCookFinish(int food, CookAreaComponent& cooker) {
    if (!isCookedOnDemand(food)) return;
    // Collecting comes first, so that the food can already lie on a tray when the dishes are
    // looked at.
    tryCollectNoPrepareFood(food, cooker);
    for (const Ref<Customer>& customer : customersToProcess) {
        if (!customer) continue;
        const std::vector<int> dishes = view_.getCustomerOrders(*customer);  // a copy: serving shortens the list
        for (const int dish : dishes)
            if (has(recipeOf(dish), food) && !tryGiveFoodToCustomer(dish)) buildAndServeNow(dish);
    }
}

void OrderBrain::buildAndServeNow(int dish) {
    const std::vector<CachedFormula>& tree = robot.getTreeFormula(dish);
    // Checked before the first tap, because these taps take effect at once and a half-built dish
    // would stay on the tray.
    if (!fillFoodFormulaAction(dish, tree, nullptr)) return;
    RobotActions taps;
    fillFoodFormulaAction(dish, tree, &taps);
    for (const auto& tap : taps) performNow(*tap);
    tryGiveFoodToCustomer(dish);
}

void OrderBrain::tryCollectNoPrepareFood(int food, CookAreaComponent& cooker) {
    // Without a place the food stays on the cooker.
    if (robot.collectBrain->getPlaceCount(food) > 0)
        performNow(*TriggerArea::make(&cooker, concat("collect cooked foods ", food)));
}

bool OrderBrain::tryGiveFoodToCustomer(int food) {
    BasicAreaComponent* tray = getTrayDishAvailableArea(food);
    if (!tray) return false;
    performNow(*TriggerArea::make(
        tray, concat("click tray ", positionOf(robot.trayAreas, tray), " give foods ", food, " to customer ")));
    // True says that a tray with the food was tapped, not that a certain customer was served.
    return true;
}

int OrderBrain::getMenuOutputTrayCountForFood(int food) const {
    return robot.collectBrain->getMenuOutputTrayCountForFood(food);
}

}
