/*
 * Steers tutorial guides: it keeps track of finished and current steps and passes requests on to
 * one overlay popup that shows the dark layer, hole, hand, circle and tip. Init finds or creates
 * that overlay in the page and has to run first, since without it the display calls do nothing.
 * Showing a hand, tip or dark layer switches the overlay on, whereas the hide calls take away
 * single parts. Touches on the overlay come back through a callback that fires once and is held
 * off while a tip opens.
 */
#include "game/tutorials/guide/guider_man.h"

#include "engine/draw/skeleton.h"
#include "game/config/auto_config_man.h"
#include "game/config/tutorial_config.h"
#include "game/devtools/autoplay/autoplay_levels_man.h"
#include "game/foundation/util/game_util.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/save/player_prefs_ex.h"
#include "game/state/save/storage_man.h"
#include "game/tutorials/guide/user_guid_popup.h"

namespace zr {

namespace {
constexpr const char* kCurrentGuide = "GuiderMan_CurrentGuid";
constexpr const char* kOverlayName = "GuidPopup";
constexpr const char* kOverlayTemplate = "Prefabs/PopupWindows/UserGuid/GuidPopup.prefab";
constexpr engine::Seconds kTipOpening = 0.5;
}

// Steps

bool GuiderMan::isFinished(GuiderStep step) const {
    const auto& finished = storage().guiderStepArray;
    // During automatic play every step counts as finished.
    return *test::bAutoPlayLevels || std::ranges::find(finished, step) != finished.end();
}

void GuiderMan::saveStep(GuiderStep step) {
    const auto save = StorageMan::getInstance();
    save->addGuiderStep(step);
    // Whoever begins a level has passed the island and the choice of level, so these steps are
    // recorded with it and saved together.
    if (step == GuiderStep::LEVEL_BEGIN) {
        save->addGuiderStep(GuiderStep::ISLAND);
        save->addGuiderStep(GuiderStep::CHOOSE_LEVEL);
    }
    save->saveGuiderStep();
}

void GuiderMan::SetFinish(GuiderStep step) {
    // Finishing any step clears the current guide, whichever it was, and with it the leading flag.
    CurrentGuid(-1);
    saveStep(step);
}

int GuiderMan::CurrentGuid() const { return PlayerPrefsEx::GetInt(kCurrentGuide, -1); }
void GuiderMan::CurrentGuid(int step) {
    // -1 stands for no guide, which is also what reading gives when nothing was stored. The stored
    // value outlasts this object, whereas isLeading_ is set only here and reset by Init.
    PlayerPrefsEx::SetInt(kCurrentGuide, step);
    isLeading_ = step != -1;
}

void GuiderMan::setExecuting(bool executing) {
    // The field is set before the event goes out, so listeners that look at it find the new state.
    isExecuting = executing;
    dispatch<GUIDER_EXECUTING_STATE_CHANGED>(executing);
}

void GuiderMan::stop() {
    engine::logInfo("GuiderMan:stop");
    // Runs a copy, so the callback may replace or clear `_stopCallback` without destroying itself
    // while it runs.
    if (const Callback callback = _stopCallback) callback();
}

// The overlay

void GuiderMan::Init() {
    isLeading_ = false;
    const ObjectRef ownLayer = engine::find("PopupUINewGuide");
    // The guide's own layer is preferred, with the general popup layer as the substitute. If
    // neither exists, nothing is created.
    const ObjectRef parent = ownLayer ? ownLayer : engine::find("PopupUI");
    if (!parent) return;
    // An overlay that is already below the parent is taken up again and only switched off; the
    // setup further down is for a new one.
    if (const ObjectRef kept = parent->find(kOverlayName)) {
        _userGuidPopup = kept->get<UserGuidPopup>();
        return kept->setActive(false);
    }
    const ObjectRef overlay = GameUtil::InstantiateDump(kOverlayTemplate, parent);
    if (!overlay) return;
    overlay->setName(kOverlayName);
    isTutorialPoping = false;  // a page switch ends the delayed call that resets it
    _userGuidPopup = overlay->get<UserGuidPopup>();
    _userGuidPopup->Init(engine::Vec2(), MASKSHAPE::circle, "", {});
    std::erase(*PopupWindow::PopupWindowBase::OpenedWindowList, _userGuidPopup);  // it is part of the page
    // As after a guide: whoever comes first finds no dark layer, and neither hand nor hole in the screen's corner.
    _userGuidPopup->SetDarkVisible(false);
    _userGuidPopup->hideArrow();
    _userGuidPopup->clearStencil();
    // Sorting is changed only on the guide's own layer; under the general popup layer the overlay
    // keeps what its template gives it.
    if (ownLayer) {
        ResetSortingLayer();
        overlay->get<engine::Canvas>()->setSortingOrder(0);
    }
    overlay->setActive(false);
}

void GuiderMan::SetSortingLayer(const std::string& layer) {
    if (!_userGuidPopup) return;
    _userGuidPopup->get<engine::Canvas>()->setSortingLayer(layer);
    // Skeletons are given the layer one by one, as they carry a sorting layer besides that of the
    // canvas.
    for (const auto& figure : _userGuidPopup->object()->getAllInChildren<engine::Skeleton>(true))
        figure->setSortingLayer(layer);
}

void GuiderMan::showGuide(const FTERect*, float, bool) {
    // Only announces that a guide is running; dark layer, hole, hand and tip each have their own
    // call.
    if (isShowGuide) setExecuting(true);
}

void GuiderMan::hideAll() {
    engine::logInfo("GuiderMan:hideAll");
    // Each part is hidden by itself and the overlay object stays active. The stored touch callback
    // stays too.
    hideArrow();
    hideGuide();
    hideTutorial();
    hideCircle();
    setExecuting(false);
    hideGuideTip();
    clearClippingStencil();
}

// Its dark layer and hole

void GuiderMan::showDark(bool bWeak) {
    engine::logInfo("GuiderMan:showDark");
    if (!_userGuidPopup) return;
    // A weak guide switches the overlay on but leaves the screen undimmed.
    _userGuidPopup->object()->setActive(true);
    _userGuidPopup->SetDarkVisible(!bWeak);
}

bool GuiderMan::isScreenDark() {
    // Asks every guide popup that is found, not just the overlay held here.
    return std::ranges::any_of(engine::findAll<UserGuidPopup>(),
                               [](const auto& guide) { return guide->unmask->isActiveAndEnabled(); });
}

void GuiderMan::hideGuide() {
    engine::logInfo("GuiderMan:hideGuide");
    // Removes only the dimming; hand, circle and tip have their own calls.
    if (_userGuidPopup) _userGuidPopup->SetDarkVisible(false);
}

void GuiderMan::showWhite(bool) { engine::logInfo("GuiderMan:showWhite"); }
void GuiderMan::hideWhite() { engine::logInfo("GuiderMan:hideWhite"); }

void GuiderMan::showRectGuide(const ObjectRef& target, float opacity, bool, bool, bool) {
    if (!isShowGuide) return;
    engine::logInfo("GuiderMan:showRectGuide");
    if (!_userGuidPopup) return;
    // Does not switch the overlay on; showDark, a hand or a tip does that.
    _userGuidPopup->setOpacity(opacity);
    _userGuidPopup->addStencil();
    _userGuidPopup->RefreshMesh(target);
}

void GuiderMan::addStencil() {
    if (_userGuidPopup) _userGuidPopup->addStencil();
}

void GuiderMan::clearClippingStencil() {
    if (_userGuidPopup) _userGuidPopup->clearStencil();
}

void GuiderMan::showCircle() {
    if (_userGuidPopup) _userGuidPopup->SetCircleVisible(true);
}

void GuiderMan::hideCircle() {
    if (_userGuidPopup) _userGuidPopup->SetCircleVisible(false);
}

void GuiderMan::refrechCircleInfo(DisplayRect circle) {
    if (_userGuidPopup) _userGuidPopup->refrechCircleInfo(circle);
}

void GuiderMan::RefreshCircleInfoIpad() {
    if (_userGuidPopup) _userGuidPopup->RefreshCircleInfoIpad();
}

void GuiderMan::switchGuideTipType(GuideTipType type) {
    if (_userGuidPopup) _userGuidPopup->_switchGuideTipType(type);
}

void GuiderMan::hideGuideTip() {
    if (_userGuidPopup) _userGuidPopup->hideGuideTip();
}

// Its hand

void GuiderMan::showArrow(const ObjectRef& target, bool, bool, bool, const std::string&, bool bWeak) {
    engine::logInfo("GuiderMan:showArrow");
    // Of the further arguments only `bWeak` has an effect, so this and the flipped variant show
    // the same hand.
    _showArrow(target, false, bWeak);
}

void GuiderMan::showFlipArrowWithoutChalk(const ObjectRef& target, bool, bool, bool, const std::string&, bool bWeak) {
    engine::logInfo("GuiderMan:showFlipArrowWithoutChalk");
    _showArrow(target, false, bWeak);
}

void GuiderMan::showArrowWithoutHand(const ObjectRef& target, bool bWeak) {
    engine::logInfo("GuiderMan:showArrowWithoutHand");
    _showArrow(target, true, bWeak);
}

void GuiderMan::_showArrow(const ObjectRef& target, bool noHand, bool bWeak) {
    engine::logInfo("GuiderMan:_showArrow");
    if (!_userGuidPopup) return;
    // The three public variants meet here and differ only in `noHand`. The mesh is refreshed for
    // the target last, when the overlay is active and the arrow is set.
    _userGuidPopup->object()->setActive(true);
    _userGuidPopup->SetArrowVisible(true, noHand, {}, bWeak);
    _userGuidPopup->RefreshMesh(target);
}

void GuiderMan::hideArrow() {
    engine::logInfo("GuiderMan:hideArrow");
    if (_userGuidPopup) _userGuidPopup->hideArrow();
}

void GuiderMan::SetFingerPos(engine::Vec3 localPosition) {
    if (_userGuidPopup) _userGuidPopup->SetFingerPos(localPosition);
}

// Its tip

std::shared_ptr<TutorialConfig> GuiderMan::getTutorialConfig(const std::string& id) const {
    return AutoConfigMan::getInstance()->getTutorial(id);
}

void GuiderMan::showTutorial(int tutorialId, bool tapToContinue, const engine::Any& extra, bool) {
    engine::logInfo("GuiderMan:showTutorial:", tutorialId, " ", tapToContinue, " ", engine::toJson(extra));
    const auto tip = getTutorialConfig(engine::toText(tutorialId));
    // With guides switched off, an unknown id or no overlay, nothing changes, and a tip already
    // shown stays.
    if (!isShowGuide || !tip || !_userGuidPopup) return;
    // For the next half second onTouched ignores taps, so a tap meant for the previous step does
    // not dismiss a tip that is still opening.
    isTutorialPoping = true;
    _userGuidPopup->SetTutorialVisible(true);
    _userGuidPopup->object()->setActive(true);
    _userGuidPopup->showTips(*tip);
    // A second tip after 0.3 seconds would otherwise be released by the first timer at 0.5, only
    // 0.2 seconds into its own opening.
    tipOpening_.kill();
    tipOpening_ = engine::delay(kTipOpening, this, [this] { isTutorialPoping = false; });
}

void GuiderMan::hideTutorial() {
    // Does not end the opening time, so taps are still ignored until the timer runs out.
    if (_userGuidPopup) _userGuidPopup->SetTutorialVisible(false);
}

void GuiderMan::RefreshDesLocalposition(engine::Vec3 position) {
    if (_userGuidPopup) _userGuidPopup->RefreshDesLocalposition(position);
}

void GuiderMan::SetAutoAdjustPos(bool on) {
    if (_userGuidPopup) _userGuidPopup->SetAutoAdjustPos(on);
}

// Touches on the overlay

void GuiderMan::initTouchEvent(bool isThrough) {
    engine::logInfo("initTouchEvent:isThrough=", isThrough);
    if (_userGuidPopup) _userGuidPopup->initTouchEvent(isThrough);
}

void GuiderMan::regTouchClippingEvent(Callback callback, bool isBackgroundEvent) {
    // Replaces an earlier callback that has not fired. It is stored even when the clipping layer
    // is off, though the overlay is then not asked to report touches.
    _touchCallback = std::move(callback);
    if (_userGuidPopup && _userGuidPopup->clippingLayerEnable())
        _userGuidPopup->regTouchClippingEvent(engine::Handler<>(this, &GuiderMan::onTouched), isBackgroundEvent);
}

void GuiderMan::onTouched() {
    // A tap during the opening is dropped but the callback is kept, so the next tap still works.
    if (isTutorialPoping) return;
    // The member is emptied before the call, so the callback fires once and can register the one
    // for the next step without having it wiped afterwards.
    if (const Callback callback = std::exchange(_touchCallback, {})) callback();
}

void GuiderMan::registerFTETouchCallback(Callback callback) {
    if (_userGuidPopup) _userGuidPopup->registerFTETouchCallback(std::move(callback));
}

void GuiderMan::setClippingLayerFilter(FilterAction filter) {
    if (_userGuidPopup) _userGuidPopup->setClippingLayerFilter(std::move(filter));
}

void GuiderMan::clearParameter() {
    if (!_userGuidPopup) return;
    _userGuidPopup->clearParameter();
    // Automatic placing is switched off as well, so a guide that wants it has to ask for it after
    // this call.
    _userGuidPopup->SetAutoAdjustPos(false);
}

}
