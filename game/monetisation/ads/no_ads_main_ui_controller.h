#pragma once
#include "game/ui/popup/popup_window_base.h"

namespace zr {

/// Sells the end of interstitials and banners.
class NoAdsMainUIController : public PopupWindow::PopupWindowBase {
public:
    Callback closeBtnAction;  ///< runs when the player closes it

    void Init();
    void EscapeEvent() override { engine::click(CloseButton); }

protected:
    void onAwake() override;
};

}
