/*
 * Wires the buttons of the account dialogs and fills in their labels. Buttons are bound on awake,
 * or for the ban dialog once it is fully shown, and a tap hides the popup, runs the callback set
 * by the opener, or both. Callbacks are tested when the tap comes, so an opener may set them after
 * creating the popup or leave them empty.
 */
#include "game/ui/dialogs/account_popups.h"

#include "engine/ui/graphic.h"
#include "game/foundation/input/touch_binding.h"
#include "game/foundation/util/game_util.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/services/support/ai_helper_mono.h"
#include "game/sound/sound_manager.h"
#include "game/state/game_world.h"

namespace PopupWindow {

namespace GameUtil = zr::GameUtil;

namespace {

void onClick(const ObjectRef& button, Callback action) {
    // Drops the two event arguments, which no dialog here needs.
    GameUtil::AddClickEvent(button, [action = std::move(action)](auto&, auto&) { action(); });
}

std::string levelText(int level) { return engine::format(GameUtil::GetLocalText("UI_facebook_lv"), level); }

void report(const zr::BrightmoorHelper::Values& values) {
    zr::BrightmoorHelper::Track(zr::GameWorld::BMFuncPopup, values);
}

}

// Sign-in

void PopupFacebookConnect::onAwake() {
    onClick(CloseButton, [this] { EscapeEvent(); });
    onClick(LoginButton, [this] {
        zr::SoundManager::ExecuteEvent("Common_Button");
        if (LoginCallback) LoginCallback();
    });
}

void PopupFacebookConnect::EscapeEvent() {
    Hide();
    // Runs even when Hide returned early because the popup was not fully shown.
    if (CloseAction) CloseAction();
}

void PopupFacebookConnect::Hide(float delay, bool, bool isPlaySound) {
    // A call during opening or a second one during closing does nothing, so the closing report is
    // sent once per showing.
    if (_state != WindowState::ShowComplete) return;
    // The mask argument is ignored: the base gets false whatever the caller passes.
    // PopupFacebookLoad does the same.
    PopupWindowBase::Hide(delay, false, isPlaySound);
    report({9, 2});
}

void PopupFacebookConnect::SendShowDialogBM(int popupSrc) {
    _popupSrc = popupSrc;
    report({9, 0, _popupSrc});
}

// Two saved games

void PopupFacebookLoad::onAwake() {
    auto choose = [this](bool local) {
        // After Hide has set isClose, taps that land while the popup fades out give no second
        // answer. The popup does not hide itself here.
        if (!isClose && SureAction) SureAction(local, false);
    };
    onClick(LocalButton, [choose] { choose(true); });
    onClick(ServerButton, [choose] { choose(false); });
}

void PopupFacebookLoad::Hide(float delay, bool, bool isPlaySound) {
    if (_state != WindowState::ShowComplete) return;  // still opening: its buttons must go on to answer
    PopupWindowBase::Hide(delay, false, isPlaySound);
    isClose = true;
}

void PopupFacebookLoad::RefreshTime(const std::string& update_time_local, const std::string& update_time_server) {
    auto show = [](const Ref<engine::Text>& label, int64_t time) {
        // The clock's offset is added before formatting: 86400 at an offset of 7200 seconds reads
        // 1970-01-02 02:00:00.
        const engine::Date date = engine::dateOf(time + engine::clock().offset(time));
        label->setText(engine::formatDate(date, "yyyy-MM-dd HH:mm:ss"));
    };
    show(mTimeLocal, engine::tryParseInt64(update_time_local).value_or(GameUtil::GetTimeStampL()));
    // An unreadable server time counts as 0 and shows the start of 1970, shifted by the offset.
    show(mTimeServer, engine::tryParseInt64(update_time_server).value_or(0));
}

void PopupFacebookLoad::RefreshDiamond(int localDiamond, int serverDiamond) {
    mDiamondLocal->setText(engine::toText(localDiamond));
    mDiamondServer->setText(engine::toText(serverDiamond));
}

void PopupFacebookLoad::RefreshLevel(int localLevel, int serverLevel) {
    mLevelLocal->setText(levelText(localLevel));
    mLevelServer->setText(levelText(serverLevel));
}

void PopupFacebookNotice01::onAwake() {
    onClick(YesButton, [this] {
        Hide();
        if (YesAction) YesAction();
    });
    for (const auto& button : {ExitButton, CloseButton}) onClick(button, [this] { Hide(); });
}

void PopupFacebookNotice01::RefreshLevel(int level) { mLevel->setText(levelText(level)); }
void PopupFacebookNotice01::RefreshDiamond(int diamod) { mDiamond->setText(engine::toText(diamod)); }

// Notices and signing out

void PopupFacebookNotice02::onAwake() {
    for (const auto& button : {CloseButton, ContinueButton}) onClick(button, [this] { Hide(); });
}

void PopupFacebookNotice02::RefreshNotice(const std::string& noticekey) {
    const std::string text = GameUtil::GetLocalText(noticekey);
    // An empty translation leaves the label as it was.
    if (!text.empty()) NoticeText->setText(text);
}

void PopupFacebookYesOrNo::onAwake() {
    // The callback named YesAction belongs to ExitButton here; YesButton merely closes.
    onClick(ExitButton, [this] {
        Hide();
        if (YesAction) YesAction();
    });
    for (const auto& button : {YesButton, CloseButton}) onClick(button, [this] { Hide(); });
}

// Ban

void BlockAccount::OnShowComplete() {
    PopupWindowBase::OnShowComplete();
    // Bound once the popup is fully shown, so a tap during the opening has no effect.
    BindUpClick(SupportButton, [] {
        if (GameUtil::CanClick("SupportButton_click", 3))
            zr::AiHelperMono::getInstance()->Show(zr::EAiHelpEntrance::blockAccount);
    });
}

}
