#pragma once
#include <vector>

#include "game/config/rewards.h"

namespace zr {

/// The goods of a reward text of activities and daily tasks.
class ActivityReward {
public:
    std::vector<Reward> rewards;
    void unmarshal(const std::string& rewardStr);  ///< appends those of "101,5#1,2"
};

}
