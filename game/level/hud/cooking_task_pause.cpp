// The top bar's hold on the level clock: the pause button, the back key and the loss of focus.
#include "engine/ui/input.h"
#include "game/foundation/effects/tween_effects.h"
#include "game/foundation/input/touch_binding.h"
#include "game/foundation/util/game_util.h"
#include "game/kitchen/board/map.h"
#include "game/level/hud/cooking_task_controller.h"
#include "game/level/popups/popup_pause.h"
#include "game/level/states/game_fsm.h"
#include "game/level/states/level_data_man.h"
#include "game/services/analytics/bm_utils.h"
#include "game/services/analytics/brightmoor_helper.h"
#include "game/sound/sound_manager.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/events/event_dispatcher.h"
#include "game/tutorials/level/fte_man.h"
#include "game/ui/popup/popup_window_factory.h"

namespace zr {

using PopupWindow::PopupWindowBase;

namespace {
/// The hint for an idle player holds nobody up.
bool isInLesson() {
    const auto tutorials = FTEMan::getInstance();
    return tutorials->inDoing() && !tutorials->IsDoingSmartGuide();
}
}

// The clock

void CookingTaskController::resumeClock() {
    if (isPausePopupOpen() || holdingPopup_) return;  // its own end resumes
    // Assigned, not or-ed: with the focus away it leaves the restart to onFocus(), otherwise it
    // clears an old request.
    pausedByFocus_ = isFocusAway_;
    if (!isFocusAway_) Timer::getInstance()->resume();
}

void CookingTaskController::holdClockIfWanted() {
    if (isPausePopupOpen() || isFocusAway_) {
        // While the pause popup is open, onResume() sees to the restart. With only the focus away,
        // onFocus() has to, and this flag tells it so.
        pausedByFocus_ = !isPausePopupOpen();
        return Timer::getInstance()->pause();
    }
    const auto popup = PopupWindowBase::getTopWindow();
    const bool isOpen =
        popup && popup->isAddWindow() && popup->GetState() <= PopupWindowBase::WindowState::ShowComplete;
    // Outside InGameState popups do not hold the clock from here.
    if (isOpen && fsm->isInState("InGameState")) holdClockFor(*popup);
}

void CookingTaskController::holdClockFor(PopupWindowBase& popup) {
    engine::input().multiTouch = false;
    Timer::getInstance()->pause();
    holdingPopup_ = popup.object();
    popup.OnClose.connect(this, [this] {
        // Must be cleared first, because resumeClock() returns at once while a popup is still
        // recorded.
        holdingPopup_ = nullptr;
        engine::input().multiTouch = true;
        resumeClock();
    });
}

bool CookingTaskController::isInPlay() const {
    return fsm && fsm->isInState("InGameState") && *PopupWindowBase::openedWindowNums == 0;
}

// The ways into a pause

void CookingTaskController::setUpPauseButton() {
    GameUtil::AddTouchEventX(pauseBtn, [this](auto&&...) {
        // The click gate covers the button alone; the back key and the return of focus call
        // onPauseClick() directly.
        if (GameUtil::CanClick("pauseBtnCanclick", 2)) onPauseClick();
    });
}

void CookingTaskController::onBackKey() {
    if (!fsm || fsm->isLevelEnded() || isInLesson()) return;
    // The level can change during the delay, so mayPause() decides again when the call arrives.
    GameUtil::DelayCall(0.16f, [this] { onPauseClick(); }).owner(this);
}

void CookingTaskController::onFocus(bool gained) {
    const auto clock = Timer::getInstance();
    isFocusAway_ = !gained;
    if (isFocusAway_) {
        // A loss may be announced twice. The first finds the clock running and sets the flag; the
        // second finds it paused, and the or keeps the flag. If the clock was already stopped for
        // another reason, the flag stays false and the return of focus does not start it.
        pausedByFocus_ |= !clock->getPaused();
        return clock->pause();
    }
    // The request is used up here even if resumeClock() declines because a popup is open; the end
    // of that popup then restarts the clock.
    if (std::exchange(pausedByFocus_, false)) resumeClock();
}

void CookingTaskController::onFocusChanged(bool isBack) {
    // Opening the popup comes before onFocus(), so resumeClock() finds it open and the returning
    // player meets a stopped level. If the pause is refused, onFocus() may let the clock run on.
    if (isBack && !isInLesson()) onPauseClick();
    onFocus(isBack);  // the engine does not tell a hidden bar
}

// The pause popup

bool CookingTaskController::mayPause() const {
    const auto tutorial = FTEMan::getInstance();
    // A running tutorial blocks the pause unless it introduces new food or is an unforced guide.
    const bool isGuided = tutorial->inDoing() && !tutorial->isNewFoodDoing() && !tutorial->isUnforcedNewguide();
    return isInPlay() && tutorial->getCanClickPause() && !isGuided && !isPausePopupOpen();
}

void CookingTaskController::onPauseClick() {
    // The button reacts even when the pause is then refused.
    Interaction::PlayQAction(pauseBtn, 1.2f, 0.4f);
    if (!mayPause()) return;
    const auto popup = PopupWindow::PopupWindowFactory::Create<PopupPause>();
    if (!popup) return;
    // This hidden node is the flag that isPausePopupOpen() reads, so it may change only once the
    // popup exists.
    ui_pauseRoot->setActive(false);
    engine::input().multiTouch = false;
    Timer::getInstance()->pause();
    SoundManager::ExecuteEvent("PauseSFX");
    SoundManager::ExecuteEvent("Common_Button");

    popup->initWithLevelConfig(levelCfg, fsm);
    popup->Show("PopupUI1", true);
    popup->Action = engine::Handler<>(this, &CookingTaskController::onResume);
    popup->ExitAction = engine::Handler<>(this, &CookingTaskController::reportQuit);
}

void CookingTaskController::onResume() {
    // Makes a second call harmless: the first has already shown the node again.
    if (!isPausePopupOpen()) return;
    SoundManager::ExecuteEvent("ResumeSFX");
    engine::input().multiTouch = true;
    // Has to precede resumeClock(), which does nothing while this node is hidden.
    ui_pauseRoot->setActive(true);
    const Boosts inUse = BoostsMan::getInstance()->getGameUsedBoosts();
    // With boosts in use the clock is not resumed here; the event hands over to
    // onInGameUseBoosts().
    if (inUse.empty()) return resumeClock();
    dispatch<IN_GAME_USE_BOOSTS>(inUse);
}

void CookingTaskController::reportQuit() {
    LevelResult result = levelDataMan->generateLevelResult(false);
    // An abandoned level is reported without coins or combo score.
    result.rewardCoins = result.comboScore = 0;
    const auto analytics = BMUtils::getInstance();
    analytics->EndMiniGame(GameUtil::GetPageName(PageNumber::P001));
    BrightmoorHelper::Track(
        "levelEnd", {analytics->m_PlayMiniGametime, 4, "", fsm->map->GetLevelInfo(), fsm->map->GetLevelInfo2(result)});
}

}
