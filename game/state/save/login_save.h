#pragma once
#include "game/state/save/save_part.h"

namespace zr {

enum class CreateVersion;

struct TodayPlay {
    int number = 0;
    std::string date;  ///< the day that `number` belongs to
    FIELDS(number, date)
};

/// The days on which the player came.
class LoginSave : public SavePart {
public:
    int lastLoginDay = 0, consecutiveLoginDays = 1, totalLoginDays = 0, unpaidDay = 0;
    TodayPlay today_play;
    double createTime = 0;  ///< UTC milliseconds of the first start
    zr::CreateVersion createVersion{};

    int checkConsecutiveLoginDay();  ///< counts a new day; answers the days in a row
    void addUnpaidDay();
    void addTodayPlay();
    static std::string getTodayUTCStr();  ///< the local date, whatever the name says
    zr::CreateVersion getCreateVersion() const { return createVersion; }

    static SaveRows<LoginSave> rows();
};

}
