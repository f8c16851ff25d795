#pragma once
#include "game/activities/shared/activity_entrance_controller.h"

namespace zr {

/// An activity's icon on the main page with a bar of wins.
class StreakEntranceController : public ActivityEntranceController {
public:
    int passed = 0, total = 100;
    Ref<engine::Text> lbProgress;
    Ref<engine::Image> progressTimer;
    ObjectRef Icon;
    FIELDS_OF(ActivityEntranceController, lbProgress, progressTimer, Icon)

protected:
    float share() const { return float(passed) / float(std::max(total, 1)); }
    void showWins() {
        progressTimer->setFillAmount(share());
        lbProgress->setText(engine::concat(passed, "/", total));
    }
};

}
