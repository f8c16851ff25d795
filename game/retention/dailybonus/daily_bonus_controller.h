#pragma once
#include "game/ui/popup/popup_window_base.h"

namespace zr {

/// The bonus for seven days in a row.
// TODO: show the days, and pay the one that can be claimed.
class DailyBonusController : public PopupWindow::PopupWindowBase {
public:
    void OnBeginShow() override;

protected:
    void onAwake() override { BindCloseButton("close"); }
};

}
