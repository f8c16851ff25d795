#pragma once
#include "game/ui/popup/popup_window_base.h"

namespace zr {

/// The daily tasks and their chest.
// TODO: a row for each task, the step bar and the chest.
class NewTaskController : public PopupWindow::PopupWindowBase {
protected:
    void onAwake() override { BindCloseButton("close"); }
};

}
