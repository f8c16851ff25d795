#pragma once
#include "game/activities/streak/streak_entrance_controller.h"

namespace zr {

/// The winning streak's icon on the main page: the wins so far, of those that the next stage needs.
class BoostsWinEntranceController : public StreakEntranceController {
public:
    void _onEnter() override;

protected:
    void onFirstFrame() override;
};

}
