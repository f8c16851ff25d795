#pragma once
#include "game/ui/popup/popup_window_base.h"

namespace zr {

/// The list of achievements.
// TODO: show each with its stars and progress, and let the player claim them.
class PopAchievement : public PopupWindow::PopupWindowBase {
protected:
    void onAwake() override { BindCloseButton("close"); }
};

}
