#include "game/activities/milestone/rollback_result_popups.h"

#include "game/activities/shared/activity_tags.h"
#include "game/foundation/util/game_util.h"
#include "game/level/states/c_input_event.h"
#include "game/level/states/game_fsm.h"
#include "game/state/game_man.h"
#include "game/state/util.h"

namespace zr {

void RollbackResultPopup::onAwake() {
    // Hiding at once records the level before the page switch ends the popup, and shuts out a second tap.
    const Callback leave = whenOpen([this] {
        Hide(0);
        onClose();
    });
    BindButton(_btn_continue, leave);
    BindButton(_btn_map, leave);
}

void RollbackResultPopup::prepare(const std::shared_ptr<LevelConfig>& level,
                                  const std::shared_ptr<GameFSM>& endedLevel) {
    levelConfig = level;
    fsm = endedLevel;
    progress_ = RollbackProgressController::findProgress(*level);
    if (!progress_) return engine::logError("Rollback Level Finish: cannot find activity");
    progress_->from = progress_->to;
    progress_->is_finish = true;
}

void RollbackResultPopup::recordLastLevel(bool success) const {
    if (!levelConfig) return;
    const auto game = GameMan::getInstance();
    game->lastLevelId = levelConfig->levelId;
    game->lastLevelIsSuccess = success;
}

void RollbackResultPopup::onClose() {
    const auto game = GameMan::getInstance();
    Timer::getInstance()->pause();
    if (levelConfig) game->setTipGroup(Util::toId(levelConfig->levelId));
    game->switchToIslandScene();
}

// Lost

void RollbackLevelFailController::createFromCCB(bool result, const std::shared_ptr<LevelConfig>& level,
                                                const std::shared_ptr<GameFSM>& endedLevel) {
    prepare(level, endedLevel);
    abort = progress_ && !result;
}

void RollbackLevelFailController::OnBeginShow() {
    RollbackResultPopup::OnBeginShow();
    if (!progress_) return;
    progress_->animated = true;
    progress_->to = 1;
    progress_->delay = 1.8f;
    _progress_node->setProgress(*progress_);
}

void RollbackLevelFailController::OnBeginHide() {
    RollbackResultPopup::OnBeginHide();
    recordLastLevel(false);
}

void RollbackLevelFailController::onClose() {
    if (const auto level = fsm.lock(); level && abort)
        level->inputEvent({.type = GameFSMEventType::AbortGame});
    else
        RollbackResultPopup::onClose();
}

// Won

void RollbackLevelWinController::fields(engine::Fields& f) {
    RollbackResultPopup::fields(f);
    f("ndCommonCollection", ndCommonCollection);
}

void RollbackLevelWinController::createAndPopup(const std::shared_ptr<IActivity>&,
                                                const std::shared_ptr<LevelConfig>& level,
                                                const std::shared_ptr<GameFSM>& endedLevel, bool,
                                                std::function<void(bool)>, Callback) {
    prepare(level, endedLevel);
}

void RollbackLevelWinController::OnBeginShow() {
    RollbackResultPopup::OnBeginShow();
    const bool endsGroup = progress_ && progress_->from == RollbackProgressController::ICON_CNT;
    _button_label->setText(GameUtil::GetLocalText(endsGroup ? "UI_xmas_activity_win_text1" : "UI_button_continue"));
    if (!progress_) return;
    progress_->animated = !endsGroup;
    progress_->noProgress = endsGroup;
    progress_->is_win = true;
    progress_->to = progress_->from + 1;
    progress_->delay = 3;
    _progress_node->setProgress(*progress_);
}

void RollbackLevelWinController::OnBeginHide() {
    RollbackResultPopup::OnBeginHide();
    recordLastLevel(true);
}

void RollbackLevelWinController::showTag() {
    ndCommonCollection->object()->setActive(true);
    ndCommonCollection->init(levelConfig->levelId, true, true);
    ndCommonCollection->show();
}

}
