#include "game/activities/milestone/rollback_exit_confirm_controller.h"

#include "game/activities/activity_man.h"
#include "game/activities/milestone/milestone_activity.h"
#include "game/activities/trucks/truck_activities.h"
#include "game/foundation/util/game_util.h"
#include "game/level/states/game_fsm.h"
#include "game/level/states/level_result.h"
#include "game/monetisation/ads/ad_control_man.h"
#include "game/monetisation/ads/ad_util.h"
#include "game/services/native/ts_native.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/game_man.h"

namespace zr {

namespace {

bool mayOfferVideo() { return AdControlMan::getInstance()->shouldShowRewardIcon(RewardAdPlace::KEEP_PROGRESS); }

ActivityMan::Activity findActivity(const LevelConfig& level) {
    return ActivityMan::getInstance()->getActivityByLevelId(level.levelId);
}

}

void RollbackExitConfirmController::onAwake() {
    BindButton("close", [this] { onClickOk(); });
    BindButton("stay", [this] { onClickOk(); });
    BindButton("leave", [this] { onClose(); });
    BindButton(ndPay, [this] { onClickReplay(); });
    BindButton(btnWathVideo, whenOpen([this] { onWatchVideo(); }));
    BindButton(ndComboVideo, whenOpen([this] { onClickCombo(); }));
}

void RollbackExitConfirmController::createAndPopup(const std::shared_ptr<IActivity>& activity,
                                                   const std::shared_ptr<LevelConfig>& level,
                                                   const std::shared_ptr<GameFSM>& runningLevel, bool isAbort,
                                                   std::function<void(bool)> funClosed, Callback Goon) {
    levelConfig = level;
    fsm = runningLevel;
    abort = isAbort;
    closeCallback = std::move(funClosed);
    goOn_ = std::move(Goon);
    const auto milestones = std::dynamic_pointer_cast<MilestoneActivity>(activity);
    const auto progress = RollbackProgressController::findProgress(*level);
    if (milestones && !milestones->_noRollback && progress && progress->to > 1) progress_ = progress;
}

void RollbackExitConfirmController::Show(const std::string& sortingLayerName, bool withani,
                                         const std::string& soundEvent) {
    if (progress_ || !levelConfig) return PopupWindowBase::Show(sortingLayerName, withani, soundEvent);
    engine::destroy(object());
    answer();
}

void RollbackExitConfirmController::OnBeginShow() {
    PopupWindowBase::OnBeginShow();
    if (!progress_) return;
    subscribe({on<REWARD_VIDEO_NEEDCHECK>(this, &RollbackExitConfirmController::onVideoChecked)});
    _progress_node->setProgress(*progress_);
    _progress_node->blinkItem(progress_->to);
    _faiil_confirm_content->setText(engine::replaceAll(GameUtil::GetLocalText("UI_xmas_activity_failure_confirm_text1"),
                                                       "%s", _progress_node->displayName(progress_->num_start + 1)));
    ndComboVideo->setActive(hasComboVideo(*levelConfig) &&
                            AdUtil::getInstance()->IsGetFreeRewardVideoReady(false, "KEEP_PROGRESS"));
    const bool mayWatch =
        (progress_->to == 2 || progress_->to == 3) && !TSNative::Instance()->IsAdsRemoved() && mayOfferVideo();
    ndPay->setActive(!mayWatch);
    ndWatch->setActive(mayWatch);
}

void RollbackExitConfirmController::onVideoChecked() {
    if (btnWathVideo && !btnWathVideo->activeSelf() && mayOfferVideo()) btnWathVideo->setActive(true);
}

void RollbackExitConfirmController::onWatchVideo() {
    if (!btnWathVideo) return engine::logError("No button was set name btnWathVideo");
    btnWathVideo->setActive(false);
}

// The player's choice

void RollbackExitConfirmController::onClickOk() {
    if (_state != WindowState::ShowComplete) return;
    keepPlaying = true;
    Hide();
    if (abort) Timer::getInstance()->resume();
}

void RollbackExitConfirmController::onClose() {
    if (_state != WindowState::ShowComplete) return;
    keepPlaying = false;
    Hide();
    if (abort && !findActivity(*levelConfig)) engine::logError("roll back exit confirm: should never to this branch.");
}

void RollbackExitConfirmController::onClickContinue() {
    if (!_isPlaying) onClose();
}

void RollbackExitConfirmController::onClickReplay() {
    if (_state != WindowState::ShowComplete || !progress_) return;
    if (!BoostsMan::getInstance()->checkAndUseBoost(BoostType::KEEP_PROGRESS)) return;
    if (const auto level = fsm.lock()) level->finishGameStatistic(GameEndType::Restart);
    GameMan::getInstance()->setPlayingLevelId("");
    Timer::getInstance()->pause();
    keepPlaying = false;
    keepsProgress_ = true;
    Hide();
    if (const auto activity = findActivity(*levelConfig)) activity->onLevelFailed(*levelConfig, true, {});
}

void RollbackExitConfirmController::OnHideComplete() {
    unsubscribe({on<REWARD_VIDEO_NEEDCHECK>(this, &RollbackExitConfirmController::onVideoChecked)});
    answer();
}

/// The level waits with its clock stopped, so every choice has to move it on.
void RollbackExitConfirmController::answer() {
    if (keepPlaying && goOn_) return goOn_();
    // A level that is over already would count a "no" as a loss, and take back the progress that was paid for.
    if (closeCallback && (abort || !keepsProgress_)) closeCallback(keepPlaying);
    if (keepPlaying || !(abort || keepsProgress_)) return;
    const bool wasWarned = progress_.has_value();
    if (const auto activity = findActivity(*levelConfig); activity && !keepsProgress_)
        activity->onLevelFailed(*levelConfig, !wasWarned, {});
    if (const auto level = fsm.lock()) level->onAbortGame();
}

}
