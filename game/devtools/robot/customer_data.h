#pragma once
#include <set>

#include "game/prelude.h"

namespace zr {

class Customer;
struct Order;

/// What a robot remembers of one customer, or of one food that a customer has ordered.
struct CustomerData {
    int customerId = 0;  ///< in the order of arrival
    Ref<Customer> customer;
    std::vector<int> foodList;  ///< the order as it was first placed
    int food = 0;
    std::vector<std::shared_ptr<Order>> orders;  ///< of the strategy robot
    std::set<std::string> customerData;          ///< marks the foods that have been put on for this customer
};

}
