#pragma once
#include "game/retention/tasks/new_task_reward_controller.h"

namespace zr {

/// The bar that fills by a step with each claimed task, and the button of the chest at its end.
class NewTaskStepController : public engine::Component {
public:
    static constexpr int STEP_NUM = 3;

    void addStep();
    bool canClaim = true;  ///< the chest button may act

    Ref<NewTaskRewardController> ndReward;
    Ref<engine::Image> progress;
    std::vector<Ref<engine::Image>> stepImages;  ///< shown for the steps that are reached
    std::vector<float> ProgressS;                ///< the bar's fill at each step
    std::vector<Ref<engine::Text>> F1;           ///< titles of the steps
    ObjectRef Icon;
    FIELDS_OF(engine::Component, ndReward, progress, stepImages, ProgressS, Icon, F1)

protected:
    void onAwake() override;
    void onDestroy() override;

private:
    void reset();
    void armChest();
    void fillNextStep();
    void onChestTapped();
    void payChest();
    void setOpening(bool isOpening);

    int _start = 0, _end = 0;  // steps shown, steps to reach
    bool isChecking = false;   // the bar is filling
    bool isOpening_ = false;
};

}
