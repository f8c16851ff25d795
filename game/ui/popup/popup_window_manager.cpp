/*
 * Runs a stack of dialogs with one shared shade beneath them. popup puts a dialog on top, gives it
 * a sorting order and moves the shade right below it if asked; close takes it out again, lets the
 * shade drop to a lower dialog that wants it or fade away, and destroys the dialog. _dialogStack
 * and _blackStack are parallel: slot i of one belongs to slot i of the other, so both must grow
 * and shrink together.
 */
#include "game/ui/popup/popup_window_manager.h"

#include "engine/ui/canvas.h"
#include "game/foundation/util/extensions.h"
#include "game/foundation/util/game_util.h"
#include "game/sound/sound_manager.h"
#include "game/state/events/event_dispatcher.h"

namespace zr {

using PopupWindow::DIALOG_STATE;

// The shade

const Ref<engine::CanvasGroup>& ZROverlay::group() {
    if (!canvasGroup) canvasGroup = object()->getOrAdd<engine::CanvasGroup>();
    return canvasGroup;
}

void ZROverlay::visible(bool value) {
    _visible = value;
    object()->setActive(value);
}

void ZROverlay::setOpacity(int op) {
    _op = op;
    // An opacity of 195 gives 195 / 255, about 0.76 alpha. Without the cast the integer division
    // would give 0 for each value from 0 to 254.
    group()->alpha = float(op) / 255;
}

void ZROverlay::setLocalZOrder(int order) {
    Extensions::SetUISorting(object(), order, PopupWindow::PopupWindowBase::sortingName);
}

void ZROverlay::stopAllActions() { engine::killTweens(int64_t(object()->id())); }

void ZROverlay::runActionFadeTo(int value, float time, float delayTime, Callback callback) {
    engine::Sequence fade;
    fade.interval(delayTime).append(engine::alphaTo(group(), float(value) / 255, time));
    // The shade's object id marks its fades, which is how stopAllActions finds them.
    fade.id(int64_t(object()->id())).owner(this).onComplete(std::move(callback));
}

// The stack

void PopupWindowManager::Initialize() {
    subscribe({on<trigger_back_event>(this, &PopupWindowManager::onReceiveBackMsg)});
    InitBlackOverLay();
}

void PopupWindowManager::onDestroy() {
    unsubscribe({on<trigger_back_event>(this, &PopupWindowManager::onReceiveBackMsg)});
}

void PopupWindowManager::InitBlackOverLay() {
    if (_blackoverlay) return;
    const auto shade = GameUtil::InstantiateDump("Prefabs/PopupWindows/ZROverlay.prefab", engine::find("PopupUI"));
    if (!shade) return;
    shade->setActive(false);
    _blackoverlay = shade->getOrAdd<ZROverlay>();
    _blackoverlay->setOpacity(OVERLAY_OPACITY);
    _blackoverlay->setLocalZOrder(DIALOG_ZORDER_BEGIN);
}

void PopupWindowManager::onReceiveBackMsg() {
    if (_dialogStack.empty()) dispatch<after_trigger_back_event>();
}

// With three dialogs, index 0 is slot 2, the top, and index 2 is slot 0; an index outside the
// stack gives null.
PopupWindowManager::Dialog PopupWindowManager::getDialogByIndex(int index) const {
    const int size = getDialogStackSize();
    return index >= 0 && index < size ? _dialogStack[size_t(size - 1 - index)] : nullptr;
}

bool PopupWindowManager::hasController(const std::string& controllerName) const {
    return std::ranges::any_of(_dialogStack, [&](const Dialog& d) { return d && d->Name() == controllerName; });
}

bool PopupWindowManager::isDialogClosing(const Dialog& dlg) const {
    return dlg && dlg->_dialogState == DIALOG_STATE::CLOSING;
}

void PopupWindowManager::popup(const Dialog& dlg, bool bBlackOverlay, AnimType animType, Callback callback,
                               const std::string& popupSound) {
    if (!dlg) return;
    const Dialog top = getTopDialog();
    if (top) top->onFocusChanged(false);
    dlg->_dialogState = DIALOG_STATE::OPENING;
    // Asked before the push, so the event is sent for the first dialog and not for those above it.
    if (_dialogStack.empty()) dispatch<AUTO_HIDE_UI>();
    SoundManager::ExecuteEvent(popupSound);
    dlg->object()->setLocalScale(dlg->__defaultScale > 0 ? dlg->__defaultScale : _scaleFactor);

    // The first dialog gets 99 with its shade at 98, the next 101 with the shade at 100: the step
    // of 2 leaves a free order between two dialogs for the shade.
    const int order = top ? top->getLocalZOrder() + DIALOG_ZORDER_STEP : DIALOG_ZORDER_BEGIN;
    dlg->setLocalZOrder(order);
    _dialogStack.push_back(dlg);
    _blackStack.push_back(bBlackOverlay);
    if (bBlackOverlay && _blackoverlay) {
        _blackoverlay->setLocalZOrder(order - 1);
        fadeIn();
    }
    ++_dialogPopedCount;
    dispatch<DIALOG_POPUP>();

    auto opened = [dlg, callback = std::move(callback)] {
        dlg->_dialogState = DIALOG_STATE::OPENED;
        if (callback) callback();
    };
    if (animType == AnimType::SCALE) return dlg->_ShowByAni(0.2f, opened);
    dlg->_Show();
    opened();
}

void PopupWindowManager::close(const Dialog& dlg, bool, AnimType animType, Callback callback) {
    if (!dlg) return;
    dlg->_dialogState = DIALOG_STATE::CLOSING;
    // Must come before the erase: the search in there starts one slot below the top and counts on
    // the closing dialog still lying there.
    placeOverlayWithout(dlg);
    const auto found = std::find(_dialogStack.rbegin(), _dialogStack.rend(), dlg);
    if (found != _dialogStack.rend()) {
        // Turns the reverse iterator into a forward index to the same element: the top of three
        // dialogs gives 2.
        const auto at = std::next(found).base() - _dialogStack.begin();
        _dialogStack.erase(_dialogStack.begin() + at);
        _blackStack.erase(_blackStack.begin() + at);
        if (const Dialog top = getTopDialog()) top->onFocusChanged(true);
        dispatch<DIALOG_CLOSE>();
    }

    auto closed = [this, dlg, callback = std::move(callback)] {
        dlg->_dialogState = DIALOG_STATE::CLOSED;
        dlg->_Hide();
        // Asked only once the closing has run its course, so a dialog opened meanwhile keeps the
        // event back.
        if (_dialogStack.empty()) dispatch<AUTO_SHOW_UI>();
        engine::destroy(dlg->object());
        if (callback) callback();
    };
    if (animType == AnimType::SCALE)
        dlg->_HideByAni(0.2f, closed);
    else
        closed();
}

void PopupWindowManager::closeAll() {
    while (!_dialogStack.empty()) {
        if (const Dialog top = getTopDialog())
            close(top, true, AnimType::NONE);
        else {
            _dialogStack.pop_back();
            _blackStack.pop_back();
        }  // ended by somebody else
    }
    _dialogPopedCount = 0;
    _blackoverlay = nullptr;  // goes with its page, and its fades with it
    // fadeIn returns at once while its flag is set; a flag left over from the old shade would keep
    // the next one from appearing.
    _isBlackoverlayFadein = _isBlackoverlayFadeout = false;
}

void PopupWindowManager::clear() {
    if (_blackoverlay) engine::destroy(_blackoverlay->object());
    _blackoverlay = nullptr;
}

// Who is shaded

void PopupWindowManager::placeOverlayWithout(const Dialog& dlg) {
    for (size_t i = 0; i < _dialogStack.size(); ++i)
        if (_dialogStack[i] == dlg) _blackStack[i] = false;
    if (!_blackoverlay) return;
    // Say the dialog at 99 wants the shade, the one at 101 does not and the one at 103 closes: 101
    // is passed over and the shade goes to 98. If none below wants it, it fades out.
    for (int i = getDialogStackSize() - 2; i >= 0; --i) {
        if (!_blackStack[size_t(i)] || !_dialogStack[size_t(i)]) continue;
        _blackoverlay->visible(true);
        _blackoverlay->setLocalZOrder(_dialogStack[size_t(i)]->getLocalZOrder() - 1);
        if (_blackoverlay->getOpacity() != _customerOpacity) _blackoverlay->setOpacity(_customerOpacity);
        return;
    }
    fadeOut();
}

void PopupWindowManager::fadeIn() {
    if (!_blackoverlay || _isBlackoverlayFadein) return;
    // A shade that is fading out still counts as visible until the end, hence the second test.
    const bool shown = _blackoverlay->visible() && !_isBlackoverlayFadeout;
    if (shown && _blackoverlay->getOpacity() == _customerOpacity) return;
    _blackoverlay->stopAllActions();
    _blackoverlay->visible(true);
    // A fade-out caught halfway turns round from its present alpha; otherwise the fade starts from
    // 0.
    if (!std::exchange(_isBlackoverlayFadeout, false)) _blackoverlay->setOpacity(0);
    _isBlackoverlayFadein = true;
    _blackoverlay->runActionFadeTo(_customerOpacity, 0.25f, 0, [this] { _isBlackoverlayFadein = false; });
}

void PopupWindowManager::fadeOut() {
    if (!_blackoverlay || !_blackoverlay->visible()) return;
    _isBlackoverlayFadeout = true;
    _isBlackoverlayFadein = false;
    _blackoverlay->stopAllActions();
    // Waits 0.125 s, then fades for 0.125 s, so the shade is hidden after 0.25 s.
    _blackoverlay->runActionFadeTo(0, 0.125f, 0.125f, [this] {
        if (_blackoverlay) _blackoverlay->visible(false);
        _isBlackoverlayFadeout = false;
    });
}

}
