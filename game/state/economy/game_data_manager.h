#pragma once
#include "game/config/item_types.h"
#include "game/prelude.h"

namespace zr {

/// The player's balances, straight in the preferences. Every currency has two: the actual one, which grants and prices
/// change at once, and the displayed one, which the currency bar moves after it. Coins are counted for each island;
/// where no island is given, the current one is meant.
class GameDataManager {
public:
    static constexpr int MAX_COIN = 999999999;

    // Displayed
    static int GetCoinNumber(CoinType type);
    static int GetCoinNumber(CoinType type, int island);
    static void SetCoinNumber(int number, CoinType type);
    static void SetCoinNumber(int number, CoinType type, int island);
    static void addDiamond(int delta);
    static void addCoin(int delta);
    static void addCoin(int delta, int island);

    // Actual; `dispatch` tells the currency bar at once
    static int GetCoinNumberActual(CoinType type);
    static int GetCoinNumberActual(CoinType type, int island);
    static void SetCoinNumberActual(int number, CoinType type, bool dispatch = true);
    static void SetCoinNumberActual(int number, CoinType type, int island, bool dispatch = true);
    static void addDiamondActual(int delta);
    static void addCoinActual(int delta);
    static void addCoinActual(int delta, int island, bool dispatch = true);

    // Energy; times are UTC seconds
    static int GetPowerUpperLimit();
    static void SetPowerUpperLimit(bool isPurchase);  ///< 8 after the purchase, else 5
    static std::string GetPowerUnlimitedTime();       ///< the end of the unlimited energy
    static void SetPowerUnlimitedTime(int64_t end);
    static int GetAddPowerUnlimitedTime();              ///< unlimited seconds that were granted and did not start yet
    static void SetAddPowerUnlimitedTime(int seconds);  ///< adds to them
    static void ResetAddPowerUnlimitedTime();
    static std::string GetPowerAutoAddTime();        ///< the start of the running regeneration; "" when none was stored
    static void SetPowerAutoAddTime(int64_t start);  ///< now, for 0 or less

    static int GetSugarLimit();  ///< candy that the player can hold
    static int GetDropMode();    ///< taps that throw a food away: 2 or 3
    static void SetDropMode(int taps);
    static std::string GetRunPageName();
    static void setRunPageName(const std::string& name);
};

}
