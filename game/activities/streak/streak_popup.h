#pragma once
#include "game/ui/popup/popup_window_base.h"

namespace zr {

/// A popup over which a box or a stage can show a tip. There is one tip at a time, and a tap beside it closes it.
class PopupWithTips : public PopupWindow::PopupWindowBase {
public:
    ObjectRef LastBox;  ///< the tip that is shown

    void showTip(const ObjectRef& tip);

protected:
    void onFirstFrame() override;
};

/// What the main popups of the marathon and of the winning streak share: countdown, buttons and help page.
class StreakPopup : public PopupWithTips {
public:
    Ref<engine::Text> lbTime;
    ObjectRef PlayBut, InfoBut, CloseBut;
    FIELDS_OF(PopupWindowBase, lbTime, PlayBut, InfoBut, CloseBut)

    Callback closeCallback;

    void EscapeEvent() override;
    void CleanOnDestroy() override;

protected:
    void onFirstFrame() override;
    virtual void onClickClose() = 0;
    virtual void onClickPlay() = 0;
    virtual const char* helpTemplate() const = 0;
    void showHelp() const;
    bool showTimeLeft(int64_t seconds);  ///< true when the time is over and the popup is able to close
};

}
