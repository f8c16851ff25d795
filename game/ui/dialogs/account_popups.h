#pragma once
#include "game/ui/popup/popup_window_base.h"

namespace engine {
class Text;
}

/// What the sign-in and the cloud save ask the player. The popups show what they are given and hand the choice back.
namespace PopupWindow {

/// Invites to sign in. It stays open while the sign-in runs.
class PopupFacebookConnect : public PopupWindowBase {
public:
    void SendShowDialogBM(int popupSrc);  ///< after `Show`: which place invited
    void EscapeEvent() override;
    void Hide(float delay = kHideDelay, bool isHideMask = true, bool isPlaySound = true) override;

    Callback LoginCallback, CloseAction;
    ObjectRef LoginButton;
    FIELDS_OF(PopupWindowBase, LoginButton)

protected:
    void onAwake() override;

private:
    int _popupSrc = 0;
};

/// The choice between two saved games. Only the player's answer ends it.
class PopupFacebookLoad : public PopupWindowBase {
public:
    /// Seconds since 1970; no local time means now.
    void RefreshTime(const std::string& update_time_local, const std::string& update_time_server);
    void RefreshDiamond(int localDiamond, int serverDiamond);
    void RefreshLevel(int localLevel, int serverLevel);
    void EscapeEvent() override {}
    void Hide(float delay = kHideDelay, bool isHideMask = true, bool isPlaySound = true) override;

    std::function<void(bool isLocal, bool)> SureAction;  ///< who opened the popup closes it
    Ref<engine::Text> mTimeLocal, mTimeServer, mDiamondLocal, mDiamondServer, mLevelLocal, mLevelServer;
    ObjectRef LocalButton, ServerButton;
    FIELDS_OF(PopupWindowBase, mTimeLocal, mTimeServer, mDiamondLocal, mDiamondServer, mLevelLocal, mLevelServer,
              LocalButton, ServerButton)

protected:
    void onAwake() override;

private:
    bool isClose = false;
};

/// Asks once more before a saved game replaces the other.
class PopupFacebookNotice01 : public PopupWindowBase {
public:
    void RefreshLevel(int level);
    void RefreshDiamond(int diamod);

    Callback YesAction;
    Ref<engine::Text> mDiamond, mLevel;
    ObjectRef ExitButton, YesButton;
    FIELDS_OF(PopupWindowBase, mDiamond, mLevel, ExitButton, YesButton)

protected:
    void onAwake() override;
};

/// A notice with one text.
class PopupFacebookNotice02 : public PopupWindowBase {
public:
    void RefreshNotice(const std::string& noticekey);

    ObjectRef ContinueButton;
    Ref<engine::Text> NoticeText;
    FIELDS_OF(PopupWindowBase, ContinueButton, NoticeText)

protected:
    void onAwake() override;
};

/// Asks before signing out. `ExitButton` signs out, `YesButton` stays.
class PopupFacebookYesOrNo : public PopupWindowBase {
public:
    Callback YesAction;
    ObjectRef ExitButton, YesButton;
    FIELDS_OF(PopupWindowBase, ExitButton, YesButton)

protected:
    void onAwake() override;
};

/// Tells a banned player, and stays.
class BlockAccount : public PopupWindowBase {
public:
    void EscapeEvent() override {}
    void OnShowComplete() override;

    ObjectRef SupportButton;
    FIELDS_OF(PopupWindowBase, SupportButton)
};

}
