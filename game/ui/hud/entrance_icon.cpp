#include "game/ui/hud/entrance_icon.h"

#include "game/foundation/input/touch_binding.h"
#include "game/services/native/ts_native.h"
#include "game/ui/hud/hud_features.h"

namespace zr {

void EntranceIcon::onFirstFrame() {
    GameUtil::AddClickButtonEvent(object(), [this](auto&, auto&) { onClick(); });
}
void EntranceIcon::onClick() {
    if (!popup.empty() && TSNative::CanClick(popup)) HudFeatures::openPopup(popup);
}

}
