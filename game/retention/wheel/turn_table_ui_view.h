#pragma once
#include "game/ui/popup/popup_window_base.h"

namespace zr {

/// The lucky wheel.
// TODO: show its prizes, spin it and pay.
class TurnTableUIView : public PopupWindow::PopupWindowBase {
protected:
    void onAwake() override { BindCloseButton("close"); }
};

}
