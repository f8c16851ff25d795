#pragma once
#include "game/prelude.h"

namespace zr {

class NewTaskController;

/// The row of one daily task: its progress, and buttons to go and do it, to claim it or to exchange it.
class NewTaskItemController : public engine::Component {
public:
    static constexpr int kRefreshPrice = 5;  ///< gems

    void init(int slot, const Ref<NewTaskController>& popup);
    void refresh(bool resetButton);
    void onGoto();

    int slotId = 0;
    Ref<NewTaskController> parentController;
    bool canClaim = true, canRefresh = true;  ///< the claim button, the gem button may act
    bool IsPlayAD = false;                    ///< this row has started a video

    Ref<engine::Text> lbTaskName, lblTaskDesc, lbCount, lblProgress;
    Ref<engine::Image> taskProgressTimer;
    ObjectRef spTask;  ///< shows what the task counts
    ObjectRef spReward, ndFinish, ndCollect, ndRefresh, ndAds, ndGoto;
    FIELDS_OF(engine::Component, lbTaskName, lblTaskDesc, lbCount, lblProgress, taskProgressTimer, spTask, spReward,
              ndFinish, ndCollect, ndRefresh, ndAds, ndGoto)

private:
    void showButtons();
    void onCollect();
    void onTaskClaimed(int slot);
    void refreshForGems();
    void refreshByVideo();
    void doRefresh(bool byVideo);
    engine::Tween turnOver_;
};

}
