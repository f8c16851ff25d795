/*
 * Shows received rewards and lets the player collect them with one button. In both popups Init
 * shows the window and binds that button, the back key clicks it instead of closing directly, and
 * confirmed_ lets the callback run at most once however often it is tapped. The window hides after
 * a delay that the caller gives beforehand or the callback returns.
 */
#include "game/ui/dialogs/reward_popups.h"

#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "engine/ui/pointer.h"
#include "game/foundation/effects/particle_util.h"
#include "game/foundation/input/touch_binding.h"
#include "game/foundation/util/extensions.h"
#include "game/foundation/util/game_util.h"
#include "game/ui/dialogs/reward_cells.h"

namespace zr {

// Welcome back

void PopupWelcomeBack::Init(const std::vector<Reward>& datas, Callback confirmCallback, float delayHideTime) {
    Show("", true, "Common_PopupSpecial");
    showRewardRows(datas, _templete, _upContent, _downContent);
    GameUtil::AddClickButtonEvent(
        _confirm, [=, this](auto&, auto&) { whenOpen([&] { confirm(confirmCallback, delayHideTime); })(); });
}

void PopupWelcomeBack::confirm(const Callback& callback, float delayHideTime) {
    // Needed because the popup can stay on screen for delayHideTime seconds after the first tap.
    // The flag is not reset, so an instance serves one collection.
    if (std::exchange(confirmed_, true)) return;
    if (callback) callback();
    if (delayHideTime <= 0) return Hide();
    _confirm->setActive(false);
    engine::delay(delayHideTime, this, [this] { Hide(); });
}

void PopupWelcomeBack::OnShowComplete() {
    PopupWindowBase::OnShowComplete();
    // The effect sorts at +1 and the content at +20, which leaves room for particles behind the
    // content.
    GameUtil::playEffect("Particles/Partical_Prefab/Common/Welcomebacklizi", object(), sortingName, _sortingOrder + 1);
    Extensions::SetUISorting(frameCanvas->object(), _sortingOrder + 20, sortingName);
}

void PopupWelcomeBack::EscapeEvent() { engine::click(_confirm); }

PopupWindow::CurrencyState PopupWelcomeBack::SetWindowCurrencyStates() {
    return {.isLeft = true, .isUIMove = false, .isCanClick = false};  // no counter at all
}

// One reward

void CongratulationGet::Init(const Ref<engine::Sprite>& sprite, int num, std::function<float()> confirmCallback) {
    Show();
    _num->setText(engine::concat("<size=80%>X</size>", num));
    _image->setSprite(sprite);
    _image->setNativeSize();
    GameUtil::AddClickButtonEvent(_confirm, [this, confirmCallback = std::move(confirmCallback)](auto&, auto&) {
        // The state is tested first, so a tap during the opening does not use up the single
        // confirmation. confirmCallback has to be callable, as its result sets the delay.
        if (_state != WindowState::ShowComplete || std::exchange(confirmed_, true)) return;
        engine::delay(confirmCallback(), this, [this] { Hide(); });
    });
}

float CongratulationGet::ShowWithAnim() {
    _contentTrans->setLocalScale(1);
    // A fade left from an earlier show would work against this one.
    engine::killTweensOf(_canvas);
    _canvas->alpha = 0;
    _contentTrans->setActive(false);
    // The content stays hidden for the 1.7 seconds of the fade and is active again before
    // completeShow runs.
    engine::alphaTo(_canvas, 1, 1.7).onComplete([this] {
        _contentTrans->setActive(true);
        completeShow();
    });
    return 0.1f;
}

void CongratulationGet::OnShowComplete() {
    PopupWindowBase::OnShowComplete();
    const int order = _sortingOrder;
    const std::string layer(_popWindowCanvas->sortingLayer());
    auto play = [&](const char* effect, int above) {
        GameUtil::playEffect(engine::concat("Particles/Partical_Prefab/Common/", effect), _contentTrans, layer,
                             order + above);
    };
    // The content sits at +20 between the two effects: new_show at +10 behind it, add_get at +30
    // in front.
    play("add_get", 30);
    play("new_show", 10);
    Extensions::SetUISorting(_contentTrans, order + 20, layer);
}

void CongratulationGet::EscapeEvent() { engine::click(_confirm); }

}
