/*
 * Runs the settings page and the popups for language and drop mode that it opens. A tap writes the
 * preference or game data first and then redraws from the new value, so the picture follows what
 * is stored. The page listens for the login event while it is shown and redraws the drop mode when
 * that popup closes. A new language goes further: it is stored, passed to LanguageManager and
 * followed by a scene change. Most steps are also reported to analytics.
 */
#include "game/ui/dialogs/settings_popups.h"

#include "engine/ui/graphic.h"
#include "game/foundation/input/touch_binding.h"
#include "game/foundation/util/game_util.h"
#include "game/services/account/network_manager.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/services/native/ts_native.h"
#include "game/services/service_setting_asset.h"
#include "game/services/support/ai_helper_mono.h"
#include "game/shell/customer_language.h"
#include "game/shell/language_manager.h"
#include "game/shell/middle_loading_scene.h"
#include "game/shell/p_base.h"
#include "game/sound/sound_manager.h"
#include "game/state/economy/game_data_manager.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/game_world.h"
#include "game/state/global_config.h"
#include "game/state/progress/level_helper.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/ui/dynamic_texture/dynamic_texture_holder.h"
#include "game/ui/popup/popup_window_factory.h"

namespace zr {

namespace {

using PopupWindow::PopupWindowFactory;
using TSLibraryVestaDynamicTexture::DynamicTextureHolder;

constexpr int kTwoTaps = 2, kThreeTaps = 3;

void report(const BrightmoorHelper::Values& values) { BrightmoorHelper::Track(GameWorld::BMFuncPopup, values); }

// The button needs a child "name" with a Text; the label is returned so that the caller can colour
// it.
Ref<engine::Text> setLabel(const ObjectRef& button, const std::string& key) {
    const auto label = button->findDeep("name")->get<engine::Text>();
    label->setText(GameUtil::GetLocalText(key));
    return label;
}
// A missing icon or one without a holder is skipped.
void setPicture(const ObjectRef& icon, const std::string& name) {
    if (const auto holder = icon ? icon->get<DynamicTextureHolder>() : nullptr) holder->spriteName(name);
}

}

}

namespace PopupWindow {

using namespace zr;

/// A sound switch: where it is stored, and what turns it.
struct PopupGameSetting::Switch {
    // `key` names the preference, `label` the text to translate; `mute` and `unMute` are sound
    // events.
    std::string key, label, mute, unMute;
    int reportId;
};

void PopupGameSetting::OnBeginShow() {
    PopupWindowBase::OnBeginShow();
    report({3, 0});
    // Paired with the unsubscribe in OnBeginHide; both must name the same event and method.
    subscribe({on<FACEBOOK_IS_LOGIN_IN>(this, &PopupGameSetting::onLogin)});
    setUpAddresses();
    BindUpClick(_languageBtn, [this] {
        Hide();
        if (const auto languages = PopupWindowFactory::Create<PopupChooseLanguage>()) languages->Show();
    });
    BindUpClick(_contactBtn, [] { AiHelperMono::getInstance()->Show(EAiHelpEntrance::contactBtn); });
    BindUpClick(_closeBtn, [this] {
        report({3, 2});
        Hide();
    });

    // The event tells only of changes, so the state at opening has to be asked for.
    isLogin = NetworkManager::getInstance()->IsLogin(ZRAuthLoginPlatform::FaceBook);
    refreshLogin();
    BindUpClick(_facebookCodeBtn, [this] {
        // isLogin is read at the tap, so the same button serves for login and logout. The label
        // changes when the event arrives, not here.
        if (isLogin)
            NetworkManager::getInstance()->LogoutAuthSystem();
        else
            NetworkManager::getInstance()->LoginAuthSystem(ZRAuthLoginPlatform::FaceBook, 92);
    });
    setUpSwitch(_musicOhterBtn, {"isMuteOtherOn", "UI_setting_sound", "MuteOther", "UnMuteOther", 31});
    setUpSwitch(_musicBGMBtn, {"isMuteBGMOn", "UI_setting_music", "MuteBGM", "UnMuteBGM", 33});
    setUpDropMode();
}

void PopupGameSetting::OnBeginHide() {
    unsubscribe({on<FACEBOOK_IS_LOGIN_IN>(this, &PopupGameSetting::onLogin)});
    PopupWindowBase::OnBeginHide();
}

void PopupGameSetting::setUpAddresses() {
    const auto settings = ServiceSettingAsset::Instance();
    // Without the settings asset the two buttons stay unbound.
    if (!settings) return;
    const bool google = TSNative::Instance()->GetChannelName() == "GOOGLE_PLAY";
    auto opens = [this](const ObjectRef& button, const std::string& address) {
        // The address is captured by value because the tap comes long after this method has
        // returned.
        BindUpClick(button, [address] { TSNative::Instance()->OpenURL(address, true); });
    };
    opens(_privacyBtn, google ? settings->privacyUrl : settings->otherChannelsPrivacyUrl);
    opens(_userTermsBtn, google ? settings->termsUrl : settings->otherChannelsTermsUrl);
}

void PopupGameSetting::onLogin(bool isLoggedIn) {
    isLogin = isLoggedIn;
    refreshLogin();
}
void PopupGameSetting::refreshLogin() {
    setLabel(_facebookCodeBtn, isLogin ? "UI_facebook_logout" : "UI_facebook_logon");
}

// Despite keys such as "isMuteOtherOn", 1 means that the sound is on, and a missing preference
// counts as 1. A first tap therefore reads 1, runs the mute event, stores 1 - 1 = 0, shows
// "music_off" and reports 0; the next one reverses this.
void PopupGameSetting::setUpSwitch(const ObjectRef& button, const Switch& kind) {
    setLabel(button, kind.label)->setColor({1, 1, 1, 1});
    // The icon is taken by position, so the order of the button's children matters. The lambda
    // holds copies, since the click handler keeps using it later.
    auto refresh = [icon = button->child(2), key = kind.key] {
        setPicture(icon, PlayerPrefsEx::GetInt(key, 1) == 1 ? "music_on" : "music_off");
    };
    refresh();
    BindUpClick(button, [kind, refresh] {
        const int now = PlayerPrefsEx::GetInt(kind.key, 1);
        SoundManager::ExecuteEvent(now == 1 ? kind.mute : kind.unMute);
        PlayerPrefsEx::SetInt(kind.key, 1 - now);
        refresh();
        report({3, 1, "", kind.reportId, 1 - now});
        // Played after the mute or unmute event, so the new setting is already in force.
        SoundManager::ExecuteEvent("Common_Button");
    });
}

// The button stays hidden until the level in GlobalConfig::dropModeLevel is passed.
void PopupGameSetting::setUpDropMode() {
    const bool known = LevelHelper::isLevelPass(engine::toText(GlobalConfig::dropModeLevel));
    _dropmodeBtn->setActive(known);
    if (!known) return;
    refreshDropMode();
    setLabel(_dropmodeBtn, "UI_setting_throw_mode")->setColor({1, 1, 1, 1});
    BindUpClick(_dropmodeBtn, [this] { openDropMode(); });
}

void PopupGameSetting::refreshDropMode() {
    setPicture(_dropmodeBtn->findDeep("icon"),
               GameDataManager::GetDropMode() == kTwoTaps ? "icon_discard_01" : "icon_discard_02");
}

void PopupGameSetting::openDropMode() {
    SoundManager::ExecuteEvent("Common_Button");
    report({4, 0, 41});
    if (const auto modes = PopupWindowFactory::Create<PopupDropMode>()) {
        modes->Show();
        // The choice is made in the other popup, so the icon here is redrawn once that closes.
        modes->OnClose = {this, &PopupGameSetting::refreshDropMode};
    }
    // Sent right after opening, so it carries the mode in force before any choice;
    // PopupDropMode::choose reports the choice.
    report({3, 1, "", 32, GameDataManager::GetDropMode() == kTwoTaps ? kTwoTaps : kThreeTaps});
}

}

namespace zr {

// Language

void PopupChooseLanguage::OnBeginShow() {
    PopupWindowBase::OnBeginShow();
    BindUpClick(closeBtn, [this] { Hide(); });
    // The buttons come from the prefab: whatever carries a CustomerLanguage under "BG" becomes a
    // choice, with no list to maintain here.
    for (const auto& button : object()->findDeep("BG")->getAllInChildren<CustomerLanguage>())
        BindUpClick(button->object(), [this, button] { choose(button->language); });
    refresh();
}

void PopupChooseLanguage::refresh() {
    for (const auto& button : object()->findDeep("BG")->getAllInChildren<CustomerLanguage>()) {
        const bool chosen = button->language == currentLanguage();
        GameUtil::SetDynImage(button->object(), "UI/uioutput/common2/ui/common/common01",
                              chosen ? "button_special_03" : "button_special_04");
        button->RefreshMaterial(chosen);
    }
}

void PopupChooseLanguage::choose(engine::SystemLanguage language) {
    SoundManager::ExecuteEvent("Common_Button");
    // The current language ends here, which spares a needless reload.
    if (language == currentLanguage()) return;
    engine::logError("PopupChooseLanguage: ", nameOf(language));
    // Stored before LanguageManager is told, as that call carries no language itself.
    PlayerPrefsEx::SetString("UserSelectedLanguage", nameOf(language));
    LanguageManager::getInstance()->SetUserSelectedLanguage();
    refresh();
    // Blocks further taps during the quarter second in which the new choice is visible before the
    // scene changes.
    PBase::SetSceneTouchEnable(false);
    // Given no owner and capturing nothing, so it does not depend on this popup still being there.
    engine::delay(0.25, [] {
        GameWorld::getInstance()->enterMainSceneReason = EnterMainSceneReason::none;
        MiddleLoadingScene::GotoScene(2, false);
    });
}

// Throwing away

void PopupDropMode::OnBeginShow() {
    PopupWindowBase::OnBeginShow();
    title->setText(GameUtil::GetLocalText("UI_setting_throw_mode_02"));
    doubleClickText->setText(GameUtil::GetLocalText("UI_setting_throw_text1"));
    tripleClickText->setText(GameUtil::GetLocalText("UI_setting_throw_text2"));
    showMode(GameDataManager::GetDropMode());
}

// The choices are bound after the opening, while the current mode is already drawn in OnBeginShow.
void PopupDropMode::OnShowComplete() {
    PopupWindowBase::OnShowComplete();
    GameUtil::AddClickButtonEvent(doubleClickBtn->object(), [this](auto&, auto&) { choose(kTwoTaps); });
    GameUtil::AddClickButtonEvent(tripleClickBtn->object(), [this](auto&, auto&) { choose(kThreeTaps); });
}

void PopupDropMode::OnBeginHide() {
    PopupWindowBase::OnBeginHide();
    report({4, 2});
}

void PopupDropMode::choose(int taps) {
    // The handlers outlast the open state, so taps during the closing are turned away here.
    if (_state != WindowState::ShowComplete) return;
    GameDataManager::SetDropMode(taps);
    showMode(taps);
    report({4, 1, "", 41, taps});
}

// Any value other than 2 is drawn as three taps. For 3, `two` is false: the double button gets
// "frame_pattern02", the triple one "frame_pattern01" and the visible mark.
void PopupDropMode::showMode(int taps) {
    const bool two = taps == kTwoTaps;
    doubleClickBtn->spriteName(two ? "frame_pattern01" : "frame_pattern02");
    tripleClickBtn->spriteName(two ? "frame_pattern02" : "frame_pattern01");
    doubleClickChoose->setActive(two);
    tripleClickChoose->setActive(!two);
}

const std::vector<std::string>& GameSettingUtil::iconListNames() {
    // Built at the first call and kept, so the returned reference stays valid.
    static const std::vector<std::string> names{"privacy", "rateus", "contactus", "userterms"};
    return names;
}

}
