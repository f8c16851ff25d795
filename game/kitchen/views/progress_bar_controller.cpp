/*
 * Drives a cooker's bar from two durations and one start time, all in milliseconds of the level
 * timer. Phase changes choose which part shows and set the durations; update then derives both
 * fills from the time since startTime, cooking first and scorching after it. The resets move
 * startTime or the durations, and the next update follows from them. The timer calls update from
 * onAwake until onDestroy.
 */
#include "game/kitchen/views/progress_bar_controller.h"

#include "game/foundation/effects/particle_util.h"
#include "game/foundation/util/extensions.h"
#include "game/foundation/util/game_util.h"
#include "game/kitchen/areas/cook_area_component.h"
#include "game/kitchen/areas/map_supply_area.h"
#include "game/sound/sound_manager.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/global_config.h"

namespace zr {

namespace {

bool neverBurns(const CookAreaComponent& cooker) { return cooker.cookContent->phases.size() == 1; }
bool burns(const CookAreaComponent& cooker) { return cooker.cookContent->phases.size() == 3; }

// Phase times are in seconds and depend on the area's level; 1.5 gives 1500. A phase the food
// lacks counts as 0.
double millisecondsOf(const CookAreaComponent& cooker, int phaseId) {
    const Phase* phase = cooker.cookContent->getPhase(phaseId);
    return phase ? phase->getPhaseTime(cooker.area->level) * 1000.0 : 0;
}

double levelTime() { return Timer::getInstance()->elapsedTime(); }

}

void ProgressBarController::fields(engine::Fields& f) {
    Component::fields(f);
    f("progressCook", progressCook, engine::Required)("progressBurn", progressBurn, engine::Required);
    f("ndCook", ndCook, engine::Required)("ndBurn", ndBurn, engine::Required)("ndSuper", ndSuper, engine::Required);
    f("progressClean", progressClean)("ndClean", ndClean);
}

Ref<ProgressBarController> ProgressBarController::create(const ObjectRef& parent) {
    const ObjectRef bar = GameUtil::InstantiateDump(kTemplate, parent);
    if (!bar) return nullptr;
    bar->setActive(false);
    return bar->get<ProgressBarController>();
}

void ProgressBarController::onAwake() {
    burnprogress_tip = object()->findDeep("burnprogress_tip");
    hideParts();
    progressCook->setFillAmount(0);
    Timer::getInstance()->addUpdateHandler(this);
}

void ProgressBarController::onDestroy() {
    // The timer holds this as a handler, so it has to be taken off before the bar goes; the timer
    // itself may be gone first.
    if (const auto timer = Timer::getInstance()) timer->removeUpdateHandler(this);
}

void ProgressBarController::hideParts() {
    for (const ObjectRef& part : {ndCook, ndBurn, ndClean, ndSuper}) Extensions::HideGracefully(part);
    endWarning();
}

void ProgressBarController::resetByPhases(const CookAreaComponent& cooker) {
    if (neverBurns(cooker) || burns(cooker)) {
        duration0 = millisecondsOf(cooker, 0);
        // -1 keeps the scorch branch of update closed, since that needs a duration above 0.
        duration1 = burns(cooker) ? millisecondsOf(cooker, 1) : -1;
    }
    ndCook->setActive(true);
    progressCook->setFillAmount(0);
    startTime = levelTime();
}

void ProgressBarController::onCookingPhaseUpdate(CookAreaComponent& cooker) {
    cookContent = cooker.cookContent.get();
    hideParts();
    const int phase = cookContent->currentPhaseId;
    if (phase == 0) {
        object()->setActive(!BoostManZRImp::isBoostInEffect(BoostType::INSTANT_COOK, NAN));
        resetByPhases(cooker);
    } else if (phase == MapCookContent::FOOD_DONE_PHASE) {
        if (!cooker.isWaitingRecook()) showDone();
    } else {
        if (phase < 0) duration0 = duration1 = 0;
        object()->setActive(false);
    }
}

void ProgressBarController::showDone() {
    object()->setActive(duration1 > 0);
    if (duration1 <= 0) return;
    progressCook->setFillAmount(0);
    progressBurn->setFillAmount(0);
    (duration1 >= NOT_BURN_TIME ? ndSuper : ndBurn)->setActive(true);
}

void ProgressBarController::onSetPhaseProgress(CookAreaComponent& cooker, int phaseId, float progress) {
    object()->setActive(true);
    // Sets both durations first, because onCookingPhaseUpdate does not set them when the food is
    // already done.
    resetByPhases(cooker);
    onCookingPhaseUpdate(cooker);
    if (phaseId == 0) startTime = levelTime() - millisecondsOf(cooker, 0) * progress;
    // Places the start so that update finds this progress again: with 5000 ms of cooking, 10000 of
    // scorching and progress 0.5 the start lies 10000 back, and (10000 - 5000) / 10000 is 0.5.
    if (phaseId == 1) startTime = levelTime() - millisecondsOf(cooker, 0) - millisecondsOf(cooker, 1) * progress;
    update(levelTime(), 0);
}

void ProgressBarController::onResetScorchPhase(CookAreaComponent& cooker) {
    // With no cooking time left in the sum, scorching counts from the new startTime.
    if (neverBurns(cooker) || burns(cooker)) duration0 = 0;
    onResetScorchPhaseDuration(cooker);
    progressBurn->setFillAmount(0);
    startTime = levelTime();
    endWarning();
    if (ndBurn->activeSelf() || ndSuper->activeSelf()) {  // the new time may call for the other sign
        hideParts();
        showDone();
    }
}

void ProgressBarController::onResetScorchPhaseDuration(CookAreaComponent& cooker) {
    if (neverBurns(cooker)) duration1 = 0;
    if (burns(cooker)) duration1 = millisecondsOf(cooker, 1);
}

void ProgressBarController::update(double elpasedTime, double dtMs) {
    if (duration0 <= 0 && duration1 <= 0) return;
    // Moving the start along with the frame leaves the time since it unchanged, so both fills
    // stand still.
    if (cookContent && (cookContent->paused || cookContent->getIsPauseForLimitScorched())) startTime += dtMs;
    const double time = elpasedTime - startTime;
    if (duration0 > 0 && time < duration0) {
        progressCook->setFillAmount(float(time / duration0));
    } else if (duration1 > 0) {
        const double scorched = (time - duration0) / duration1;
        progressCook->setFillAmount(0);
        progressBurn->setFillAmount(float(scorched));
        // If burnEffectPercent were 70 and duration1 10000, the warning would come just after 7000
        // ms of scorching. The flag keeps it to once until endWarning, and under ndSuper it does
        // not come.
        if (scorched > GlobalConfig::burnEffectPercent * 0.01 && !_playingBurnEffect && ndBurn->isActive()) warn();
    }
}

void ProgressBarController::warn() {
    _playingBurnEffect = true;
    SoundManager::ExecuteEvent("Kitchen_BurnWarning");
    if (!burnprogress_tip) return;
    burnprogress_tip->setActive(true);
    ParticleUtil::PlayAllParticles(burnprogress_tip);
}

void ProgressBarController::endWarning() {
    _playingBurnEffect = false;
    Extensions::HideGracefully(burnprogress_tip);
}

}
