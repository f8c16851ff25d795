#pragma once
#include "game/config/rewards.h"
#include "game/ui/popup/popup_window_base.h"

namespace zr {

/// Sells a pack of one boost for gems.
class BuyBoostTip : public PopupWindow::PopupWindowBase {
public:
    // Both also show it
    void Init(BoostType type);
    void Init(const std::shared_ptr<BoostConfig>& boost);
};

}
