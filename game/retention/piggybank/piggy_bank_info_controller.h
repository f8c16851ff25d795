#pragma once
#include "game/ui/popup/popup_window_base.h"

namespace zr {

/// A help page whose items appear one after the other. A tap anywhere closes it.
class PiggyBankInfoController : public PopupWindow::PopupWindowBase {
public:
    void OnBeginShow() override;
    void OnShowComplete() override;

    std::vector<ObjectRef> infos;
    Ref<engine::Curve> aniCurve;
    ObjectRef mask;
    FIELDS_OF(PopupWindowBase, infos, aniCurve, mask)

private:
    void showItem(const ObjectRef& item);
};

}
