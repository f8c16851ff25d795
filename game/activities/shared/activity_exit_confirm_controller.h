#pragma once
#include "game/ui/popup/popup_window_base.h"

namespace zr {

/// A base for popups that ask whether a level is really left.
class ActivityExitConfirmController : public PopupWindow::PopupWindowBase {
public:
    std::function<void(bool)> funClosed;
    bool keepPlaying = false;

    /// Answers a moment later, when the popup may be gone.
    void _onExit() {
        if (funClosed) engine::delay(0.2, [answer = funClosed, playOn = keepPlaying] { answer(playOn); });
    }
};

/// A base for popups that hand out an activity's reward, and one entry of their lists.
class CommonRewardController : public PopupWindow::PopupWindowBase {};
struct ActivityRewardItem {};

}
