/*
 * Ties three small pieces of UI to the platform: an update notice that opens the shop page, a
 * question that quits the game, and a button that fills the clipboard. In the update notice,
 * later, close and the back key all go through EscapeEvent, which hides the popup and leaves
 * IsPass set for whoever waits on it.
 */
#include "game/ui/dialogs/application_popups.h"

#include "engine/app/app.h"
#include "engine/host/host.h"
#include "engine/ui/controls.h"
#include "engine/ui/input.h"
#include "game/config/tables/general.h"
#include "game/foundation/input/touch_binding.h"
#include "game/foundation/util/game_util.h"
#include "game/services/account/network_manager.h"
#include "game/services/native/ts_native.h"
#include "game/ui/popup/popup_window_factory.h"

namespace PopupWindow {

// Update

void PopupUpdateTips::OnBeginShow() {
    PopupWindowBase::OnBeginShow();
    IsPass = false;
    // The shop address is looked up at the tap, and without a row for the channel nothing happens.
    // The tap does not hide the popup.
    BindUpClick(btnOk, [] {
        const auto native = zr::TSNative::Instance();
        if (const auto* channel = zr::CommonTemplateByte::Tem({native->GetChannelName()}))
            native->OpenURL(channel->THIS_APP_STORE_URL, false);
    });
    BindUpClick(btnLater, [this] { EscapeEvent(); });
    BindUpClick(btnClose, [this] {
        engine::logError("[PopupUpdateTips]btnClose:", zr::GameUtil::GetTimeStampL());
        EscapeEvent();
    });
}

void PopupUpdateTips::RefreshUI(bool isForceUpdate) {
    btnOk->setActive(true);
    if (!isForceUpdate) return;
    btnLater->setActive(false);
    btnClose->setActive(false);
    if (const auto place = object()->findDeep("btnOkPos")) btnOk->setLocalPosition(place->localPosition());
}

void PopupUpdateTips::EscapeEvent() {
    Hide(0, /*isHideMask=*/true, /*isPlaySound=*/false);
    IsPass = true;
}

void PopupUpdateTips::onLateFrame() {
    if (!engine::input().backKey()) return;
    // A press during the opening or closing, or while a Facebook login is under way, is dropped.
    if (_state == WindowState::ShowComplete && !zr::NetworkManager::getInstance()->isLoginFaceBook) EscapeEvent();
}

// Leaving the game

Ref<PopupCommonYesOrNo> PopupCommonYesOrNo::create() {
    const std::string name = "PopupCommonYesOrNo";
    // The name is the lock: a new popup is given it below, and this search finds it. Callers must
    // expect null here and when creation fails.
    if (engine::find(name)) return nullptr;
    const auto popup = PopupWindowFactory::Create<PopupCommonYesOrNo>();
    if (popup) popup->object()->setName(name);
    return popup;
}

void PopupCommonYesOrNo::OnShowComplete() {
    PopupWindowBase::OnShowComplete();
    for (const auto& button : {CloseBtn, ContiniueBtn})
        zr::GameUtil::AddClickEvent(button, [this](auto&, auto&) { Hide(); });
    zr::GameUtil::AddClickEvent(ExitBtn, [quit = whenOpen(&engine::quitGame)](auto&, auto&) { quit(); });
}

// Clipboard

void CopyBtn::onEnable() {
    if (copy) copy->onClick.add({this, &CopyBtn::copyText});
}
void CopyBtn::onDisable() {
    if (copy) copy->onClick.remove({this, &CopyBtn::copyText});
}
void CopyBtn::copyText() {
    if (copyStr) engine::device().clipboard = copyStr->text();
}

}
