/*
 * Opens the popup named in `popup` on a click, unless the name is empty or `TSNative::CanClick`
 * refuses it.
 */
#include "game/ui/entrance_icon.h"

#include "game/foundation/touch_binding.h"
#include "game/services/ts_native.h"
#include "game/ui/hud_features.h"

namespace zr {

void EntranceIcon::onFirstFrame() {
    GameUtil::AddClickButtonEvent(object(), [this](auto&, auto&) { onClick(); });
}
void EntranceIcon::onClick() {
    if (!popup.empty() && TSNative::CanClick(popup)) HudFeatures::openPopup(popup);
}

}
