#pragma once
#include "game/ui/popup/popup_window_base.h"

namespace engine {
class Button;
class Text;
}

namespace PopupWindow {

/// The launch waits until this is dismissed. It stands outside the pages, so it listens for the back key itself.
class PopupUpdateTips : public PopupWindowBase {
public:
    bool isAddWindow() const override { return false; }
    void RefreshUI(bool isForceUpdate);  ///< forced: only the shop's button; the back key works all the same
    void OnBeginShow() override;
    void EscapeEvent() override;

    bool IsPass = false;  ///< the player wants to go on without the update
    ObjectRef btnOk, btnLater, btnClose;
    FIELDS_OF(PopupWindowBase, btnOk, btnLater, btnClose)

protected:
    void onLateFrame() override;
};

/// Asks whether to leave the game. There is at most one.
class PopupCommonYesOrNo : public PopupWindowBase {
public:
    static Ref<PopupCommonYesOrNo> create();  ///< none while there is one
    void OnShowComplete() override;

    ObjectRef CloseBtn, ExitBtn, ContiniueBtn;
    FIELDS_OF(PopupWindowBase, CloseBtn, ExitBtn, ContiniueBtn)
};

/// Copies a text to the clipboard.
class CopyBtn : public engine::Component {
public:
    Ref<engine::Button> copy;
    Ref<engine::Text> copyStr;
    FIELDS_OF(engine::Component, copy, copyStr)

protected:
    void onEnable() override;
    void onDisable() override;

private:
    void copyText();
};

}
