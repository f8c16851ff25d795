#include "game/retention/tasks/daily_task_entrance_controller.h"

#include "game/foundation/input/touch_binding.h"
#include "game/retention/tasks/new_task_controller.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/ui/popup/popup_window_factory.h"

namespace zr {

namespace {
constexpr int kDailyTaskButton = 3;  // for analytics
}

void DailyTaskEntranceController::onFirstFrame() {
    GameUtil::AddClickButtonEvent(object(), [this](auto&, auto&) {
        if (!bResponseDailyTask) return;
        if (const auto tasks = PopupWindow::PopupWindowFactory::Create<NewTaskController>()) tasks->Show();
        BrightmoorHelper::Track("clickButton", {kDailyTaskButton});
    });
}

// TODO: mark the button for new tasks and for finished ones.
void DailyTaskEntranceController::refreshTaskStatus() {}

}
