#pragma once
#include "game/prelude.h"

namespace zr {

/// The bubble below the HUD's button that tells how far the daily tasks have moved on since it last told.
class TaskProgressController : public engine::Component {
public:
    static constexpr const char* kTemplate = "Prefabs/PopupWindows/DailyMission/BubbleTask.prefab";
    static constexpr engine::Seconds showDuration = 2;

    struct Row {
        ObjectRef root;
        Ref<engine::Text> lbDesc, lbProgress;
        Ref<engine::Image> progress;
        FIELDS(root, lbDesc, lbProgress, progress)
    };

    /// Shows all tasks that have moved on, one below the other. False when none has.
    bool showAllTask();
    bool showNew(int slot);  ///< the same for one task

    ObjectRef rootNode;
    Ref<engine::CanvasGroup> _canvasGroup;
    std::vector<Row> rows;  ///< by slot
    FIELDS_OF(engine::Component, rootNode, _canvasGroup, rows)

protected:
    void onAwake() override;
    void onFirstFrame() override;

private:
    void onProgress(int slot) { showNew(slot); }
    void hide();

    engine::Tween motion_;  // in, a while, and out again
};

}
