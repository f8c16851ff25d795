#pragma once
#include "game/ui/popup/popup_window_base.h"

namespace zr {

/// Says that a purchase did not go through, and offers to try again. Should the goods come after all, it closes: whoever
/// tried again would pay for more.
class PurchaseFailedPop : public PopupWindow::PopupWindowBase {
public:
    void Init(Callback retryCall);  ///< also shows it
    void OnShowComplete() override;

    ObjectRef _retry, _close;
    FIELDS_OF(PopupWindowBase, _retry, _close)

private:
    void retry(const Callback& retryCall);
    void closeIfDelivered();
    int purchases_ = 0;  // when it opened
};

}
