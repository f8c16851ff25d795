#pragma once
#include <string>

namespace zr {

/// How one run of a level ended, and what it pays.
struct LevelResult {
    int totalScore = 0;  ///< the pass count reached
    int comboScore = 0;  ///< coins earned by combos
    std::string levelId;
    bool isSuccess = false;
    bool isTriggerFailedType = false;  ///< a fail rule fired
    int needScore = 0;
    int rewardCoins = 0, rewardDiamond = 0, rewardFragment = 0;
    bool isPerfect = false;
};

}
