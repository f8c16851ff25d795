#pragma once
#include "game/ui/popup/popup_window_base.h"

namespace zr {

/// Says why there is no video. It lies above everything.
class NetworkTip : public PopupWindow::PopupWindowBase {
public:
    enum class NotworkState { NoNet, AdsNotReady };
    static Ref<NetworkTip> Show(NotworkState state);
    using PopupWindowBase::Show;

    Callback mCloseCallBack;  ///< runs once, when it has closed

protected:
    void onAwake() override;
};

}
