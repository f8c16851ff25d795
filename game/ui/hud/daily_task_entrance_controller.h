#pragma once
#include "game/prelude.h"

namespace zr {

/// The HUD's button of the daily tasks.
class DailyTaskEntranceController : public engine::Component {
public:
    bool bResponseDailyTask = true;  ///< it answers taps
    bool HasData = false;            ///< its marks have followed the first deal of this run
    void refreshTaskStatus();
    static void refreshHud();  ///< the same for the HUD's button, where there is one

    ObjectRef NdRoot;
    ObjectRef ndFinishedTask, ndNewTask;  ///< marks: something to claim; tasks not seen yet
    FIELDS_OF(engine::Component, NdRoot, ndFinishedTask, ndNewTask)

protected:
    void onFirstFrame() override;
    void onFrame() override;

private:
    void onDeal() { refreshTaskStatus(); }
};

}
