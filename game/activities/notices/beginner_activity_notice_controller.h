#pragma once
#include "game/ui/popup/popup_window_base.h"

namespace zr {

/// Tells a new player which activity opens soon. However it closes, the arrival chain moves on.
class BeginnerActivityNoticeController : public PopupWindow::PopupWindowBase {
public:
    int _activityId = 0;

    void init(int activityId, Callback callback = {});
    void EscapeEvent() override { engine::click(CloseButton); }

protected:
    void onAwake() override;
};

}
