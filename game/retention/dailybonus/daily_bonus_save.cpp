#include "game/retention/dailybonus/daily_bonus_save.h"

#include "game/state/save/save_row.h"

namespace zr {

SaveRows<DailyBonusSave> DailyBonusSave::rows() {
    return {
        saveRow("LastClaimDailyBonusDay", &DailyBonusSave::lastClaimDailyBonusDay),
        saveRow("DailyBonusDouble", &DailyBonusSave::dailyBonusDouble),
    };
}

void DailyBonusSave::setLastClaimDailyBonusDay(int day) {
    lastClaimDailyBonusDay = day;
    save("LastClaimDailyBonusDay");
}
void DailyBonusSave::setDailyBonusDouble(int day) {
    dailyBonusDouble.set(day, 1);
    save("DailyBonusDouble");
}
void DailyBonusSave::clearDailyBonusDouble() {
    dailyBonusDouble.clear();
    save("DailyBonusDouble");
}

}
