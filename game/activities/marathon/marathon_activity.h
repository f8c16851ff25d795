#pragma once
#include "game/activities/activity_base.h"

namespace zr {

/// Kept in the preference `MarathonActivity::kForceQuitKey`.
enum class MarathonForceQuitEnum { NormalQuit, Enter, QuitPopupFail };

/// A run of levels that must be won in a row.
class MarathonActivity : public ActivityBase {
public:
    static constexpr const char* kForceQuitKey = "MarathonActivityForceQuit";

    bool back = false;  ///< the player comes from a lost level of the run

    int getCurrentStepDUNL() const;  ///< the stage for the behaviour tracker, 1 to 3
    void CheckForceQuit();
    bool doFailNoticePopup();  ///< true when it opens its notice, which moves the arrival chain on
};

}
