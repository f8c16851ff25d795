#pragma once
#include "game/state/save/save_part.h"

namespace zr {

/// The daily bonuses that were taken.
class DailyBonusSave : public SavePart {
public:
    int lastClaimDailyBonusDay = 0;
    DictionaryEx<int, int> dailyBonusDouble;  ///< 1 for each day whose bonus was doubled

    void setLastClaimDailyBonusDay(int day);
    const DictionaryEx<int, int>& getDailyBonusDouble() const { return dailyBonusDouble; }
    void setDailyBonusDouble(int day);
    void clearDailyBonusDouble();

    static SaveRows<DailyBonusSave> rows();
};

}
