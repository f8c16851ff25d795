/*
 * Holds the level, its state machine and the callbacks of a give-up question, and passes the
 * answer on once.
 */
#include "game/activities/streak/streak_exit_popup.h"

#include "game/level/states/game_fsm.h"
#include "game/shell/p_base.h"

namespace zr {

void StreakExitPopup::createAndPopup(const std::shared_ptr<IActivity>&, const std::shared_ptr<LevelConfig>& levelConfig,
                                     const std::shared_ptr<GameFSM>& fsm, bool abort,
                                     std::function<void(bool)> funClosed, Callback GoOn) {
    _levelConfig = levelConfig;
    _fsm = fsm;
    _abort = abort;
    closeCallback = std::move(funClosed);
    _GoOnCB = std::move(GoOn);
}

void StreakExitPopup::EscapeEvent() { PBase::SetSceneTouchEnable(true); }

void StreakExitPopup::bindAnswer(const ObjectRef& button, Callback answer) {
    BindButton(button, whenOpen([this, answer = std::move(answer)] {
                   // The flag is shared by all buttons bound here and set before the answer runs,
                   // so a double tap or a second button does nothing.
                   if (!std::exchange(isAnswered_, true)) answer();
               }));
}

void StreakExitPopup::answer(bool keepPlaying) {
    // The callback is taken out before it is called, so a repeated answer finds none.
    if (const auto tell = std::exchange(closeCallback, nullptr)) tell(keepPlaying);
}

void StreakExitPopup::abortLevel() {
    // The state machine hears of the abort before the waiting callback does.
    if (_fsm) _fsm->inputEvent({.type = GameFSMEventType::AbortGame});
    answer(false);
}

}
