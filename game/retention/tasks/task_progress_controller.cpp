/*
 * Shows a bubble with a row for each task that has moved on, then fades it out. A progress event
 * leads to showNew for its slot, which fills the row, marks the progress as told and restarts the
 * fade that all rows share.
 */
#include "game/retention/tasks/task_progress_controller.h"

#include "game/foundation/util/game_util.h"
#include "game/retention/tasks/new_daily_task_config.h"
#include "game/retention/tasks/new_daily_task_man.h"
#include "game/state/events/event_dispatcher.h"

namespace zr {

namespace {
constexpr engine::Seconds kFade = 0.35, kFill = 0.25;
}

void TaskProgressController::onAwake() {
    subscribe({on<DAILY_TASK_PROGRESS>(this, &TaskProgressController::onProgress)});
    hide();
    _canvasGroup->alpha = 0;
}

void TaskProgressController::onFirstFrame() {
    object()->setLocalScale(1);
    object()->setLocalPosition({});
}

void TaskProgressController::hide() {
    for (const Row& row : rows) row.root->setActive(false);
    rootNode->setActive(false);
}

bool TaskProgressController::showAllTask() {
    bool isShown = false;
    // `|=` does not short-circuit, so a slot is still shown after an earlier one returned true.
    for (int slot = 0; slot < NewDailyTaskMan::slotCount; ++slot) isShown |= showNew(slot);
    return isShown;
}

bool TaskProgressController::showNew(int slot) {
    const auto tasks = NewDailyTaskMan::getInstance();
    const auto task = tasks->getTaskConfigBySlot(slot);
    if (!task || !tasks->hasProgressUpdated(slot)) return false;
    const int now = tasks->getTaskProgress(slot);
    const Row& row = rows.at(slot);
    rootNode->setActive(true);
    row.root->setActive(true);
    row.lbDesc->setText(GameUtil::GetLocalText(task->desc));
    row.lbProgress->setText(engine::concat(now, "/", task->count));
    // Starts from the progress last told, so this read must come before refreshLastProgress.
    row.progress->setFillAmount(task->fractionAt(tasks->getLastProgress(slot)));
    engine::killTweensOf(row.progress);
    engine::fillTo(row.progress, task->fractionAt(now), kFill).delay(kFade);
    tasks->refreshLastProgress(slot);

    // The old sequence would hide the row just added. The new one is fully visible at 0.35 s,
    // starts to fade at 2 s and hides the rows at 2.35 s.
    motion_.kill();
    motion_ = engine::Sequence()
                  .append(engine::alphaTo(_canvasGroup, 1, kFade))
                  .interval(showDuration - kFade)
                  .append(engine::alphaTo(_canvasGroup, 0, kFade))
                  .owner(this)
                  .onComplete([this] { hide(); });
    return true;
}

}
