/*
 * Copies the streak's wins and the target of its next stage into the icon's counters, then draws
 * them; without a streak the counters stay as they were.
 */
#include "game/activities/boostswin/boosts_win_entrance_controller.h"

#include "game/activities/activity_id.h"
#include "game/activities/boostswin/boosts_win_activity.h"

namespace zr {

void BoostsWinEntranceController::onFirstFrame() {
    StreakEntranceController::onFirstFrame();
    Init(ActivityId::BOOSTS_WIN);
    _onEnter();
}

void BoostsWinEntranceController::_onEnter() {
    const auto streak = BoostsWinActivity::find();
    if (!streak) return;
    passed = streak->passed;
    total = streak->getNextStageNeedNum();
    showWins();
}

}
