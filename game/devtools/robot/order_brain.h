#pragma once
#include "game/devtools/robot/customer_data.h"
#include "game/devtools/robot/robot.h"

namespace zr {

/// Plans the taps that bring ordered food to the customers. Orders wait in a pool and are released by patience, in
/// coin levels in batches for the sake of combos. A released order is served from where its food lies ready, else
/// built on a tray, else put into a cooker.
class OrderBrain {
public:
    explicit OrderBrain(Robot& owner);

    void onCustomerBorn(Customer& customer);
    void onCustomerOrder(Customer& customer);
    void onCustomerLeave(Customer& customer);
    void insertAction(RobotActions& actions, double dt);
    void onCookFinish(int food, CookAreaComponent& cooker);
    void pullOrders(double dt);

    std::vector<CustomerData> orderPool, ordersToProcess;  ///< one record for each ordered food

    // The first place where a food lies ready; null for none
    BasicAreaComponent* getDishAvailableArea(int food) const;
    BasicAreaComponent* getCookAvailableArea(int food) const;
    BasicAreaComponent* getTrayDishAvailableArea(int food) const;
    BasicAreaComponent* getEmptyTrayForCombineFood(int food) const;

    // Each plans one order, which is known by its `key`; false when it cannot.
    bool tryTriggerFood(int food, RobotActions& actions, const CustomerData& guest, const std::string& key);
    bool tryTriggerFoodInTray(int food, RobotActions& actions, const CustomerData& guest, const std::string& key);
    bool tryTriggerFoodInCooker(int food, RobotActions& actions, const CustomerData& guest, const std::string& key);
    bool tryTriggerFoodInDishArea(int food, RobotActions& actions, const CustomerData& guest, const std::string& key);
    bool tryCombineFoodInTray(int food, RobotActions& actions, const CustomerData& guest, const std::string& key);
    bool tryMakeCookedFood(int food, RobotActions& actions, const CustomerData& guest, const std::string& key);
    /// Whether the tree can be built now; with a `container` its taps go there.
    bool fillFoodFormulaAction(int food, const std::vector<CachedFormula>& tree, RobotActions* container) const;

    // Foods that are cooked on demand; their taps are made at once
    void refreshCookNoPrepareFood();
    void tryCookNoPrepareFood(int food, CustomerData& guest, const std::string& workKey);
    void tryCollectNoPrepareFood(int food, CookAreaComponent& cooker);
    bool tryGiveFoodToCustomer(int food);
    int getMenuOutputTrayCountForFood(int food) const;

private:
    void initFoodGroup();
    static std::string generateFoodKey(int food, const CustomerData& guest);
    const CustomerData* findRecord(const Ref<Customer>& customer) const;
    void dropFinishedActions();
    void plan(const std::shared_ptr<RobotAction>& action, RobotActions& actions, const std::string& key);
    void performNow(RobotAction& action);
    void buildAndServeNow(int dish);
    int findTopping(int food) const;  // what one tap on a stack would complete it with; 0: nothing
    bool isCookedOnDemand(int food) const;
    std::vector<int> recipeOf(int food) const;  // the food itself when it has none

    Robot& robot;
    RobotController& view_;
    int customerIdSeed = 0;
    std::set<int> kestelMergeFoodMap;               // of these foods only one order is worked on at a time
    std::vector<Ref<Customer>> customersToProcess;  // present; this and the next in the order of arrival
    std::vector<CustomerData> totalCustomers;
    std::map<std::string, RobotActions> foodAction, combineAction;
    RobotActions cookerWaitAction;  // taps that send an input to a cooker
    double orderPoolTimer = 0;
};

}
