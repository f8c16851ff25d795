#pragma once
#include <cstdint>
#include <string>
#include <vector>

namespace zr {

struct PiggyBankConfigTemplate;

/// A bank as its schedule describes it. Times are UTC seconds.
struct piggyBankServerConfig {
    std::string eId;  ///< key of its event row; may be empty
    int localId = 0;
    std::string instanceId;
    int64_t begin = 0, end = 0;
    int duration = 0;
};

/// The running bank: its window and its design row.
struct piggyBankConfig {
    using List = std::vector<std::string>;  ///< a whole number for each bank level

    std::string instanceId, uiRes;
    int id = 0;
    bool open = false;
    int64_t unlockStartTime = 0, unlockEndTime = 0;
    int duration = 0;
    int pinkLevelValid = 0;  ///< replays count too
    int pushStrategy = 0;    ///< 1: the bank level follows the largest purchase, else all that was paid
    int maxBuyCount = 0;     ///< -1 for no limit
    int baseFactor = 0, limitFactor = 0;
    List bonusDiamond, shopItemId, iapLevel, Base, limit;

    void unmarshal(const PiggyBankConfigTemplate& row);
    static List parseList(const std::string& text);  ///< "[1,2]"; empty when it is malformed

    /// What a win worth `winGems` adds to `stored`. The win that passes the base stops just behind it.
    int gemsForWin(int winGems, int stored, int base, int ceiling) const;
};

}
