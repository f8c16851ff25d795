#pragma once
#include "game/ui/popup/popup_window_base.h"

namespace zr {

/// Tells that completed levels are open again.
class ExtraJobTip : public PopupWindow::PopupWindowBase {
public:
    void SetImg(const std::string& imgPath, const std::string& ImgName);  ///< empty texts keep the template's picture

    ObjectRef close, okBtn, Img;
    FIELDS_OF(PopupWindowBase, close, okBtn, Img)

protected:
    void onAwake() override;
};

}
