/*
 * Asks for an opinion and sends the player to support, to a feedback mail or to the shop's rating
 * page. PopupAssess leads to FiveStarRateScript on "like"; PopupAssessHappy offers feedback and
 * rating side by side. Both store the time of the question when they begin to show, and rateInShop
 * later replaces it with "-1". ISLAND_CHECK_NEXT must go out once per question, so PopupAssess and
 * its follower agree on who sends it.
 */
#include "game/ui/dialogs/rate_us_popups.h"

#include "engine/ui/graphic.h"
#include "game/config/tables/general.h"
#include "game/foundation/input/touch_binding.h"
#include "game/foundation/util/game_util.h"
#include "game/services/native/ts_native.h"
#include "game/services/support/ai_helper_mono.h"
#include "game/shell/i18n.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/ui/popup/popup_window_factory.h"

namespace zr {

namespace {

constexpr const char* kAskedAt = "RateUsOptime";

void rememberQuestion() { PlayerPrefsEx::SetString(kAskedAt, GameUtil::GetTimeStamp()); }

void setText(const Ref<engine::Text>& label, const std::string& key) { label->setText(GameUtil::GetLocalText(key)); }

void onButton(const ObjectRef& button, Callback action) {
    GameUtil::AddClickButtonEvent(button, [action = std::move(action)](auto&, auto&) { action(); });
}

const CommonTemplate* channel() { return CommonTemplateByte::Tem({TSNative::Instance()->GetChannelName()}); }

// Without a network or a row for the channel it returns early, and the stored time of the question
// stays. The "-1" is written only after the rating call was made, not after a rating was given.
void rateInShop() {
    const auto native = TSNative::Instance();
    if (!native->IsNetworkAvailable()) return native->ShowMessageBox(I18N::Get("CHECK_NETWORK"));
    const auto* shop = channel();
    if (!shop) return engine::logError("no rating page for the channel ", native->GetChannelName());
    native->FirstTimeRating("", shop->RATE_MESSAGE, shop->RATE_URL);
    PlayerPrefsEx::SetString(kAskedAt, "-1");
}

}

// Like or dislike

void PopupAssess::onAwake() {
    onButton(closeBtn, [this] { Hide(); });
    onButton(dislikeBtn, [this] {
        AiHelperMono::getInstance()->Show(EAiHelpEntrance::rateUs);
        Hide();
    });
    onButton(likeBtn, [this] { like(); });
}

void PopupAssess::OnBeginShow() {
    PopupWindowBase::OnBeginShow();
    setText(title, "UI_rateus_happy_text1");
    setText(desc, "UI_rateus_happy_text2");
    setText(dislikeBtnText, "UI_rateus_happy_text3");
    setText(likeBtnText, "UI_rateus_happy_text4");
    rememberQuestion();
}

void PopupAssess::like() {
    const auto stars = PopupWindow::PopupWindowFactory::Create<FiveStarRateScript>();
    // Must be set before Hide, because OnBeginHide reads it. With stars created it is false, and
    // the event waits until they close; if creation failed it is true, and this popup sends the
    // event itself.
    isClose = !stars;
    Hide();
    if (!stars) return;
    stars->OnClose.add([] { dispatch<ISLAND_CHECK_NEXT>(); });
    stars->Show();
}

void PopupAssess::OnBeginHide() {
    // Covers close and dislike too, since isClose starts out true.
    if (isClose) dispatch<ISLAND_CHECK_NEXT>();
    PopupWindowBase::OnBeginHide();
}

// Feedback or stars

void PopupAssessHappy::onAwake() {
    BindCloseButton("close");
    onButton(feedbackBtn, [this] {
        const auto native = TSNative::Instance();
        const auto* shop = channel();
        // Without a row for the channel the text is just the version name.
        native->CallAction_Void(2, (shop ? shop->EMAIL_FEEDBACK : "") + native->GetThisAppVerName());
        Hide();
    });
    onButton(scoreBtn, [this] {
        Hide();
        rateInShop();
    });
}

void PopupAssessHappy::OnBeginShow() {
    PopupWindowBase::OnBeginShow();
    setText(title, "UI_rateus_happy_b_text1");
    setText(desc, "UI_rateus_happy_b_text2");
    setText(feedbackBtnText, "UI_rateus_happy_b_text3");
    setText(scoreBtnText, "UI_rateus_happy_b_text4");
    rememberQuestion();
}

// Five stars

void FiveStarRateScript::onAwake() {
    BindCloseButton("close");
    GameUtil::AddClickEvent(laterBtn, [this](auto&, auto&) { Hide(); });
    GameUtil::AddClickEvent(okBtn, [this](auto&, auto&) {
        Hide();
        rateInShop();
    });
}

void FiveStarRateScript::OnBeginShow() {
    PopupWindowBase::OnBeginShow();
    setText(title, "UI_rateus_happy_b_text4");
    setText(desc, "UI_rateus_button_info");
    setText(laterBtnText, "UI_rateus_button_1star_text");
    setText(okBtnText, "UI_rateus_button_5star_text");
}

}
