#pragma once
#include "game/devtools/robot/customer_data.h"
#include "game/devtools/strategy/robot_order.h"

namespace zr {

class AreaRobot;
class GameFSM;
class Robot2Man;

/// What the customers want, as the strategy robot sees it: follows each order from the moment it is placed until it is
/// served, and knows which tray belongs to it. The orders that it hands out are good until the next `refresh`.
class OrderRobot : public engine::Tracked {
public:
    static constexpr float PATIENCE_NEED_AT_ONCE = 2;  ///< seconds, of a customer or of the level

    explicit OrderRobot(Robot2Man& driver) : robotMan(driver) {}
    void init(const Ref<GameFSM>& level);
    void update(double elapsed, double dtMs);
    void refresh();  ///< finishes what has been served, and frees the trays that have been emptied

    OrderList getOrdersToProcess() const;
    std::vector<int> getOrderFoods();  ///< what to serve first
    OrderList getUrgentOrders() const;
    int getCurCombo() const;
    bool canProvide2() const;  ///< serving now wastes no combo

    void setOrderComponent(Order& order, BasicAreaComponent& component);
    Order* findOrderByComponent(const BasicAreaComponent& component, bool processing, bool done) const;
    static bool isOrderProcessing(const Order& order) { return order.state == OrderProcessState::PROCESSING; }
    static void dropComponent(Order& order);

private:
    void onCustomerBorn() {}
    void onCustomerOrder(const Ref<Customer>& customer);
    void onCustomerLeave(const Ref<Customer>& customer);
    static void finishServed(const CustomerData& record);
    static void release(Order& order);

    OrderList allOrders(const std::function<bool(const Order&)>& test) const;
    OrderList getWillDone(size_t* onTrays = nullptr) const;
    OrderList neededOrders() const;
    int getNeedCount() const { return int(neededOrders().size()); }
    int getDoneNeedCount() const;
    bool isCoinLevel() const;
    bool isHurried(const Customer& customer) const;
    bool isLevelHurried() const;

    Robot2Man& robotMan;
    Ref<GameFSM> fsm;
    AreaRobot* areaRobot = nullptr;
    std::vector<CustomerData> _customerDatas;
};

}
