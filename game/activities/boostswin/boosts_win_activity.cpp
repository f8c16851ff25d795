#include "game/activities/boostswin/boosts_win_activity.h"

namespace zr {

// TODO: count the streak and lend the boosts of its stage.
std::vector<BoostType> BoostsWinActivity::getCurrentStepBoosts() const { return {}; }
int BoostsWinActivity::getCurrentStepBoostsTime() const { return 0; }
void BoostsWinActivity::showLevelEffect(Callback callback) {
    if (callback) callback();
}

}
