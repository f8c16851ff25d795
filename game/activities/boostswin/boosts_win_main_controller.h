#pragma once
#include "game/ui/popup/popup_window_base.h"

namespace zr {

/// The streak of wins and what it lends.
// TODO: show its stages.
class BoostsWinMainController : public PopupWindow::PopupWindowBase {
protected:
    void onAwake() override { BindCloseButton("close"); }
};

}
