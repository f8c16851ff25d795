/*
 * Picks one of two prefabs by the reason, shows it and hands the tip back, or null if it could not
 * be created.
 */
#include "game/ui/dialogs/network_tip.h"

#include "game/ui/popup/popup_window_factory.h"

namespace zr {

Ref<NetworkTip> NetworkTip::Show(NotworkState state) {
    const char* path =
        state == NotworkState::NoNet ? "Prefabs/CommonUI/NoNet.prefab" : "Prefabs/CommonUI/AdsNotReady.prefab";
    const auto tip = PopupWindow::PopupWindowFactory::Create<NetworkTip>(path, engine::find("PopupUI_S"));
    if (!tip) return nullptr;
    tip->Show("Loading", true, "");
    tip->object()->setLocalPosition({0, 0, -1500});
    return tip;
}

void NetworkTip::onAwake() {
    BindCloseButton("close");
    OnClose.add([this] {
        // Read at the moment of closing, so a caller can still set it on the tip that Show
        // returned.
        if (mCloseCallBack) mCloseCallBack();
    });
}

}
