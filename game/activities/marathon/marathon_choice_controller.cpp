#include "game/activities/marathon/marathon_choice_controller.h"

#include "engine/draw/skeleton.h"
#include "game/activities/marathon/marathon_activity.h"
#include "game/activities/marathon/marathon_reward_box_controller.h"
#include "game/activities/notices/notice_controller.h"
#include "game/shell/p_base.h"
#include "game/ui/popup/popup_window_factory.h"

namespace zr {

namespace {

void goOn(MarathonActivity& marathon, const std::string& behaviour) {
    if (marathon.choice != MarathonActivity::kChoosing) return;
    marathon.track(MarathonActivity::kWentOn, {marathon.getCurrentStep()});
    marathon.trackBehaviour(behaviour);
    marathon.IsContinueStart = true;
    marathon.select(false);
}

void endRun(MarathonActivity& marathon) {
    if (marathon.choice != MarathonActivity::kChoosing) return;
    marathon.track(MarathonActivity::kEnded);
    marathon.trackBehaviour("end_again");
    marathon.select(true);
}

}

void MarathonChoiceController::fields(engine::Fields& f) {
    PopupWindowBase::fields(f);
    f("Icon1", Icon1)("Icon2", Icon2)("EndBut", EndBut)("PlayBut", PlayBut);
}

void MarathonChoiceController::onFirstFrame() {
    PopupWithTips::onFirstFrame();
    if (!marathon) return;
    const int step = marathon->getCurrentStep();
    marathon->track(MarathonActivity::kChoiceShown, {step});
    showBox(*Icon1, step, "aniidlelight");
    showBox(*Icon2, step + 1, "aniidlelightshake");
    BindButton(EndBut, whenOpen([this] { askToEnd(); }));
    BindButton(PlayBut, whenOpen([this] {
                   goOn(*marathon, "continue");
                   Hide();
               }));
}

void MarathonChoiceController::showBox(MarathonRewardBoxController& box, int step, const char* animation) {
    box.object()->setName(engine::concat("ndReward", step));
    box.init(false, nullptr, this);
    box.Sk->setSkin(engine::concat("gift00", step));
    box.Sk->set(0, animation, true);
}

void MarathonChoiceController::askToEnd() {
    Hide();
    marathon->trackBehaviour("end");
    const auto question = PopupWindow::PopupWindowFactory::Create<NoticeController>();
    if (!question) return endRun(*marathon);
    question->createAndPopup(
        "UI_marathon_winnotice01", [run = marathon] { goOn(*run, "continue_again"); },
        [run = marathon] { endRun(*run); }, "UI_marathon_win05", "UI_marathon_win04", false, "");
    question->Show();
}

void MarathonChoiceController::EscapeEvent() { PBase::SetSceneTouchEnable(true); }

void MarathonChoiceController::update() {
    if (!marathon || marathon->getLeftTime() <= 0) Hide();
}

}
