#pragma once
#include "game/prelude.h"

namespace zr {

/// The bubble that tells of a daily task's progress.
class TaskProgressController : public engine::Component {
public:
    static constexpr const char* kTemplate = "Prefabs/PopupWindows/DailyMission/BubbleTask.prefab";
    static constexpr double kSecondsPerBubble = 2;

    /// Shows the tasks that have moved on, one after the other, and tells in `count` how many. False when none has.
    bool showAllTask(int& count);
};

}
