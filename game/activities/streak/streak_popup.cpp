/*
 * Wires the taps that streak popups share: close, play, help and a tap that dismisses an open tip.
 * At most one tip is kept at a time, and the buttons answer only through whenOpen.
 */
#include "game/activities/streak/streak_popup.h"

#include "game/foundation/input/touch_binding.h"
#include "game/retention/piggybank/piggy_bank_info_controller.h"
#include "game/shell/p_base.h"
#include "game/sound/sound_manager.h"
#include "game/state/util.h"
#include "game/ui/popup/popup_window_factory.h"

namespace zr {

void PopupWithTips::showTip(const ObjectRef& tip) {
    // The popup takes over the tip it is given and destroys it when the next one arrives; null
    // just closes the current one.
    if (LastBox) engine::destroy(LastBox);
    LastBox = tip;
}

void PopupWithTips::onFirstFrame() {
    const auto closeTip = [this](auto&, auto&) {
        // The sound plays only if there is a tip to close, so other taps stay silent.
        if (LastBox) SoundManager::ExecuteEvent("Common_Close");
        showTip(nullptr);
    };
    GameUtil::AddClickEvent(object(), closeTip, true, "");
    GameUtil::AddClickEvent(object()->find("mask"), closeTip, true, "");
}

void StreakPopup::onFirstFrame() {
    PopupWithTips::onFirstFrame();
    BindButton(CloseBut, whenOpen([this] { onClickClose(); }));
    BindButton(PlayBut, whenOpen([this] { onClickPlay(); }));
    BindButton(InfoBut, whenOpen([this] { showHelp(); }));
}

void StreakPopup::EscapeEvent() {
    // The back key counts only once the popup is fully shown.
    if (_state == WindowState::ShowComplete) onClickClose();
}

void StreakPopup::CleanOnDestroy() { PBase::SetSceneTouchEnable(true); }

void StreakPopup::showHelp() const {
    if (const auto help = PopupWindow::PopupWindowFactory::Create<PiggyBankInfoController>(std::string(helpTemplate())))
        help->Show("PopupUI4");
}

bool StreakPopup::showTimeLeft(int64_t seconds) {
    if (seconds > 0) lbTime->setText(Util::getLetterTime(seconds));
    // True tells the caller that time is up and the popup may react. With 5 seconds left it is
    // false; at 0 during the opening it is false too, so the caller has to ask again.
    return seconds <= 0 && _state == WindowState::ShowComplete;
}

}
