#include "game/retention/tasks/new_task_controller.h"

#include "game/foundation/input/touch_binding.h"
#include "game/retention/tasks/new_daily_task_man.h"
#include "game/retention/tasks/new_task_item_controller.h"
#include "game/retention/tasks/new_task_step_controller.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/shell/p_base.h"
#include "game/state/game_world.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/tutorials/guide/guider_man.h"
#include "game/ui/hud/daily_task_entrance_controller.h"

namespace zr {

namespace {
constexpr int kGoTip = 85;
constexpr int kTasksPage = 5, kGuideFinished = 1, kTasksGuide = 71;  // for analytics
}

bool NewTaskController::isGuideDone() {
    return PlayerPrefsEx::GetInt(kGuideDoneKey) == 1 ||
           GuiderMan::getInstance()->isFinished(GuiderStep::NEW_TASK_GUIDE);
}

Subscriptions NewTaskController::listeners() {
    return {on<REWARD_VIDEO_NEEDCHECK>(this, &NewTaskController::onVideosChanged),
            on<DAILY_TASK_RESET>(this, &NewTaskController::onDeal)};
}

void NewTaskController::OnBeginShow() {
    PopupWindowBase::OnBeginShow();
    for (int slot = 0; slot < NewDailyTaskMan::slotCount; ++slot) {
        items.push_back(object()->findDeep(engine::concat("ndItem", slot))->get<NewTaskItemController>());
        items.back()->init(slot, this);
    }
    steps = ndStep->get<NewTaskStepController>();
    rewardBox = steps->ndReward;
    isInGuide = !isGuideDone();
    if (isInGuide) PBase::SetSceneTouchEnable(false);
    subscribe(listeners());
    NewDailyTaskMan::getInstance()->setTaskViewed();
    DailyTaskEntranceController::refreshHud();
    BrightmoorHelper::Track(GameWorld::BMEnter, {kTasksPage});
    GameUtil::AddClickButtonEvent(CloseObj, [this](auto&, auto&) { Hide(); });
    object()->setFirst();
}

void NewTaskController::OnShowComplete() {
    PopupWindowBase::OnShowComplete();
    if (!isInGuide) return;
    startGuide();
    PBase::SetSceneTouchEnable(true);
}

/// The first one that is not done yet: only those have a go button.
NewTaskItemController& NewTaskController::taskToStart() const {
    const auto open = std::ranges::find_if(items, [](const auto& item) { return item->ndGoto->activeSelf(); });
    return open == items.end() ? *items.front() : **open;
}

void NewTaskController::startGuide() {
    const auto guide = GuiderMan::getInstance();
    guide->showGuide(/*rect=*/nullptr, /*opacity=*/1, /*dontClearStencil=*/true);
    guide->addStencil();
    guide->showDark();
    guide->showArrow(taskToStart().ndGoto);
    guide->showTutorial(kGoTip);
    guide->initTouchEvent(false);
    guide->regTouchClippingEvent([popup = Ref(this)] {
        if (popup) popup->finishGuide();
    });
}

void NewTaskController::finishGuide() {
    PlayerPrefsEx::SetInt(kGuideDoneKey, 1);
    GuiderMan::getInstance()->hideAll();
    taskToStart().onGoto();
    GuiderMan::getInstance()->SetFinish(GuiderStep::NEW_TASK_GUIDE);
    BrightmoorHelper::Track(GameWorld::BMnewGuide, {kGuideFinished, kTasksGuide});
}

void NewTaskController::update() {
    const auto tasks = NewDailyTaskMan::getInstance();
    if (!tasks) return;  // during a full reload
    const int left = tasks->getLeftTime();
    lbLeftTime->setText(engine::format("{0:D2}:{1:D2}:{2:D2}", left / 3600, left / 60 % 60, left % 60));
}

void NewTaskController::EscapeEvent() {
    if (isInGuide) return;
    PBase::SetSceneTouchEnable(true);
    PopupWindowBase::EscapeEvent();
}

void NewTaskController::OnBeginHide() {
    PopupWindowBase::OnBeginHide();
    unsubscribe(listeners());
    NewDailyTaskMan::getInstance()->setTaskViewed();
    if (closeAndCall) closeAndCall();
}

PopupWindow::CurrencyState NewTaskController::SetWindowCurrencyStates() {
    return {.isLeft = true, .isDiamondActive = true, .isUIMove = false, .isCanClick = false};
}

void NewTaskController::onClaimTask() {
    if (steps) steps->addStep();
}

void NewTaskController::onVideosChanged() {
    for (const auto& item : items) item->refresh(false);
}

void NewTaskController::onDeal() {
    for (const auto& item : items) item->refresh(true);
}

}
