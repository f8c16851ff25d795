#pragma once
#include "game/kitchen/areas/basic_area_component.h"

namespace zr {

class Customer;

enum class OrderProcessState {
    RECOGNIZING = 0,  ///< the robot has not noticed it yet
    WAITING = 1,
    PROCESSING = 2,  ///< its tray is being filled
    DONE = 3,        ///< its food is ready
    FINISH = 4,      ///< served
};

/// One ordered food, as the strategy robot follows it.
struct Order {
    int origin = 0, seen = 0;  ///< the food as ordered, and as the robot has recognised it
    double delay = 0;          ///< milliseconds until it is recognised
    OrderProcessState state = OrderProcessState::WAITING;
    Ref<Customer> customer;
    Ref<BasicAreaComponent> component;  ///< where its food comes together, or lies
    bool _mark = false;                 ///< matched with a served food, during a refresh

    bool isOpen() const { return state != OrderProcessState::RECOGNIZING && state != OrderProcessState::FINISH; }
    float patience() const;
};
using OrderList = std::vector<Order*>;

/// Whether one tap would bring an order's tray closer to its food, and why not.
struct MakeCheck {
    bool result = false;
    MapSupplyArea* area = nullptr;            ///< to tap
    BasicAreaComponent* component = nullptr;  ///< the tray that was asked about
    BasicAreaComponent* block = nullptr;      ///< another tray, which would get the ingredient
    std::string lack;                         ///< the first missing ingredient, when no stack offers any
    bool noneValid = false;                   ///< no tray fits the order
    BasicAreaComponent* target = nullptr;     ///< then: the first producer of its food
};

}
