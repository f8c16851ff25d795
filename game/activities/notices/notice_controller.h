#pragma once
#include "game/ui/popup/popup_window_base.h"

namespace engine {
class Skeleton;
}

namespace zr {

/// A question with yes and no, or a notice with one button. All texts are given as keys.
class NoticeController : public PopupWindow::PopupWindowBase {
public:
    Ref<engine::Text> lblContent, lblOk, lblOk0, lblCancel, lblTitle;
    ObjectRef btnClose, ndYes, ndNo, ndOk;
    Ref<engine::Skeleton> Sk;
    void fields(engine::Fields& f) override;

    Callback cancelCallback, okHandler, yesHandler, noHandler;

    using PopupWindowBase::createAndPopup;
    /// Fills it; the caller then shows it.
    void createAndPopup(const std::string& content, Callback yesHandler, Callback noHandler, const std::string& yesStr,
                        const std::string& noStr, bool hasCloseBtn, const std::string& titleStr);
    void init(const std::string& content, Callback yesHandler, Callback noHandler);
    void setButtonString(const std::string& yesStr, const std::string& noStr);
    void setCancelCallback(Callback cb) { cancelCallback = std::move(cb); }  ///< runs in place of the no handler
    void onOk();
    void onYes();
    void onNo();
    void EscapeEvent() override;  ///< leaves it open: the question needs an answer

protected:
    void onFirstFrame() override;

private:
    void leave();
};

}
