#pragma once
#include "game/ui/popup/popup_window_base.h"

namespace zr {

/// The progress of a collection.
// TODO: show the milestones and pay their rewards.
class CommonCollectionMainController : public PopupWindow::PopupWindowBase {
protected:
    void onAwake() override { BindCloseButton("close"); }
};

}
