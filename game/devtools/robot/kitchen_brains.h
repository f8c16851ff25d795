#pragma once
#include "game/devtools/robot/robot_actions.h"

// The three brains of the first robot that keep the kitchen moving, whatever is ordered.
namespace zr {

/// The last action that a brain gave each cooker. A cooker gets the next one only when that has finished.
class CookerSlots {
public:
    bool isFree(const BasicAreaComponent* cooker) const;
    void fill(const BasicAreaComponent* cooker, std::shared_ptr<RobotAction> action, RobotActions& container);

private:
    std::unordered_map<const BasicAreaComponent*, std::shared_ptr<RobotAction>> actions_;
};

/// Empties the cookers that hold burnt food, where that does not lose the level.
class ThrowBrain {
public:
    explicit ThrowBrain(Robot& owner) : robot(owner) {}
    void insertAction(RobotActions& container);

private:
    Robot& robot;
    CookerSlots slots_;
};

/// Takes done food to the trays, as much as finds a place.
class CollectBrain {
public:
    explicit CollectBrain(Robot& owner) : robot(owner) {}
    void insertAction(RobotActions& container);
    int getPlaceCount(int food) const;                  ///< trays that would take it now
    int getMenuOutputTrayCountForFood(int food) const;  ///< trays that hold what it is put on

private:
    Robot& robot;
    CookerSlots slots_;
};

/// Fills idle cookers before anybody has ordered.
class PrepareBrain {
public:
    explicit PrepareBrain(Robot& owner) : robot(owner) {}
    void insertAction(RobotActions& container);
    void prepare();  ///< chooses `foodToPrepare`
    void onCookStart(int food) { settle(food); }
    void triggerAreaFailed(int foodId) { settle(foodId); }

    std::map<int, int> foodWillCookCount;  ///< taps that have neither started a cooker nor failed yet
    std::vector<int> foodToPrepare;

private:
    int effectiveFlag(int food);
    int getCurrentPrepareActionsForFood(int food) const;
    int getUsableSlotCount(int food) const;
    void addPrepareAction(int food, const ComponentList& sources, RobotActions& actionList);
    void addCombinedPrepareAction(int food, RobotActions& actionList) const;
    void settle(int food);

    Robot& robot;
};

}
