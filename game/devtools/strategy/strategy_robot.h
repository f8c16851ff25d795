#pragma once
#include <optional>

#include "game/devtools/strategy/robot_order.h"

namespace zr {

class AreaRobot;
class ClickRobot;
class GameFSM;
class OrderRobot;
class Robot2Man;

/// Decides the strategy robot's next tap. The first of these that can be done wins: serve an urgent order, save a food
/// from burning, throw a burnt one away, start a cooker, add to an order's tray, collect a done food, serve.
class StrategyRobot {
public:
    /// One thing that the robot could do.
    struct NextAction {
        MapSupplyArea* area = nullptr;      ///< what it is about
        MapSupplyArea* click = nullptr;     ///< what is tapped
        std::string trigger, real, action;  ///< names for whoever debugs: of the decision, the tap and the step
        int cost = 0;                       ///< among the steps for urgent orders the cheapest wins
        Callback preCallback;               ///< moves orders between trays, just before the tap
        bool isThrow = false;               ///< throws the food of `component` away instead
        /// Of a cooker: places that would take its food now, portions under way, portions of one run, all places.
        int need = 0, done = 0, cook = 0, total = 0;
        Order* order = nullptr;
        Ref<Customer> customer;
        int count = 0;   ///< portions to collect
        float left = 0;  ///< seconds until they burn
        int index = 0;   ///< place among the foods to serve
        BasicAreaComponent* component = nullptr;
    };
    using Choice = std::optional<NextAction>;

    explicit StrategyRobot(Robot2Man& driver) : robotMan(driver) {}
    void init(const Ref<GameFSM>& level);
    void update(double elapsed, double dtMs);
    Choice getNextAction();
    void doAction(const NextAction& action);
    MapSupplyArea* findWastedArea() const { return nullptr; }

    int cd = 300;  ///< milliseconds between two actions

private:
    using Tray = BasicAreaComponent;

    int getCD() const;
    bool mayThrow() const;
    static NextAction tapOn(MapSupplyArea* area, std::string label = "");

    Choice getHurryProvideAction();
    Choice getHurryCollectAction();
    Choice getThrowAction() const;
    Choice getPrepareAction(int food) const;  // 0: any
    Choice getMakeAction();
    Choice getCollectAction() const;
    Choice getProvideAction();

    // Steps for one order ("strategy_order_steps.cpp")
    Choice _getMakeStep(Order& order);
    Choice getBaseStep(Order& order);
    Choice getMakeOrderAction(Order& order, bool onlyMake, const std::string& caller);
    Choice getSwitchStep(Order& order, const MakeCheck& check);
    Choice getUnblockStep(Order& order, const MakeCheck& check);
    Choice getStealStep(Order& order, Tray& target);
    Choice getLackStep(const Order& order, const MakeCheck& check) const;
    Choice getProvideOrderStep(const Tray& tray) const;
    Choice getThrowStep(Tray& tray);
    Choice makeOn(const Order& order, Tray& tray, std::string label, int cost, Callback before) const;

    // Moving orders between trays ("strategy_trays.cpp"). A check logs what should not have been asked.
    Order* orderOn(const Tray& tray) const;
    bool canContinueOn(const Order& order, const Tray& tray) const;
    void allocOwn(Order& order, Tray& tray);  // unless it has one
    bool canSwitchOrderComponents(const Order& order, const Tray* mine, const Tray& target, bool mustEqual) const;
    void switchOrderComponents(Order& order, Tray& target);
    bool canSwitchOrderToFreeComponent(const Order& order, const Tray& mine, const Tray& target) const;
    void switchOrderToFreeComponent(Order& order, Tray& mine, Tray& target);
    bool canReallocArea(const Order& order, const Tray& tray) const;
    void reallocArea(Order& order, Tray& tray);
    bool canRobArea(const Order& order, const Tray& tray) const;
    void robArea(Order& order, Tray& tray);
    bool canStealArea(const Order& order, const Tray& tray) const;
    void stealArea(Order& order, Tray& tray);

    Robot2Man& robotMan;
    Ref<GameFSM> fsm;
    AreaRobot* areaRobot = nullptr;
    ClickRobot* clickRobot = nullptr;
    OrderRobot* orderRobot = nullptr;
    double _cd = 0;
    bool _work = false;
};

}
