#pragma once
#include "game/devtools/robot/exception_dic.h"
#include "game/devtools/robot/robot_controller.h"

namespace zr {

class CollectBrain;
class OrderBrain;
class PrepareBrain;
class ThrowBrain;

/// A node of a recipe tree: an ingredient, and what it is made of.
struct CachedFormula {
    int name = 0;
    std::vector<CachedFormula> children;
};

/// The first robot. Ten times a second it asks its brains for taps (throw, prepare, collect, order; the first that has
/// any wins), and it performs them one after another. It also keeps the tables of the kitchen that they all read.
class Robot {
public:
    explicit Robot(RobotController& view);
    ~Robot();

    RobotController& controller;
    float actionDelayMin = 0, actionDelayMax = 0;  ///< seconds before an action starts
    double thinkDelay = 0;
    ExceptionDic exceptionDic;
    RobotActions tempActionList, actionList;
    std::map<int, RobotActions> actionWaitingForCookFood;  ///< oldest first
    // Made anew for each level
    std::unique_ptr<OrderBrain> orderBrain;
    std::unique_ptr<PrepareBrain> prepareBrain;
    std::unique_ptr<CollectBrain> collectBrain;
    std::unique_ptr<ThrowBrain> throwBrain;

    // The scheduler ("robot.cpp")
    void update(double dt);  ///< seconds
    void onBeginLevel();
    void onEndLevel() {}
    void setActionDelay(float min, float max);
    float getActionDelay() const;  ///< drawn anew each time
    void onCookStart(int food);
    void onCookFinish(int food, CookAreaComponent& cooker);
    std::shared_ptr<WaitAction> waitingForFoodToCook(int food);
    void triggerAreaFailed(int foodId);
    void onCustomerBorn(Customer& customer);
    void onCustomerOrder(Customer& customer);
    void onCustomerLeave(Customer& customer);

    // The kitchen ("robot_kitchen.cpp"); the maps go by food id
    CookerList cookAreas;
    ComponentList trayAreas;
    std::map<int, ComponentList> dishAreaMap, cookOutputTrays;
    std::vector<int> allCookInputs, allCookOutputs;
    std::map<int, int> cookOutputToInputMap, cookInputToOutputsMap;
    std::map<int, CookerList> cookOutputCookAreasMap;
    std::map<int, std::vector<CachedFormula>> cachedFormula;

    void refreshCookInformation();
    const ComponentList& stacksOf(int food) const;
    const CookerList& cookersOf(int food) const;
    /// An int, or a `merge1` of the table "mergeFood"; none without an entry.
    engine::Any getExceptionConfig(std::string_view key, int subKey) const;
    int getTrayCountForFood(int food, bool needEmpty) const;
    int getAcceptTrayCountForFood(int food) const;
    int getTrayCountContainsFood(int food) const;
    int getDishAreaCountForFood(int food, bool needEmpty) const;  ///< that are not full
    int getEmptyCookerCountForOutput(int food) const;
    int getCookerCountCookingFood(int food) const;
    int getEmptyCookerProduceFoodAsLastOutput(int food) const;
    /// [A, B, C], of which A and B make D, becomes [D(A, B), C].
    const std::vector<CachedFormula>& getTreeFormula(int food);

private:
    void stepStartedActions(double dt);
    void think(double dt);
    const RobotActions& createActionForCurrent(double dt);
    void startDueActions(double dt);
};

}
