#include "game/retention/wheel/turn_table_entrance_controller.h"

#include "game/foundation/input/touch_binding.h"
#include "game/retention/wheel/turn_table_ui_view.h"
#include "game/ui/popup/popup_window_factory.h"

namespace zr {

void TurnTableEntranceController::onFirstFrame() {
    GameUtil::ClearClick(object());
    GameUtil::AddClickButtonEvent(object(), [](auto&, auto&) {
        if (const auto wheel = PopupWindow::PopupWindowFactory::Create<TurnTableUIView>())
            wheel->Show("", true, "Common_PopupNormals");
    });
}

}
