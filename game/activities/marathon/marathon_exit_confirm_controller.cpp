#include "game/activities/marathon/marathon_exit_confirm_controller.h"

#include "game/activities/marathon/marathon_activity.h"
#include "game/foundation/util/game_util.h"
#include "game/shell/p_base.h"

namespace zr {

void MarathonExitConfirmController::onFirstFrame() {
    ccbProgress->setProgress(nullptr);
    const bool isLost = PBase::isMainPage();
    tittleTip->setText(GameUtil::GetLocalText(isLost ? "UI_marathon_fail01" : "UI_marathon_fail02"));
    GoOnText->setText(GameUtil::GetLocalText(isLost ? "UI_marathon_failnotice02" : "UI_marathon_win05"));
    close->setActive(isLost);
    for (const ObjectRef& part : {NPC, exitButton, Bubble}) part->setActive(!isLost);
    if (isLost) GoOnButton->setLocalPosition(GoOnPos->localPosition());
    engine::alphaTo(ccbProgress->progressTimer, 0, 0.8).loops(-1, engine::Loop::BackAndForth);

    bindAnswer(close, [this] { leave(); });
    bindAnswer(exitButton, [this] { leave(); });
    bindAnswer(GoOnButton, [this] { goOn(); });
}

void MarathonExitConfirmController::leave() {
    if (_abort) return abortLevel();
    engine::delay(0.2, this, [this] { answer(false); });
    Hide();
}

void MarathonExitConfirmController::goOn() {
    if (PBase::isMainPage()) {
        if (const auto marathon = MarathonActivity::find()) {
            marathon->trackBehaviour("restart");
            marathon->play();
        }
    } else if (_GoOnCB) {
        _GoOnCB();
    } else {
        answer(true);
    }
    Hide();
}

}
