/*
 * Turns a tap into a popup: the class name is looked up in the registry, checked with CanClick,
 * then built and shown, and a failed step ends the tap there.
 */
#include "game/ui/hud/entrance_icon.h"

#include "game/foundation/input/touch_binding.h"
#include "game/services/native/ts_native.h"
#include "game/ui/popup/popup_window_factory.h"

namespace zr {

void EntranceIcon::onFirstFrame() {
    // onClick is virtual, so a derived icon's override handles the tap.
    GameUtil::AddClickButtonEvent(object(), [this](auto&, auto&) { onClick(); });
}
void EntranceIcon::onClick() {
    const auto* known = engine::registry().find(popup);
    if (!known || !TSNative::CanClick(popup)) return;
    const auto made = PopupWindow::PopupWindowFactory::Create(*known->info);
    if (const auto window = engine::as<PopupWindow::PopupWindowBase>(made)) window->Show();
}

}
