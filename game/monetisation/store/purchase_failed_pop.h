#pragma once
#include "game/ui/popup/popup_window_base.h"

namespace zr {

/// Says that a purchase did not go through, and offers to try again.
class PurchaseFailedPop : public PopupWindow::PopupWindowBase {
public:
    void Init(Callback retryCall);  ///< also shows it

    ObjectRef _retry, _close;
    FIELDS_OF(PopupWindowBase, _retry, _close)

private:
    void retry(const Callback& retryCall);
};

}
