/*
 * Runs one popup in two modes that _abort selects: a question before leaving a level, and one
 * after failing it. The first frame fills the texts and both stage items, and the two buttons then
 * either end or resume the level, or pass on an answer.
 */
#include "game/activities/boostswin/boosts_win_exit_confirm_controller.h"

#include "game/activities/boostswin/boosts_win_activity.h"
#include "game/foundation/util/game_util.h"
#include "game/state/events/timer.h"
#include "game/state/progress/island_man.h"

namespace zr {

using GameUtil::GetLocalText;

void BoostsWinExitConfirmController::onFirstFrame() {
    _initUI();
    bindAnswer(CloseBut, [this] { onClickClose(); });
    bindAnswer(OkBut, [this] { onClickOk(); });
}

void BoostsWinExitConfirmController::_initUI() {
    lblTitle->setText(_abort ? IslandMan::getInstance()->getLevelFullDisplayName(_levelConfig.get())
                             : GetLocalText("&key.UI_boosts_win_fail_title"));
    lblDesc->setText(GetLocalText(_abort ? "UI_boosts_win_exit_desc" : "UI_boosts_win_fail_desc"));
    ccbItem_1->initUI();
    ccbItem_2->initUI();
    const auto streak = BoostsWinActivity::find();
    if (!streak) return;
    lblProgress1->setText(engine::toText(streak->getProgressAfterLoss()));
    lblProgress2->setText(engine::toText(streak->passed));
    // The first item marks the stage that a loss would leave. At stage 2 it marks row 1; at stage
    // 1 it gets 0, which matches no row, so its rows all stay faint.
    ccbItem_1->showStage(streak->stage - 1);
    ccbItem_2->showStage(streak->stage);
}

void BoostsWinExitConfirmController::onClickClose() {
    if (_abort) return abortLevel();
    answer(false);
    Hide();
}

void BoostsWinExitConfirmController::onClickOk() {
    if (!_abort)
        answer(true);
    else if (_GoOnCB)
        _GoOnCB();  // resumes the level, and pays for the boosts that were chosen in the pause
    else
        Timer::getInstance()->resume();
    Hide();
}

}
