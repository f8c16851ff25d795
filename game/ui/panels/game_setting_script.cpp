/*
 * Builds a settings panel out of its config and wires the buttons. Show walks through the children
 * of the container, matches their names against the table from entries, and gives each match its
 * image, text and answer to a tap. The table refers to the panel's own members, so filling in an
 * entry fills the member that later steps read. Start runs on the first frame and needs the config
 * that Show has stored; it wires the close button, waits for the opening and then changes the
 * mask.
 */
#include "game/ui/panels/game_setting_script.h"

#include "game/foundation/input/event_trigger_listener.h"
#include "game/foundation/input/pointer_listener.h"
#include "game/foundation/setting_asset.h"
#include "game/foundation/util/vesta_helper.h"
#include "game/services/native/ts_native.h"
#include "game/shell/i18n.h"

namespace TAMSOR::CommonUI {

namespace {
constexpr int kContactAction = 2;

// Null when the button is missing, has too few children or the child has no image, so callers test
// the result. With two children, index 2 is already out of range.
Ref<engine::Image> imageOfChild(const Ref<engine::Image>& button, int index) {
    const auto child = button && index < button->object()->childCount() ? button->object()->child(index) : nullptr;
    return child ? child->get<engine::Image>() : nullptr;
}
void call(const Callback& callback) {
    if (callback) callback();
}
}

// One row of the button table. button refers to a member of the panel and text to the config, so a
// row must not outlive them; Show copies what a tap needs later.
struct GameSettingScript::Entry {
    const char* name;
    Ref<engine::Image>& button;
    const TMPInfo& text;
    Callback act;
    bool closes = false;  // the panel, before it acts
};

// Needs _config to be set. The texts are picked now, so the store text follows the purchase at
// this moment, while the actions read addresses and callbacks from _config when tapped.
std::vector<GameSettingScript::Entry> GameSettingScript::entries() {
    const GameSettingConfig& c = *_config;
    return {{"home", _homeBtn, c.HomeBtnTxt(), [this] { call(_config->onClickHome); }},
            {"music", _musicBtn, c.MusicBtnTxt(), [this] { refreshMusicIcon(); }},
            {"follow", _followBtn, c.FollowBtnTxt(), [this] { openPage(_config->followUrl, false); }},
            {"contactus", _contactBtn, c.ContactUsBtnTxt(),
             [this] { zr::TSNative::Instance()->CallAction_Void(kContactAction, _config->contactUrl); }},
            {"store", _storeBtn, c.GetStoreBtnTxt(), [this] { call(_config->onClickStore); }, true},
            {"rateus", _rateUsBtn, c.RateUsBtnTxt(),
             [this] { zr::TSNative::Instance()->PromptForRating(/*title=*/"", /*msg=*/"", _config->rateUsUrl); }},
            {"forparents", _forParentsBtn, c.ForParentsBtnTxt(), [this] { openPage(_config->forParentsUrl, true); }},
            {"userterms", _userTermsBtn, c.UserTermsBtnTxt(), [this] { openPage(_config->userTermsUrl, true); }},
            {"privacy", _privacyBtn, c.PrivacyBtnTxt(), [this] { openPage(_config->privacyUrl, true); }},
            {"show", _showBtn, c.ShowBtnTxt(),
             [this] { zr::TSNative::Instance()->ShowAwardDialog(_config->appId, _config->awardsUrl); }, true},
            {"logout", _logoutBtn, c.LogoutBtnTxt(), [this] { call(_config->onLogout); }}};
}

void GameSettingScript::Show(const Ref<GameSettingConfig>& config, const ObjectRef& tran) {
    // Comes before entries(), which reads it.
    _config = config;
    mOrigin = tran;
    const std::vector<Entry> all = entries();
    for (const auto& child : container->children()) {
        const auto label = child->childCount() > 0 ? child->getInChildren<engine::Text>() : nullptr;
        // Stands before the lookup by name, so a label gets its font and colour even when its
        // child is no button of the table.
        if (label) {
            label->setFont(config->Font());
            label->setColor({0.176f, 0.176f, 0.176f});
        }
        if (child->name() == "closeBtn") {
            closeBtn = child->get<engine::Graphic>();
            Extensions::OnUpClick(child, [this](auto&, auto&) {
                PlaySound("close");
                Close(_config->closePanelTime, _config->closePanelCurve);
            });
        }
        // The match is exact, capitals included. Decoration and closeBtn drop out here, since the
        // table has no row for them.
        const auto entry = std::ranges::find(all, child->name(), &Entry::name);
        if (entry == all.end()) continue;
        // Writes through the reference into the panel's member, for example _storeBtn, which
        // setUpStore uses right after.
        entry->button = child->get<engine::Image>();
        if (label) TMPInfoExtensions::Set(label, entry->text);
        if (child->name() == "store") {
            setUpStore(label);
            if (isStoreOff()) continue;  // no click
        }
        // act and closes are captured by value because the table ends with Show, while taps come
        // later.
        Extensions::OnUpClick(child, [this, act = entry->act, closes = entry->closes](auto& button, auto&) {
            // Runs before act, so a game that switches the music here gets the right icon: the
            // action of the music button merely asks getMusicState again.
            if (onClickedBtn) onClickedBtn(button->name());
            engine::killTweensOf(button);
            PlaySound("button");
            if (closes) Close(_config->closePanelTime, _config->closePanelCurve);
            act();
        });
    }
    // After the loop, which is where _musicBtn is found. A template without that button needs no
    // getMusicState here.
    if (_musicBtn) {
        _musicIcon = imageOfChild(_musicBtn, 2);
        refreshMusicIcon();
    }
    _followIcon = imageOfChild(_followBtn, 0);
    if (_followIcon) _followIcon->setSprite(config->FollowBtnIcon());
}

// Needs _storeBtn. A store that is off hides its children and turns into the logo at that
// picture's own size; otherwise the purchased badge is set up.
void GameSettingScript::setUpStore(const Ref<engine::Text>& label) {
    if (isStoreOff()) {
        for (const auto& child : _storeBtn->object()->children()) child->setActive(false);
        _storeBtn->setSprite(_config->StoreBtnBg());
        _storeBtn->setNativeSize();
    } else if ((_purchasedIcon = imageOfChild(_storeBtn, 2))) {
        // After a purchase with isStore false the badge stays hidden; there the button text tells
        // of it.
        _purchasedIcon->object()->setActive(_config->IsPurchased() && _config->isStore);
        _purchasedIcon->setSprite(_config->PurchasedIcon());
        _purchasedIcon->setNativeSize();
    }
    if (const auto icon = imageOfChild(_storeBtn, 0)) icon->setSprite(_config->GetStoreBtnIconImg());
    if (label) label->setSize(50);
}

// Off only in Chinese, and there also when the settings asset is missing. In another language the
// switch has no effect.
bool GameSettingScript::isStoreOff() const {
    const auto settings = zr::SettingReader::ScriptableObject();
    return zr::I18N::isChinese() && !(settings && settings->isChineseStoreEnable);
}

void GameSettingScript::refreshMusicIcon() {
    if (!getMusicState) return engine::logError("the settings panel needs getMusicState");
    if (_musicIcon) _musicIcon->setSprite(getMusicState() ? _config->MusicOff() : _config->MusicOn());
}

void GameSettingScript::openPage(const std::string& url, bool inside) {
    zr::TSNative::Instance()->OpenURL(url, inside);
}

engine::Routine GameSettingScript::Start() {
    if (closeBtn)
        MODULE::EventTriggerListener::Get(closeBtn->object())->OnClick = [this](const ObjectRef&,
                                                                                engine::PointerEvent&) {
            closeByButton(_config->closePanelTime, _config->closePanelCurve);
        };
    // The mask changes only after the opening has run to its end.
    co_await Open(nullptr, _config->openPanelTime, _config->openPanelCurve);
    ChangeMask(true, false);
}

}
