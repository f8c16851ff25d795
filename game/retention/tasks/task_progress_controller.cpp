#include "game/retention/tasks/task_progress_controller.h"

#include "game/foundation/util/game_util.h"
#include "game/retention/tasks/new_daily_task_config.h"
#include "game/retention/tasks/new_daily_task_man.h"
#include "game/state/events/event_dispatcher.h"

namespace zr {

namespace {
constexpr engine::Seconds kFade = 0.35;
}

void TaskProgressController::onAwake() {
    EventDispatcher::getInstance()->addEventListener(DAILY_TASK_PROGRESS, {this, &TaskProgressController::onProgress});
    rootNode->setActive(false);
    _canvasGroup->alpha = 0;
}

void TaskProgressController::onFirstFrame() {
    object()->setLocalScale(1);
    object()->setLocalPosition({});
}

bool TaskProgressController::showAllTask(int& count) {
    bool isShown = false;
    for (int each = 0; each < NewDailyTaskMan::slotCount; ++each) isShown |= showNew(each);
    count = int(waitQueue.size()) + 1;
    return isShown;
}

bool TaskProgressController::showNew(int newSlot) {
    const auto tasks = NewDailyTaskMan::getInstance();
    const auto task = tasks->getTaskConfigBySlot(newSlot);
    if (!task || !tasks->hasProgressUpdated(newSlot)) return false;
    if (slot >= 0 && slot != newSlot) {
        waitQueue.push_back(newSlot);
        return false;
    }
    const int now = tasks->getTaskProgress(newSlot);
    rootNode->setActive(true);
    lbDesc->setText(GameUtil::GetLocalText(task->desc));
    lbProgress->setText(engine::concat(now, "/", task->count));
    progress->setFillAmount(task->fractionAt(tasks->getLastProgress(newSlot)));
    motion_.kill();
    motion_ = engine::Sequence()
                  .append(engine::alphaTo(_canvasGroup, 1, kFade))
                  .append(engine::fillTo(progress, task->fractionAt(now), 0.25));
    slot = newSlot;
    timeLeft = kSecondsPerBubble;
    tasks->refreshLastProgress(newSlot);
    return true;
}

void TaskProgressController::onFrame() {
    if (slot < 0) return;
    timeLeft -= engine::clock().delta;
    if (timeLeft > 0) return;
    slot = -1;
    while (!waitQueue.empty()) {
        const int next = waitQueue.front();
        waitQueue.pop_front();
        if (showNew(next)) return;
    }
    motion_ = engine::alphaTo(_canvasGroup, 0, kFade).onComplete([this] { rootNode->setActive(false); });
}

}
