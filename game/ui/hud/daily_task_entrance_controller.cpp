/*
 * Keeps the two marks on the daily task button in step with the task manager and opens the task
 * popup on a tap. The marks are recomputed on the first frame if tasks are unlocked, when the task
 * data is first seen loaded, and again on a reset event or a refreshHud call.
 */
#include "game/ui/hud/daily_task_entrance_controller.h"

#include "game/foundation/input/touch_binding.h"
#include "game/retention/tasks/new_daily_task_man.h"
#include "game/retention/tasks/new_task_controller.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/state/events/event_dispatcher.h"
#include "game/ui/hud/common_ui.h"
#include "game/ui/popup/popup_window_factory.h"

namespace zr {

namespace {
constexpr int kDailyTaskButton = 3;  // for analytics
}

void DailyTaskEntranceController::onFirstFrame() {
    if (NewDailyTaskMan::getInstance()->IsUnlock()) refreshTaskStatus();
    subscribe({on<DAILY_TASK_RESET>(this, &DailyTaskEntranceController::onDeal)});
    GameUtil::AddClickButtonEvent(NdRoot, [this](auto&, auto&) {
        if (!bResponseDailyTask) return;
        if (const auto tasks = PopupWindow::PopupWindowFactory::Create<NewTaskController>(true)) tasks->Show();
        BrightmoorHelper::Track("clickButton", {kDailyTaskButton});
    });
}

void DailyTaskEntranceController::onFrame() {
    if (HasData) return;
    const auto tasks = NewDailyTaskMan::getInstance();  // null during a full reload
    // Stays false while the manager is null or its data is not loaded, so the polling goes on;
    // once true, onFrame returns at its first line.
    HasData = tasks && tasks->IsInitTaskData;
    if (HasData) refreshTaskStatus();
}

void DailyTaskEntranceController::refreshTaskStatus() {
    const auto tasks = NewDailyTaskMan::getInstance();
    ndFinishedTask->setActive(tasks->canClaimAnyTask() || tasks->canClaimFinal());
    // A claimable task holds back this mark, even when the tasks have not been viewed.
    ndNewTask->setActive(!tasks->isTaskViewed() && !tasks->canClaimAnyTask());
}

void DailyTaskEntranceController::refreshHud() {
    if (const auto hud = *CommonUI::Instance; hud && hud->dailyTaskEntrance)
        hud->dailyTaskEntrance->refreshTaskStatus();
}

}
