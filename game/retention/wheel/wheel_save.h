#pragma once
#include "game/state/save/save_part.h"

namespace zr {

/// One day of the lucky wheel. Times are seconds of the local clock.
struct TurnTableSaveData {
    int64_t lastPlayTime = 0;
    int coinToPlayInOneDay = 0;
    bool isFreeUse = false;
    int totalPlaycoutInOneDay = 0;
    int64_t refreshtime = 0;
    FIELDS(lastPlayTime, coinToPlayInOneDay, isFreeUse, totalPlaycoutInOneDay, refreshtime)
};

/// The lucky wheel's day.
class WheelSave : public SavePart {
public:
    std::optional<TurnTableSaveData> turnTableSaveData;

    static SaveRows<WheelSave> rows();
};

}
