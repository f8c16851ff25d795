#pragma once
#include <deque>

#include "game/prelude.h"

namespace zr {

/// The bubble below the HUD's button that tells how far a daily task has moved on since it was last shown.
class TaskProgressController : public engine::Component {
public:
    static constexpr const char* kTemplate = "Prefabs/PopupWindows/DailyMission/BubbleTask.prefab";
    static constexpr double kSecondsPerBubble = 2;

    /// Shows the tasks that have moved on, one after the other, and tells in `count` how many. False when none has.
    bool showAllTask(int& count);
    bool showNew(int newSlot);  ///< false too when it has to wait for another one

    int slot = -1;  ///< on show; -1 for none

    ObjectRef rootNode;
    Ref<engine::CanvasGroup> _canvasGroup;
    Ref<engine::Text> lbDesc, lbProgress;
    Ref<engine::Image> progress;
    FIELDS_OF(engine::Component, rootNode, _canvasGroup, lbDesc, progress, lbProgress)

protected:
    void onAwake() override;
    void onFirstFrame() override;
    void onFrame() override;

private:
    void onProgress(const engine::Any& changedSlot) { showNew(changedSlot.get<int>()); }

    engine::Seconds timeLeft = -1;
    std::deque<int> waitQueue;
    engine::Tween motion_;
};

}
