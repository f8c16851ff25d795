#pragma once
#include "game/ui/popup/popup_window_base.h"

namespace zr {

/// The way into the marathon.
// TODO: show the run and its boxes.
class MarathonChoiceController : public PopupWindow::PopupWindowBase {
protected:
    void onAwake() override { BindCloseButton("close"); }
};

}
