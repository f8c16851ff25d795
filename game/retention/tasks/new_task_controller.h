#pragma once
#include "game/state/events/event_dispatcher.h"
#include "game/ui/popup/popup_window_base.h"

namespace zr {

class NewTaskItemController;
class NewTaskRewardController;
class NewTaskStepController;

/// The daily tasks, a row for each, and the step bar that leads to their chest. Until the player has followed it once,
/// it points at the first go button.
class NewTaskController : public PopupWindow::PopupWindowBase {
public:
    static constexpr const char* kGuideDoneKey = "NewTaskItemControllerGuider";  ///< preference; 1 once it was followed
    /// The finished step alone says so too: a save may have lost one of the two.
    static bool isGuideDone();

    void OnBeginShow() override;
    void OnShowComplete() override;
    void OnBeginHide() override;
    void update() override;
    void EscapeEvent() override;
    PopupWindow::CurrencyState SetWindowCurrencyStates() override;
    void onClaimTask();

    std::vector<Ref<NewTaskItemController>> items;  ///< by slot
    Ref<NewTaskStepController> steps;
    Ref<NewTaskRewardController> rewardBox;
    bool isInGuide = false;
    Callback closeAndCall;  ///< when it starts hiding

    ObjectRef ndStep, CloseObj;
    Ref<engine::Text> lbLeftTime;
    FIELDS_OF(PopupWindowBase, ndStep, lbLeftTime, CloseObj)

private:
    Subscriptions listeners();
    void onVideosChanged();
    void onDeal();
    NewTaskItemController& taskToStart() const;
    void startGuide();
    void finishGuide();
};

}
