#include "game/retention/tasks/new_task_item_controller.h"

#include "game/activities/shared/activity_reward.h"
#include "game/foundation/effects/particle_util.h"
#include "game/foundation/input/touch_binding.h"
#include "game/monetisation/ads/ad_control_man.h"
#include "game/monetisation/ads/ad_util.h"
#include "game/monetisation/billing/store_manager.h"
#include "game/retention/tasks/new_daily_task_config.h"
#include "game/retention/tasks/new_daily_task_man.h"
#include "game/retention/tasks/new_task_controller.h"
#include "game/services/analytics/ad_just_helper.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/services/analytics/dunlin_track_helper.h"
#include "game/sound/sound_manager.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/game_world.h"
#include "game/tutorials/guide/guider_man.h"
#include "game/ui/hud/currency_ui.h"
#include "game/ui/hud/daily_task_entrance_controller.h"

namespace zr {

namespace {
constexpr int kGemsForAnotherTask = 5;  // for analytics

int gemsOwned() { return GameDataManager::GetCoinNumber(CoinType::Diamond); }
}

void NewTaskItemController::init(int slot, const Ref<NewTaskController>& popup) {
    slotId = slot;
    parentController = popup;
    refresh(false);
    subscribe({on<DAILY_TASK_COMPLETED>(this, &NewTaskItemController::onTaskClaimed)});

    const auto bind = [this](const ObjectRef& button, void (NewTaskItemController::*action)()) {
        GameUtil::AddClickButtonEvent(button, [this, action](auto&, auto&) {
            if (parentController->GetState() == NewTaskController::WindowState::ShowComplete) (this->*action)();
        });
    };
    bind(ndGoto, &NewTaskItemController::onGoto);
    bind(ndCollect, &NewTaskItemController::onCollect);
    bind(ndRefresh, &NewTaskItemController::refreshForGems);
    bind(ndAds, &NewTaskItemController::refreshByVideo);

    // Just above this popup, so that they do not shine through the next one
    const int order = *NewTaskController::curMaxSortingOrder + 20;
    GameUtil::PlayParticleFromResource("Particles/Partical_Prefab/newMain/RV_light", ndAds, {}, /*scale=*/1,
                                       NewTaskController::sortingName, order, /*autoDestroy=*/false);
    GameUtil::PlayParticleFromResource("Particles/Partical_Prefab/Main/button_light.prefab", ndCollect, {}, /*scale=*/1,
                                       NewTaskController::sortingName, order, /*autoDestroy=*/false);
}

void NewTaskItemController::refresh(bool resetButton) {
    canClaim |= resetButton;
    showButtons();
    const auto task = NewDailyTaskMan::getInstance()->getTaskConfigBySlot(slotId);
    for (const ObjectRef& part : {spTask, ObjectRef(lbTaskName->object()), ObjectRef(lblTaskDesc->object()),
                                  taskProgressTimer->object()->parent()})
        part->setActive(task != nullptr);
    if (!task) return;

    engine::logInfo("dailyTaskID :", task->key);
    lbTaskName->setText(GameUtil::GetLocalText(task->name));
    lblTaskDesc->setText(GameUtil::GetLocalText(task->desc));
    GameUtil::SetDynImage(spTask, "UI/Tasks", task->image);
    if (task->activityReward && !task->activityReward->rewards.empty())
        lbCount->setText(engine::toText(task->activityReward->rewards.front().count));
    const int progress = std::min(NewDailyTaskMan::getInstance()->getTaskProgress(slotId), task->count);
    taskProgressTimer->setFillAmount(task->fractionAt(progress));
    lblProgress->setText(engine::concat(progress, "/", task->count));
}

void NewTaskItemController::showButtons() {
    const auto tasks = NewDailyTaskMan::getInstance();
    const bool isWanted = tasks->getTaskConfigBySlot(slotId) && !tasks->hasClaimedTask(slotId);
    const bool isUnderWay = isWanted && !tasks->canClaimTask(slotId);
    const bool hasVideo =
        isUnderWay && AdControlMan::getInstance()->shouldShowRewardIcon(RewardAdPlace::DAILY_TASK_REFRESH);
    ndFinish->setActive(tasks->hasClaimedTask(slotId));
    spReward->setActive(isWanted);
    lbCount->object()->setActive(isWanted);
    ndCollect->setActive(tasks->canClaimTask(slotId));
    ndGoto->setActive(isUnderWay);
    ndRefresh->setActive(isUnderWay && !hasVideo);
    ndAds->setActive(hasVideo);
    if (!hasVideo) return;
    DunlinTrackHelper::SendVideoADEvent(AdFromType::vaddailytask, AdBmState::show_button, "");
    AdJustHelper::VideoAdImp(EVideoAdImp::DailyTask);
}

void NewTaskItemController::onGoto() {
    const auto jump = [slot = slotId] { NewDailyTaskMan::getInstance()->gotoTask(slot); };
    if (!parentController) return jump();
    parentController->closeAndCall = jump;
    if (parentController->isInGuide) {
        GuiderMan::getInstance()->stop();
        GuiderMan::getInstance()->saveStep(GuiderStep::NEW_TASK_GUIDE);
    }
    parentController->Hide();
}

// Claiming

void NewTaskItemController::onCollect() {
    if (!std::exchange(canClaim, false)) return;
    SoundManager::ExecuteEvent("AchievementPanel_GetButton");
    NewDailyTaskMan::getInstance()->claimTask(slotId, spReward->position());
    parentController->onClaimTask();
}

void NewTaskItemController::onTaskClaimed(int slot) {
    if (slot == slotId) {
        refresh(true);
        ndFinish->setLocalScale(0);
        engine::Sequence()
            .append(engine::scaleTo(ndFinish, 1.25f, 0.25).ease(engine::Ease::Linear))
            .append(engine::scaleTo(ndFinish, 1, 0.25))
            .owner(this);
    }
    DailyTaskEntranceController::refreshHud();
}

// Another task

void NewTaskItemController::refreshForGems() {
    if (!canRefresh) return;
    if (gemsOwned() < kRefreshPrice) {
        StoreManager::getInstance()->OpenStore(EnterStoreWay::diamondNotEnough, StorePageType::diamond);
        return;
    }
    canRefresh = false;
    CurrencyUi::getInstance()->SubDiamond(kRefreshPrice, ndRefresh->position());
    BrightmoorHelper::Track(GameWorld::BMuuseDiamond, {kGemsForAnotherTask, kRefreshPrice, gemsOwned()});
    doRefresh(false);
    DunlinTrackHelper::SendResourceUseEvent(GameWorld::getInstance()->newestLevel.get(), CoinType::Diamond,
                                            ResourcesFromType::use_gem_retask, kRefreshPrice, 0);
}

void NewTaskItemController::refreshByVideo() {
    canRefresh = false;
    IsPlayAD = true;
    const auto started = [](const std::string&) { AdJustHelper::VideoAdClick(EVideoAdClick::DailyTask); };
    const auto closed = [row = Ref(this), slot = slotId](bool isRewarded, const std::string&) {
        if (row && !std::exchange(row->IsPlayAD, false)) return;
        if (!isRewarded) {
            if (row) row->canRefresh = true;
            return;
        }
        AdControlMan::getInstance()->onRewardedVideoFinishedJsb(RewardAdPlace::DAILY_TASK_REFRESH);
        if (row)
            row->doRefresh(true);
        else
            NewDailyTaskMan::getInstance()->refreshSingleTask(slot, true);
        dispatch<REWARD_VIDEO_NEEDCHECK>();
    };
    if (!AdUtil::getInstance()->ShowRewardedVideo(ERewardVideoType::DailyTaskRefreshTask, started, closed))
        canRefresh = true;
}

void NewTaskItemController::doRefresh(bool byVideo) {
    turnOver_.kill();
    NewDailyTaskMan::getInstance()->refreshSingleTask(slotId, byVideo);
    turnOver_ = engine::Sequence()
                    .append(engine::scaleTo(object(), 0, 0.25))
                    .append(engine::scaleTo(object(), 1, 0.25))
                    .id(name() + "doRefresh")
                    .owner(this)
                    .onComplete([this] { canRefresh = true; });
    refresh(false);
    DailyTaskEntranceController::refreshHud();
}

}
