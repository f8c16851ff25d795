#pragma once
#include "game/ui/popup/popup_window_base.h"

namespace zr {

/// The piggy bank with what it holds.
// TODO: show its gems, its limits and its time, and sell it.
class PiggyBankMainUIController : public PopupWindow::PopupWindowBase {
public:
    bool isClose = true;  ///< closing moves the arrival chain on; after a purchase the reward popup does

    void OnHideComplete() override;

protected:
    void onAwake() override { BindCloseButton("close"); }
};

}
