#pragma once
#include "game/prelude.h"

namespace zr {

/// The HUD's button of the daily tasks.
class DailyTaskEntranceController : public engine::Component {
public:
    bool bResponseDailyTask = true;  ///< it answers taps
    void refreshTaskStatus();

protected:
    void onFirstFrame() override;
};

}
