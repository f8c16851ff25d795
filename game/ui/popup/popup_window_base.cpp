/*
 * Runs a popup from Show to its destruction through the states None, StartShow, ShowComplete,
 * StartHide and HideComplete. Show puts it on the shared list, pauses the popup below and plays
 * the opening; completeShow makes it usable; Hide plays the closing, after which onFrame tells
 * OnClose and destroys it. CleanState takes it off the list once, however it ended. List, window
 * count and currency states are shared between popups, so what opening adds, closing must take
 * back. The methods with a leading underscore show and hide without the list or the state.
 */
#include "game/ui/popup/popup_window_base.h"

#include "engine/app/app.h"
#include "engine/core/guard.h"
#include "engine/draw/particles.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "game/foundation/effects/tween_effects.h"
#include "game/foundation/input/input_manager.h"
#include "game/foundation/input/touch_binding.h"
#include "game/foundation/util/game_util.h"
#include "game/foundation/util/vesta_helper.h"
#include "game/monetisation/ads/banner_util.h"
#include "game/shell/middle_loading_scene.h"
#include "game/shell/p_base.h"
#include "game/sound/sound_manager.h"
#include "game/state/economy/coin_man.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/progress/island_man.h"
#include "game/ui/hud/common_ui.h"
#include "game/ui/input/input_tool.h"

namespace PopupWindow {

using zr::EventTriggerListener;
namespace GameUtil = zr::GameUtil;

namespace {

const engine::Color kShade(0, 0, 0, 210 / 255.f);
const std::string kGuide = "UserGuidPopup";  // lies above popups and leads through them: it is none itself

/// A bar is made when there is none.
void applyCurrencyState(const CurrencyState& state) {
    if (const auto bar = zr::CurrencyUi::getInstance()) bar->SetActiveCurrency(state);
}

// Reads Instance rather than getInstance, so closing a popup does not make a bar; without one,
// just the island of the coins is put back.
void resetCurrencyBar() {
    if (const auto bar = *zr::CurrencyUi::Instance)
        bar->ResetPosX();
    else
        zr::CoinMan::getInstance()->coinIslandId = zr::IslandMan::getInstance()->getCurrentIslandID();
}

}

// What all popups share

Ref<PopupWindowBase> PopupWindowBase::getTopWindow() {
    for (const auto& popup : std::views::reverse(*OpenedWindowList))
        if (popup && popup->Name() != kGuide) return popup;
    return nullptr;
}

// Unlike getTopWindow this may return the guide, but it passes over popups whose object is
// inactive.
Ref<PopupWindowBase> PopupWindowBase::lastActive() {
    for (const auto& popup : std::views::reverse(*OpenedWindowList))
        if (popup && popup->object()->isActive()) return popup;
    return nullptr;
}

void PopupWindowBase::ClearOnLoading(bool isDestroy) {
    // The list is emptied before anything is destroyed. CleanState then finds each popup no longer
    // listed, so it neither lowers the count nor wakes the popups below.
    const auto open = std::exchange(*OpenedWindowList, {});
    if (isDestroy)
        for (const auto& popup : open)
            if (popup) engine::destroy(popup->object());
    *openedWindowNums = 0;
    windowCurrencyStates->clear();
    engine::logInfo("windowCurrencyStates.Clear");
}

const engine::TypeInfo& PopupWindowBase::type() const { return *engine::classOf(*this); }

void PopupWindowBase::fields(engine::Fields& f) {
    Component::fields(f);
    f("CloseButton", CloseButton)("closeBtnFitNotchScreen", closeBtnFitNotchScreen)(
        "playCloseBtnSound", playCloseBtnSound)("callDownOnReuse", callDownOnReuse);
}

void PopupWindowBase::createAndPopup(const std::shared_ptr<zr::IActivity>&, const std::shared_ptr<zr::LevelConfig>&,
                                     const std::shared_ptr<zr::GameFSM>&, bool, std::function<void(bool)>, Callback) {}

// Opening

Ref<engine::Canvas> PopupWindowBase::takeCanvas(const std::string& sortingLayerName) {
    if (const auto own = get<engine::Canvas>()) return own;  // it keeps its layer
    const auto canvas = object()->add<engine::Canvas>();
    canvas->setSortingLayer(sortingLayerName.empty() ? sortingName : sortingLayerName);
    object()->getOrAdd<engine::Raycaster>();
    return canvas;
}

/// Some have a layer in front of the usual one. They give it up while a later popup covers them.
void PopupWindowBase::arrangeLayers() {
    Ref<engine::Canvas> above;
    for (const auto& popup : std::views::reverse(*OpenedWindowList)) {
        if (!popup || !popup->_popWindowCanvas || popup->Name() == kGuide) continue;
        const auto& canvas = popup->_popWindowCanvas;
        // Each popup first gets its own layer back, then drops to that of the popup above if it
        // would lie in front. From bottom to top, layers 2, 3, 1 become 1, 1, 1; when the top one
        // closes they become 2, 3.
        canvas->setSortingLayer(popup->layer_);
        if (above && above->sorting().layer < canvas->sorting().layer) canvas->setSortingLayer(above->sortingLayer());
        above = canvas;
    }
}

void PopupWindowBase::findContent() {
    _mask = object()->find("mask");
    if (!_mask) _mask = object()->find("Mask");
    const ObjectRef frame = object()->find("frame");
    // With a mask and a frame only the frame is scaled and the mask keeps its size; otherwise the
    // whole popup is the content.
    _contentTrans = _mask && frame ? frame : ObjectRef(object());
    if (_contentTrans == frame) object()->setLocalScale(1);
}

void PopupWindowBase::Show(const std::string& sortingLayerName, bool withani, const std::string& soundEvent) {
    // Nothing here sets the state back to None, so a popup goes through this once.
    if (_state != WindowState::None) return;
    _popWindowCanvas = takeCanvas(sortingLayerName);
    layer_ = _popWindowCanvas->sortingLayer();
    _canvas = object()->getOrAdd<engine::CanvasGroup>();
    // Stays off until OnShowComplete turns it on.
    _canvas->interactable = false;

    // The highest order counts, not the number of popups. With 100 and 300 open and a distance of
    // 100 the new one gets 400, clear of both.
    int highest = 0;
    for (const auto& popup : *OpenedWindowList)
        if (popup) highest = std::max(highest, popup->_sortingOrder);
    _sortingOrder = highest + _windowSortingDistance;
    engine::logError("--------------------------->show:", _sortingOrder);
    _popWindowCanvas->setSortingOrder(_sortingOrder);
    *curMaxSortingOrder = _sortingOrder;
    object()->setActive(true);

    findContent();
    if (_mask) {
        if (const auto image = _mask->get<engine::Image>()) image->setColor(kShade);
        EventTriggerListener::Get(_mask);
    }
    // Has to come before the push below: this popup is active by now and would find itself.
    if (const auto below = lastActive()) {
        previousWindow = below;
        below->OnPause(type());
    }
    OpenedWindowList->push_back(this);
    arrangeLayers();
    if (isAddWindow()) engine::logInfo("windowNum:", ++*openedWindowNums);

    _contentTrans->setLocalScale(0);
    _state = WindowState::StartShow;
    if (withani) {
        ShowWithAnim();
    } else {
        _contentTrans->setLocalScale(1);
        // Even without animation the popup is complete only after 0.2 seconds; until then Hide is
        // ignored.
        engine::delay(0.2, this, [this] { completeShow(); });
    }
    // A failure is just noted here. completeShow acts on it, because Hide works only from
    // ShowComplete.
    isBroken_ = !engine::guarded("OnBeginShow", *this, [this] { OnBeginShow(); });
    canvasOrder_ = startRoutine(SetCanvasOrder());
    zr::dispatch<zr::NewWindowPop>(this);
    if (!soundEvent.empty()) startRoutine(playOpeningSound(soundEvent));
}

// What is played here has to end in completeShow; otherwise the state stays at StartShow and Hide
// does nothing. The result is the length in seconds.
float PopupWindowBase::ShowWithAnim() {
    if (!_canvas) _canvas = get<engine::CanvasGroup>();
    if (_canvas) {
        engine::killTweensOf(_canvas);
        _canvas->alpha = 0;
        engine::alphaTo(_canvas, 1, 0.3);
    }
    engine::killTweensOf(_contentTrans);
    GameUtil::PlayScaleAction(_contentTrans, "PopupScale", 1, 0.3f, [this] { completeShow(); });
    return 0.3f;
}

void PopupWindowBase::completeShow() {
    // Set before the hook, so that OnShowComplete may already call Hide.
    _state = WindowState::ShowComplete;
    // The order of the tests matters: once something has failed, OnShowComplete is no longer run
    // on the half-built popup.
    isBroken_ = isBroken_ || hasFailed() || !engine::guarded("OnShowComplete", *this, [this] { OnShowComplete(); });
    if (!isBroken_) return;
    // Damaged content: half built, it might leave the player no way on. Closed as by the back key, it still answers who
    // waits for it; some of them have switched touch off until it is open.
    EnableCollectedEventListener();
    zr::InputManager::SetTouchEnable(true);
    engine::guarded("EscapeEvent", *this, [this] { EscapeEvent(); });
    // Named with its class, so an override is bypassed. If EscapeEvent has already begun to hide
    // the popup, the state has moved on and this does nothing.
    PopupWindowBase::Hide(0);
}

void PopupWindowBase::OnBeginShow() {
    if (CloseButton && closeBtnFitNotchScreen) {
        const engine::Vec3 place = CloseButton->localPosition();
        // Moves the button left by the notch: at x 300 with an offset of 40 it lands on 260.
        CloseButton->setLocalPosition({place.x - GameUtil::GetNotchScreenOffset(), place.y, place.z});
    }
    if (const auto banner = zr::BannerUtil::getInstance()) banner->HideBanner();
    _activeListener.clear();
    // Only listeners that are enabled now are collected, so that enabling them later does not wake
    // one that was meant to be off.
    for (const auto& listener : object()->getAllInChildren<zr::PointerListener>(true))
        if (listener->enabled()) _activeListener.push_back(listener);
    DisableCollectedEventListener();
}

// An override has to call this one, or the canvas stays without input and the collected listeners
// stay off. The onShowComplete hook runs before those listeners come back.
void PopupWindowBase::OnShowComplete() {
    if (_canvas) _canvas->interactable = true;
    onShowComplete();
    EnableCollectedEventListener();
}

void PopupWindowBase::DisableCollectedEventListener() {
    for (const auto& listener : _activeListener)
        if (listener) listener->setEnabled(false);
}

void PopupWindowBase::EnableCollectedEventListener() {
    for (const auto& listener : _activeListener)
        if (listener) listener->setEnabled(true);
}

// Adds the currency state at the end of the frame, not in Show. A popup destroyed before that has
// none, and hasCurrencyState_ lets CleanState tell.
engine::Routine PopupWindowBase::SetCanvasOrder() {
    co_await engine::endOfFrame();
    _popWindowCanvas->setOverrideSorting(true);
    _popWindowCanvas->setSortingOrder(_sortingOrder);
    if (isAddWindow() && !*zr::MiddleLoadingScene::IsLaunchScene) AddWindowCurrencyStates();
    // The test for empty also guards back(): a popup that adds no state of its own may find none.
    if (zr::PBase::isMainPage() && LeaveCommonui() && !windowCurrencyStates->empty())
        zr::CommonUI::LeaveScreen(0.2f, !windowCurrencyStates->back().isLeft);
    GameUtil::SetGameObjectLayer(object(), engine::objectLayer("UI"), true);
}

/// Waits while frames are slow, so that the sound comes with the picture.
engine::Routine PopupWindowBase::playOpeningSound(std::string soundEvent) {
    // Starting from 0, the first test passes unless the clock is still below 0.32. Each round then
    // lets two frames go by and times the third: one of 0.5 seconds means another round, one of
    // 0.02 ends the wait.
    double since = 0;
    while (engine::clock().realSeconds - since > 0.32) {
        co_await engine::nextFrame();
        co_await engine::nextFrame();
        since = engine::clock().realSeconds;
        co_await engine::nextFrame();
    }
    zr::SoundManager::ExecuteEvent(soundEvent);
}

// Closing

void PopupWindowBase::Hide(float delay, bool, bool isPlaySound) {
    // Calls during the opening and repeated calls are dropped here, so the count below goes down
    // once per popup.
    if (_state != WindowState::ShowComplete) return;
    // Count and currency state go at the start of the closing, not at its end; CleanState relies
    // on that and counts only popups that did not get this far.
    if (isAddWindow()) uncount();
    if (isPlaySound) zr::SoundManager::ExecuteEvent("Common_Close");
    delayHideTime = delay;
    _state = WindowState::StartHide;
    DisableCollectedEventListener();
    if (CloseButton) CloseButton->setActive(false);
    if (delay > 0) {
        // Kept so that CleanState can stop the wait if the popup is destroyed during it.
        delayedHide_ = startRoutine(DelayHideWindow());
    } else {
        beginHide();
        HideWithAnim();
    }
}

engine::Routine PopupWindowBase::DelayHideWindow() {
    // Input stops at once; only the closing itself waits for the delay.
    if (_canvas) _canvas->interactable = false;
    co_await engine::seconds(delayHideTime);
    beginHide();
    co_await engine::seconds(HideWithAnim());
    HideMask();
}

/// Whatever fails while it closes, it closes.
void PopupWindowBase::beginHide() {
    engine::guarded("OnBeginHide", *this, [this] { OnBeginHide(); });
}

void PopupWindowBase::OnBeginHide() {
    if (_canvas) _canvas->interactable = false;
    onBeginHide();
    if (zr::PBase::isMainPage() && isAddWindow()) zr::CommonUI::EnterScreen(0.15f);
}

float PopupWindowBase::HideWithAnim() {
    engine::killTweensOf(_contentTrans);
    if (!_canvas) _canvas = get<engine::CanvasGroup>();
    // Particles go at once instead of taking part in the fade.
    for (const auto& particles : object()->getAllInChildren<engine::ParticleSystem>())
        engine::destroy(particles->object());
    if (_canvas) {
        engine::killTweensOf(_canvas);
        engine::alphaTo(_canvas, 0, 0.15);
    }
    // Moves the state to HideComplete, which onFrame waits for. The hook is guarded, so its
    // failure cannot leave the popup standing.
    GameUtil::PlayScaleAction(_contentTrans, "CloseScale", 0, 0.15f, [this] {
        engine::guarded("OnHideComplete", *this, [this] { OnHideComplete(); });
        _state = WindowState::HideComplete;
    });
    return 0.15f;
}

// The end

void PopupWindowBase::onFrame() {
    if (!isBroken_ && _state != WindowState::HideComplete) update();
    if (_state == WindowState::HideComplete) {
        const auto closed = std::exchange(OnClose, {});  // once, even when one of them fails
        // Listeners still find the popup on the list, as it is taken off in the next step. Should
        // one throw, the following frame comes back with OnClose empty and finishes the job.
        closed();
        CleanState(false);
        engine::destroy(object());
    } else if (_state == WindowState::None && _dialogState == DIALOG_STATE::CLOSED) {
        object()->setLocalScale(0);
        engine::logError("WindowState is null");
    }
}

// Also reached when the popup is destroyed from outside; after a normal close, cleared keeps the
// shared bookkeeping from being done twice.
void PopupWindowBase::onDestroy() {
    CleanOnDestroy();
    CleanState(true);
}

// The floor of 0 matters after ClearOnLoading, which sets the count to 0 while a popup may still
// be around to close.
void PopupWindowBase::uncount() {
    *openedWindowNums = std::max(*openedWindowNums - 1, 0);
    engine::logInfo("windowNum:", *openedWindowNums);
    ResetWindowCurrencyState();
    hasCurrencyState_ = false;
}

void PopupWindowBase::CleanState(bool fromDestroy) {
    engine::logInfo("CleanState :", fromDestroy, " ", name(), " opened window count:", GetOpenedWindCount());
    if (!std::exchange(cleared, true)) {
        // False for a popup that was not shown through Show or that ClearOnLoading has already
        // taken off; then count and HUD are left alone.
        const bool wasOpen = std::erase(*OpenedWindowList, Ref(this)) > 0;
        arrangeLayers();
        // Destroyed without a hide: the back key and the HUD must not wait for it for ever.
        const bool counts = _state == WindowState::StartShow || _state == WindowState::ShowComplete;
        if (wasOpen && counts && isAddWindow() && !engine::isQuitting()) {
            // Without a state of its own, uncount would pop the one of another popup, so only the
            // number goes down.
            if (hasCurrencyState_)
                uncount();
            else
                *openedWindowNums = std::max(*openedWindowNums - 1, 0);
        }
        // A popup that did not finish its closing may not have called the HUD back, so that is
        // done here.
        const bool isCutShort = wasOpen && _state != WindowState::HideComplete && !engine::isQuitting();
        if (isCutShort && isAddWindow() && zr::PBase::isMainPage()) zr::CommonUI::EnterScreen(0.15f);
        // Asked after the erase, so it gives the popup that now lies on top, which gets its input
        // back through OnReuse.
        const auto below = lastActive();
        if (below && callDownOnReuse) below->OnReuse(type());
        const auto& open = *OpenedWindowList;
        // The guide alone does not count as open UI.
        if (open.empty() || (open.size() == 1 && open[0] && open[0]->Name() == kGuide)) zr::InputTool::isOnUI(false);
    }
    // Outside the part that is done once; both routines work on this popup and must not run on
    // after it.
    stopRoutine(delayedHide_);
    stopRoutine(canvasOrder_);
}

// Called by Show of a popup that opens above this one; OnReuse undoes it.
void PopupWindowBase::OnPause(const engine::TypeInfo&) {
    engine::logError(_name, ": Onpause");
    if (_canvas) _canvas->interactable = false;
}

void PopupWindowBase::OnReuse(const engine::TypeInfo&) {
    engine::logError(_name, ": OnReuse");
    if (_canvas) _canvas->interactable = true;
}

// Currency bar

void PopupWindowBase::AddWindowCurrencyStates() {
    CurrencyState state = SetWindowCurrencyStates();
    // Replaces whatever order the popup's own answer carries.
    state.sortingOrder = _sortingOrder;
    windowCurrencyStates->push_back(state);
    hasCurrencyState_ = true;
    if (state.isLeft)
        applyCurrencyState(state);
    else if (LeaveCommonui())  // where the HUD stays, its bar does too
        resetCurrencyBar();
}

void PopupWindowBase::ResetWindowCurrencyState() {
    auto& states = *windowCurrencyStates;
    if (!states.empty()) states.pop_back();  // the last one, whichever popup closes
    if (!states.empty()) {
        // A copy, because Refresh may open or close popups and so change the list under a
        // reference.
        const CurrencyState state = states.back();
        if (state.Refresh) state.Refresh(type());
        if (state.isLeft) return applyCurrencyState(state);
    }
    resetCurrencyBar();
}

// Buttons

ObjectRef PopupWindowBase::BindButton(const std::string& name, Callback callback) {
    return BindButton(object()->findDeep(name), std::move(callback));
}

ObjectRef PopupWindowBase::BindButton(const ObjectRef& go, Callback callback, float f, bool IsPlayQAnim) {
    GameUtil::AddClickButtonEvent(go, [=, this, callback = std::move(callback)](const ObjectRef&, auto&) {
        // Compared at the tap, not at the binding: BindCloseButton sets CloseButton only after
        // this method has returned.
        if (go != CloseButton || playCloseBtnSound) zr::SoundManager::ExecuteEvent("Common_Button");
        if (IsPlayQAnim) GameUtil::PlayQAction(go, f, 0.4f);
        if (callback) callback();
    });
    return go;
}

ObjectRef PopupWindowBase::BindCloseButton(const std::string& closeName, Callback onClickClose) {
    CloseButton = BindButton(closeName, [this, onClickClose = std::move(onClickClose)] {
        // Runs ahead of Hide, so it still meets the popup before its closing has begun.
        if (onClickClose) onClickClose();
        Hide();
    });
    return CloseButton;
}

void PopupWindowBase::BindUpClick(const ObjectRef& go, Callback callback) {
    TAMSOR::Extensions::OnUpClick(go, [open = whenOpen(std::move(callback))](auto&, auto&) { open(); });
}

// The state is tested at the tap, so taps during the opening or closing animation are swallowed.
Callback PopupWindowBase::whenOpen(Callback callback) {
    return [this, callback = std::move(callback)] {
        if (_state == WindowState::ShowComplete) callback();
    };
}

void PopupWindowBase::HideMask() {
    if (_mask) _mask->setActive(false);
}

void PopupWindowBase::ShowMask() {
    if (_mask) _mask->setActive(true);
}

// The second stack

void PopupWindowBase::setLocalZOrder(int order) {
    _popWindowCanvas = takeCanvas(sortingName);
    // Set again because takeCanvas leaves the layer of an existing canvas as it is.
    _popWindowCanvas->setSortingLayer(sortingName);
    // The order is stored as well, since SetCanvasOrder writes _sortingOrder to the canvas at the
    // end of the frame.
    _popWindowCanvas->setSortingOrder(_sortingOrder = order);
}

int PopupWindowBase::getLocalZOrder() { return takeCanvas(sortingName)->sortingOrder(); }

void PopupWindowBase::_Show() {
    OnBeginShow();
    object()->setLocalScale(1);
    object()->setActive(true);
    // Keeps the present order, but fills in _popWindowCanvas and _sortingOrder, which
    // SetCanvasOrder needs.
    setLocalZOrder(getLocalZOrder());
    canvasOrder_ = startRoutine(SetCanvasOrder());
    OnShowComplete();
}

void PopupWindowBase::_ShowByAni(float time, Callback callback) {
    findContent();
    OnBeginShow();
    object()->setActive(true);
    setLocalZOrder(getLocalZOrder());
    canvasOrder_ = startRoutine(SetCanvasOrder());
    engine::killTweensOf(_contentTrans);
    // Starts at half size; OutBack carries it slightly past 1 before it settles there.
    _contentTrans->setLocalScale(0.5f);
    engine::scaleTo(_contentTrans, 1, time)
        .ease(engine::Ease::OutBack)
        .owner(this)
        .onComplete([this, callback = std::move(callback)] {
            OnShowComplete();
            if (callback) callback();
        });
}

// The state does not become HideComplete, so onFrame does not destroy the popup; it is merely
// inactive and can be shown again.
void PopupWindowBase::_Hide() {
    OnBeginHide();
    object()->setActive(false);
    OnHideComplete();
}

void PopupWindowBase::_HideByAni(float time, Callback callback) {
    // A popup opened by _Show has not looked for its content yet.
    if (!_contentTrans) findContent();
    OnBeginHide();
    engine::killTweensOf(_contentTrans);
    engine::scaleTo(_contentTrans, 0, time)
        .ease(engine::Ease::OutBack)
        .owner(this)
        .onComplete([this, callback = std::move(callback)] {
            // The object is already inactive when OnHideComplete and the callback run.
            object()->setActive(false);
            OnHideComplete();
            if (callback) callback();
        });
}

}
