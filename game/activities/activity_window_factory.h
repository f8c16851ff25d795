#pragma once
#include "game/prelude.h"

namespace zr {

class GameFSM;
class IActivity;
class LevelConfig;

class ActivityWindowFactory {
public:
    /// Opens the popup of class `name`, in which an activity asks whether the player really leaves the level; it
    /// answers through `cb`. Without such a popup the answer is false, at once.
    static void ShowActivityExitConfirmWindows(const std::string& name, const std::shared_ptr<IActivity>& activity,
                                               const std::shared_ptr<LevelConfig>& levelConfig,
                                               const std::shared_ptr<GameFSM>& fsm, bool abort,
                                               std::function<void(bool)> cb, Callback GoOn);
};

}
