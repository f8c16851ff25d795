/*
 * Declares the settings page and the two popups that open from it, for the language and for the
 * drop mode. Each binds its buttons and fills its texts when it is shown, so the object references
 * must be set by then. The popups share no members; what they change passes through stored
 * settings and events.
 */
#pragma once
#include "game/ui/popup/popup_window_base.h"

namespace engine {
class Text;
enum class SystemLanguage;
}
namespace TSLibraryVestaDynamicTexture {
class DynamicTextureHolder;
}

namespace PopupWindow {

class PopupGameSetting : public PopupWindowBase {
public:
    void OnBeginShow() override;
    void OnBeginHide() override;

    ObjectRef container, _privacyBtn, _musicOhterBtn, _musicBGMBtn, _contactBtn, _userTermsBtn, _dropmodeBtn;
    ObjectRef _closeBtn, _languageBtn, _facebookCodeBtn;
    FIELDS_OF(PopupWindowBase, container, _privacyBtn, _musicOhterBtn, _musicBGMBtn, _contactBtn, _userTermsBtn,
              _dropmodeBtn, _closeBtn, _languageBtn, _facebookCodeBtn)

private:
    // Defined in the source file, which is enough because the header uses it only by reference.
    struct Switch;
    void setUpAddresses();
    // Serves both sound buttons; `kind` is copied into the click handler, so a temporary will do.
    void setUpSwitch(const ObjectRef& button, const Switch& kind);
    void setUpDropMode();
    void openDropMode();
    void refreshDropMode();
    void refreshLogin();
    void onLogin(bool isLoggedIn);
    // A copy of the login state, read at each show and then updated by onLogin.
    bool isLogin = false;
};

}

namespace zr {

/// Choosing another language loads the game anew.
class PopupChooseLanguage : public PopupWindow::PopupWindowBase {
public:
    void OnBeginShow() override;

    ObjectRef baseBtn, closeBtn;
    FIELDS_OF(PopupWindowBase, baseBtn, closeBtn)

private:
    // Redraws all language buttons, so the former choice loses its mark as well.
    void refresh();
    void choose(engine::SystemLanguage language);
};

/// How many taps throw a food away.
class PopupDropMode : public PopupWindow::PopupWindowBase {
public:
    void OnBeginShow() override;
    void OnShowComplete() override;
    void OnBeginHide() override;

    Ref<TSLibraryVestaDynamicTexture::DynamicTextureHolder> doubleClickBtn, tripleClickBtn;
    Ref<engine::Text> title, doubleClickText, tripleClickText;
    // The marks of the chosen mode; showMode keeps exactly one of them active.
    ObjectRef doubleClickChoose, tripleClickChoose;
    FIELDS_OF(PopupWindowBase, doubleClickBtn, tripleClickBtn, title, doubleClickText, tripleClickText,
              doubleClickChoose, tripleClickChoose)

protected:
    void onAwake() override { BindCloseButton("close"); }

private:
    void choose(int taps);
    void showMode(int taps);
};

struct GameSettingUtil {
    static const std::vector<std::string>& iconListNames();  ///< the icons of the settings page, in their order
};

}
