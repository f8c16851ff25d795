#pragma once
#include "game/devtools/robot/robot_actions.h"
#include "game/kitchen/areas/cook_area_component.h"
#include "game/kitchen/foods/food_man.h"

namespace zr {

class Customer;
class GameFSM;

using CookerList = std::vector<CookAreaComponent*>;

/// All that the first robot sees of the running level, and its two ways to touch it.
class RobotController {
public:
    static constexpr int kUnlimited = 9999;

    std::unique_ptr<Robot> robot;
    Ref<GameFSM> game;

    RobotController();
    ~RobotController();

    // The level
    bool isNoThrowMode() const;
    bool isCoinMode() const;
    const std::vector<int>& getCustomerOrders(const Customer& customer) const;
    const std::vector<int>& getOrignalCustomerOrders(const Customer& customer) const;
    float getCustomerPatiencePercentage(const Customer& customer) const;

    // Foods and formulas
    FoodConfig* getFood(int food) const { return menu().foods.find(food); }
    bool isFoodScorched(int food) const { return menu().isFoodScorched(food); }
    bool isFoodDirectToCustomer(int food) const { return menu().canServeCustomer(food); }
    const FoodMan::Ids& getFoodFormula(int food) const { return menu().getCombineFormulaForOutput(food); }
    int getFormulaOutput(const FoodMan::Ids& formula, int beginIdx, int endIdx) const;
    std::vector<int> getAllProcessedFood() const;
    int getCookInputForOutput(int output) const;  ///< the food itself when it needs none; 0 when it is not cooked

    /// Hands `cb(ingredients, output, data)` every self-applying formula that uses the food; returns the last `data`.
    template <class Data, class Step>
    Data walkFoodMenuWithComponent(int food, Step cb, Data data) const {
        const std::string id = engine::toText(food);
        for (const auto& [key, formula] : menu().formulas)
            if (formula.autoApply && std::ranges::count(formula.ingredients, id) > 0)
                data = cb(formula.ingredients, formula.output, data);
        return data;
    }

    // The board
    CookerList getCookAreas() const;
    ComponentList getTrayAreas() const;
    std::map<int, ComponentList> getDishAreaMap() const;
    CookerList getCookAreasForOutput(int output) const;
    int getCookOutput(const CookAreaComponent& cooker, int phaseId);
    int getCookPhase(const CookAreaComponent& cooker) const { return cooker.cookContent->currentPhaseId; }
    int getCookLastOutput(const CookAreaComponent& cooker);  ///< only a burnt one
    int getCurrentCookOutput(const BasicAreaComponent& component) const { return component.currentOutput(); }
    int getTrayFood(const BasicAreaComponent& component, bool /*includeReserve*/ = false) const {
        return component.currentOutput();
    }
    bool canFoodSentToTray(int food, const BasicAreaComponent& tray) const { return tray.canAcceptFood(food); }
    bool canFoodInTray(int food, const BasicAreaComponent& tray) const { return tray.canPlaceFood(food, false); }
    bool isDishAreaFull(const BasicAreaComponent* dish) const;
    int getFoodCount(const BasicAreaComponent& dish) const;
    bool isCooking(const CookAreaComponent& cooker) const;
    bool isProducing(const CookAreaComponent& cooker, int food);

    // Taps
    /// Never throws food away. `area2` and `area3` are offered only with a `foodId`.
    bool triggerArea(BasicAreaComponent* component, const TaskList& tasksToWait, int foodId, BasicAreaComponent* area2,
                     BasicAreaComponent* area3);
    void triggerAreaForThrow(BasicAreaComponent* component, const TaskList& tasksToWait);

    // On to the robot
    void onCustomerBorn(Customer& customer);
    void onCustomerOrder(Customer& customer);
    void onCustomerLeave(Customer& customer);
    void onBeginLevel();
    void onEndLevel() {}
    void update(double dt);

private:
    FoodMan& menu() const;
};

}
