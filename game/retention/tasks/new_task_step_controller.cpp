/*
 * Fills a bar towards the number of claimed tasks and runs the chest button at its end. addStep
 * raises the target `_end`, and fillNextStep follows it with `_start`, one tween for each step. A
 * tap rattles the chest; when the final reward can be claimed, it also locks the scene's touches,
 * opens the chest and pays one second later. A reset puts the bar straight to the manager's count
 * and arms the chest again.
 */
#include "game/retention/tasks/new_task_step_controller.h"

#include "engine/app/app.h"
#include "game/foundation/effects/tween_effects.h"
#include "game/foundation/input/touch_binding.h"
#include "game/retention/tasks/new_daily_task_man.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/shell/p_base.h"
#include "game/state/events/event_dispatcher.h"
#include "game/ui/hud/daily_task_entrance_controller.h"
#include "game/ui/popup/popup_window_base.h"

namespace zr {

namespace {
constexpr int kClaimed = 2, kChest = 2;  // for analytics
}

void NewTaskStepController::onAwake() {
    subscribe({on<DAILY_TASK_COMPLETED>(this, &NewTaskStepController::armChest),
               on<DAILY_TASK_RESET>(this, &NewTaskStepController::reset)});
    reset();
    GameUtil::AddClickButtonEvent(Icon, [this](auto&, auto&) { onChestTapped(); });
    for (int step = 0; step < std::ssize(F1); ++step)
        F1[step]->setText(GameUtil::GetLocalText(engine::concat("UI_dailytask_title_box_", step + 1)));
}

void NewTaskStepController::onDestroy() {
    // Gives the scene its touches back when this goes away between opening and payment.
    if (isOpening_ && !engine::isQuitting()) setOpening(false);
}

// The bar

void NewTaskStepController::reset() {
    _start = _end = std::min(NewDailyTaskMan::getInstance()->getClaimedTaskCount(), STEP_NUM);
    // Must stop before the bar is set: the completion of a running fill would advance `_start`
    // once more.
    engine::killTweensOf(progress);
    isChecking = false;
    for (int step = 0; step < std::ssize(stepImages); ++step) stepImages[step]->object()->setActive(step < _start);
    progress->setFillAmount(_start == 0 ? 0 : ProgressS.at(_start - 1));
    armChest();
}

void NewTaskStepController::addStep() {
    if (_end >= STEP_NUM) return;
    // During a fill only the target moves; the running chain sees it when its step completes.
    ++_end;
    if (!isChecking) fillNextStep();
}

void NewTaskStepController::fillNextStep() {
    isChecking = _start < _end;
    if (!isChecking) return;
    engine::fillTo(progress, ProgressS.at(_start), 0.5).owner(this).onComplete([this] {
        const ObjectRef light = stepImages.at(_start++)->object();
        light->setActive(true);
        GameUtil::PlayQ2(light, 0.1f, 0.3f);
        fillNextStep();
    });
}

// The chest

void NewTaskStepController::armChest() {
    canClaim = true;
    ndReward->refresh();
}

void NewTaskStepController::onChestTapped() {
    using PopupWindow::PopupWindowBase;
    if (isOpening_ || getInParents<PopupWindowBase>()->GetState() != PopupWindowBase::WindowState::ShowComplete) return;
    ndReward->rattle();
    // The first tap disarms the chest even if the claim is refused below, so further taps only
    // rattle it until armChest runs.
    if (!std::exchange(canClaim, false)) return;
    BrightmoorHelper::Track("task", {kClaimed, kChest});
    if (!NewDailyTaskMan::getInstance()->canClaimFinal()) return;
    setOpening(true);
    ndReward->open();
    engine::delay(1, this, [this] { payChest(); });
}

void NewTaskStepController::payChest() {
    setOpening(false);  // also when a new deal has closed the chest meanwhile
    NewDailyTaskMan::getInstance()->claimFinal(Icon->position(), [this] {
        armChest();
        DailyTaskEntranceController::refreshHud();
    });
}

void NewTaskStepController::setOpening(bool isOpening) {
    isOpening_ = isOpening;
    if (const auto tasks = NewDailyTaskMan::getInstance()) tasks->IsClickGift = isOpening;
    PBase::SetSceneTouchEnable(!isOpening);
}

}
