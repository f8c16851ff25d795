#pragma once
#include "game/ui/popup/popup_window_base.h"

namespace zr {

/// The boosts that the player owns.
// TODO: a card for each boost, with its count and its description.
class PopupBackpack : public PopupWindow::PopupWindowBase {
protected:
    void onAwake() override { BindCloseButton("close"); }
};

}
