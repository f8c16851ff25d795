/*
 * Draws the combo's stage and remaining time from announcements: each new stage refills the
 * countdown, update runs it down, and an empty countdown clears the meter. init must come before
 * the first combo, as stages and pauses go through the level's customer manager.
 */
#include "game/level/hud/cooking_combo_controller.h"

#include "game/foundation/effects/tween_effects.h"
#include "game/foundation/util/game_util.h"
#include "game/level/customers/customer_man.h"
#include "game/level/difficulty/player_man.h"
#include "game/level/states/game_fsm.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/economy/item_config.h"
#include "game/state/events/event_dispatcher.h"

namespace zr {

namespace {

constexpr int kLastStage = 5;
constexpr double kLastStageEndsEarlyMs = 1800;  // nothing can follow it, so the meter empties soon
constexpr double kHeldByTutorialMs = 500;

float delayRatio() {
    return BoostManZRImp::isBoostInEffect(BoostType::COMBO_DELAY, NAN) ? float(ItemConfig::combo_more_time::num) : 1;
}

}

void CookingComboController::onAwake() {
    // The marks must be numbered without a gap, as the search stops at the first missing number.
    // Index i holds the mark of stage i + 1.
    while (const ObjectRef mark = object()->findDeep(engine::concat("spCombo", comboSprites.size() + 1)))
        comboSprites.push_back(mark);
    showStage(0);
    showFill(0);
    refreshLabel();

    subscribe({on<COMBO_CHANGED>(this, &CookingComboController::onComboChanged),
               on<COMBO_PAUSED>(this, &CookingComboController::onComboPaused),
               on<COMBO_PAUSED_NO_SLOW>(this, &CookingComboController::onComboPausedNoSlow),
               on<COMBO_RESUMED>(this, &CookingComboController::onComboResumed),
               on<COMBO_BOOSTS_EFFICACY>(this, &CookingComboController::onComboDelay),
               on<CHANGE_LANG>(this, &CookingComboController::refreshLabel)});
    Timer::getInstance()->addUpdateHandler(this);
}

void CookingComboController::onDestroy() {
    // Without this the timer would go on calling a destroyed component.
    if (const auto clock = Timer::getInstance()) clock->removeUpdateHandler(this);
    fsm = nullptr;
}

void CookingComboController::init(const std::shared_ptr<GameFSM>& level) {
    fsm = level;
    const int seconds = fsm->config->customerCommon->comboTime;
    // Seconds become milliseconds, the unit of the countdown.
    _comboTime = PlayerMan::getInstance()->getComboTime(*fsm->getLevelConfig(), seconds) * 1000;
}

void CookingComboController::reset() {
    _useComboDelay = paused = false;
    slowFactor = 1;
    setInCombo(false);
}

void CookingComboController::setInCombo(bool inCombo) {
    if (inCombo == isInCombo) return;
    isInCombo = inCombo;
    if (inCombo) return showStage(fsm->customerMan->getComboStage());
    showStage(0);
    showFill(0);
    _ratioDelay = 1;
}

void CookingComboController::update(double, double dt) {
    if (!isInCombo) return;
    const double step = slowFactor * dt;
    // A paused countdown still runs, at slowFactor, but holds at 500 ms times the delay ratio.
    // That keeps the stages before the last from running out under a tutorial.
    if (!paused || timeout - step >= _ratioDelay * kHeldByTutorialMs) timeout -= step;

    const bool isLastStage = _curCombo == kLastStage;
    // With 8000 ms and no boost, the last stage ends after 6200 ms; its fill stays full until
    // then.
    if (timeout < (isLastStage ? _ratioDelay * kLastStageEndsEarlyMs : 0)) return setInCombo(false);
    showFill(isLastStage ? 1 : timeout / (_comboTime * _ratioDelay));
}

// Announcements

void CookingComboController::onComboChanged(const CInputEvent& event) {
    // When a combo starts, setInCombo shows the manager's stage; the event's stage then replaces
    // it.
    setInCombo(true);
    showStage(event.stage);
    _ratioDelay = delayRatio();
    timeout = _comboTime * _ratioDelay;
    if (_curCombo > 0 && _curCombo <= int(comboSprites.size()))
        GameUtil::PlayQ2(comboSprites[_curCombo - 1], 0.1f, 0.5f);
}

void CookingComboController::pauseCountdown(float speed) {
    paused = true;
    slowFactor = speed;
    fsm->customerMan->setComboPaused(true);
}

void CookingComboController::onComboResumed() {
    paused = false;
    slowFactor = 1;
    fsm->customerMan->setComboPaused(false);
}

void CookingComboController::onComboDelay(bool isWorking) {
    // A repeated announcement must not stretch the time left twice: at a ratio of 1.5, 3000 ms
    // become 4500 once.
    if (isWorking == _useComboDelay) return;
    _useComboDelay = !_useComboDelay;
    if (!_useComboDelay) return;  // the running stage keeps its length
    _ratioDelay = delayRatio();
    timeout *= _ratioDelay;
}

// Display

void CookingComboController::refreshLabel() { comboLabel->setText(GameUtil::GetLocalText("UI_common_combo_text")); }

void CookingComboController::showStage(int stage) {
    _curCombo = stage;
    for (int i = 0; i < int(comboSprites.size()); ++i) comboSprites[i]->setActive(i < stage);
}

void CookingComboController::showFill(double factor) { progressTimeout->setFillAmount(float(factor)); }

}
