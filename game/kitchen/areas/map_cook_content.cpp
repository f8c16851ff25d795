/*
 * Runs a cooker through its list of phases by a countdown. `startCook` sets the index to −1 and
 * lets `switchPhase` move it to 0; from then on `update` counts `phaseTime` down and calls
 * `switchPhase` at zero, until the index passes the end of the list. Each switch works out the
 * food held, sets off the sounds and events that go with it, updates the view, and at the done
 * phase turns to a second cooker or to gathering. `takeOutput` returns it to idle. Boosts and
 * tutorials change the phase times or set the index and the countdown directly.
 */
#include "game/kitchen/areas/map_cook_content.h"

#include "game/foundation/effects/particle_util.h"
#include "game/foundation/util/game_util.h"
#include "game/kitchen/areas/cook_area_component.h"
#include "game/kitchen/board/map.h"
#include "game/kitchen/foods/food_man.h"
#include "game/level/difficulty/player_man.h"
#include "game/level/states/game_fsm.h"
#include "game/sound/sound_manager.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/events/timer.h"
#include "game/state/game_man.h"
#include "game/tutorials/fte_config.h"

namespace zr {

using engine::toText;

namespace {
// A float this large is 1 away from its neighbours, so a frame's step is rounded away and the
// countdown stands still.
constexpr float kForever = 9999999;      // seconds, of a phase that does not exist
constexpr int kSuperCookSeconds = 9999;  // until the food burns

bool isInEffect(BoostType boost) { return BoostManZRImp::isBoostInEffect(boost, NAN); }

void playSound(const std::string& event) {
    if (!event.empty()) SoundManager::ExecuteEvent(event);
}
}

// Life cycle

void MapCookContent::init(const CookComponentConfig& row, MapSupplyArea& ownArea, CookAreaComponent& cooker) {
    // Kept as pointers: the row, the area and the cooker must outlive this object.
    config = &row;
    area = &ownArea;
    component = &cooker;
    fsm = area->fsm;
    // All numbers of the row are read here once, so that a bad one throws now and not in the middle of play.
    autoGatherCount_ = row.getAutoGatherCount(area->level);
    gatherCount_ = row.getGatherCount(area->level);
    for (const Phase& phase : row.phases) phase.getPhaseTime(area->level);
    initExtra();
}

void MapCookContent::initExtra() {
    initPhases();
    // Reset comes through here too, so a machine gets its delayed start in each run.
    Timer::getInstance()->addTimer(
        AUTO_COOK_TIME, [this] { checkAutoCook(); }, this);
    subscribe({on<TIMER_PAUSE>(this, &MapCookContent::pause), on<TIMER_RESUME>(this, &MapCookContent::resume)});
}

void MapCookContent::dispose() {
    unsubscribe({on<TIMER_PAUSE>(this, &MapCookContent::pause), on<TIMER_RESUME>(this, &MapCookContent::resume)});
}

void MapCookContent::reset() {
    if (cooking) stopWorkSound();  // or it would count as working in the next run, and the sound would never stop
    waiting = cooking = limitScorched = paused = false;
    phaseTime = 0;
    currentPhaseId = -1;
    initExtra();
    showPhase(false);
}

// The times of the phases

void MapCookContent::initPhases() {
    phases = config->phases;
    // Restoring comes before adjusting, which rewrites the times in place and would otherwise work
    // on its own results.
    restoreRowTimes();
    adjustScorchTimes();
}

void MapCookContent::restoreRowTimes() {
    for (size_t i = 0; i < phases.size(); ++i) phases[i].time = config->phases[i].time;
    if (!phases.empty() && isInEffect(BoostType::INSTANT_COOK)) phases[0].time.assign(3, INSTANCE_COOK_TIME);
}

void MapCookContent::adjustScorchTimes() {
    for (size_t i = 0; i < phases.size(); ++i) {
        // Only the phase that turns food into burnt food is touched, that is, the time a done food
        // has left.
        if (!foodMan().isFoodScorched(getOutputByPhase(int(i)))) continue;
        if (isInEffect(BoostType::SUPER_COOK)) {
            phases[i].time.assign(3, toText(kSuperCookSeconds));
            continue;
        }
        for (std::string& time : phases[i].time) {
            // Fractions are dropped: "7.5" goes in as 7.
            const int seconds = int(GameUtil::floatParse(time));
            time = toText(PlayerMan::getInstance()->getScorchTime(*area->map->levelConfig, seconds));
        }
    }
}

const Phase* MapCookContent::getPhase(int index) const {
    return index >= 0 && size_t(index) < phases.size() ? &phases[size_t(index)] : nullptr;
}

float MapCookContent::timeOf(int phaseId) const {
    const Phase* phase = getPhase(phaseId);
    return phase ? phase->getPhaseTime(area->level) : kForever;
}

// The foods of the phases

const FoodMan& MapCookContent::foodMan() const { return *fsm->foodMan; }

const FormulaConfig* MapCookContent::formulaOf(int phaseId) const {
    const Phase* phase = getPhase(phaseId);
    return phase && phase->formulaId > 0 ? foodMan().getFormulaById(toText(phase->formulaId)) : nullptr;
}

int MapCookContent::getOutputByPhase(int phaseId) const {
    const FormulaConfig* formula = formulaOf(phaseId);
    return formula ? formula->output : 0;
}

int MapCookContent::furtherOutput(int phaseId, int FormulaConfig::*output) const {
    const FormulaConfig* formula = formulaOf(phaseId);
    const int food = formula ? formula->*output : 0;
    // The main output is not tested this way; a further one that is locked or absent from the
    // level counts as 0 and vanishes from the list.
    if (food <= 0 || foodMan().isFoodLocked(toText(food))) return 0;
    return foodMan().isFoodExistsInLevel(food, area->map->getMapMaxLevelId()) ? food : 0;
}

std::vector<int> MapCookContent::getAllOutputsByPhase(int phaseId) const {
    std::vector outputs{getOutputByPhase(phaseId), getOutput2ByPhase(phaseId), getOutput3ByPhase(phaseId),
                        getOutput4ByPhase(phaseId)};
    // Outputs 12, 0, 15, 0 become {12, 15}, so a place in the list does not tell which output it
    // was.
    std::erase_if(outputs, [](int food) { return food <= 0; });
    return outputs;
}

std::vector<std::string> MapCookContent::getPhaseInputs(int phaseId) const {
    const FormulaConfig* formula = formulaOf(phaseId);
    if (!formula) return {};
    return formula->ingredients.empty() ? std::vector{toText(formula->output)} : formula->ingredients;
}

bool MapCookContent::isOutput(int foodId) const {
    for (size_t i = 0; i < phases.size(); ++i)
        if (getOutputByPhase(int(i)) == foodId) return true;
    return false;
}

bool MapCookContent::noInput() const {
    const FormulaConfig* formula = formulaOf(0);
    if (!formula) return false;
    const auto& inputs = formula->ingredients;
    return inputs.empty() || (inputs.size() == 1 && inputs[0] == toText(formula->output));
}

// Cooking

bool MapCookContent::isAutomaticCook() const { return currentPhaseId == -1 && config->autoStart && noInput(); }

bool MapCookContent::checkAutoCook() {
    if (!isAutomaticCook() || !area->isIdle() || area->isClosed()) return false;
    startCook();
    return true;
}

void MapCookContent::startCook() {
    if (area->isClosed()) return;
    // Puts the index at −1, from which `switchPhase` steps to 0; the animation below needs the
    // time set there.
    setCooking(true);
    switchPhase();
    area->map->showCookAnim(area->areaId, phaseTime);
    fsm->inputFTEEvent(FTEEventType::AreaWorkStart, area->areaId);
}

void MapCookContent::setCooking(bool val) {
    cooking = val;
    currentPhaseId = -1;
    if (cooking) playStartSounds();
}

void MapCookContent::update(float dt) {
    if (!cooking || paused || getIsPauseForLimitScorched() || (waiting && !getCurrentPhase())) return;
    phaseTime -= dt;
    // What `dt` overshoots is dropped: the next phase starts with its full time, and one call
    // passes at most one phase.
    if (phaseTime <= 0) switchPhase();
}

// With phases of 5 s making food 10 and 8 s making burnt 11: at index 0 it holds nothing, at 1 it
// holds 10 and has 8 s left, at 2 it holds 11 and, with no such phase, gets `kForever`.
void MapCookContent::switchPhase() {
    ++currentPhaseId;
    phaseTime = timeOf(currentPhaseId);
    const int held = currentOutput();
    announcePhase(held, getOutputByPhase(currentPhaseId));
    waiting = canOutputRecook() && isFoodDone();
    showPhase(false);
    if (currentPhaseId > 0) component->onCookFinished(currentPhaseId - 1, held);
    dispatch<COOKING_PHASE_UPDATE>(component);
    // Last, as it may empty the cooker and put the index back to −1, which the steps above still
    // read.
    if (isFoodDone()) onFoodDone();
}

/// `held` is what the cooker holds from now on, `next` what the new phase will make of it.
void MapCookContent::announcePhase(int held, int next) {
    const bool burnsNext = foodMan().isFoodScorched(next);
    if (foodMan().isFoodScorched(held)) {
        area->map->latelyFoodScorchedArea = area;
        fsm->inputEvent({.type = GameFSMEventType::FoodScorched, .area = area});
        if (area->map->isPlaySoundSFX) playSound(config->audioBurnt);
        stopWorkSound();
    } else if (held > 0 && (next <= 0 || burnsNext)) {
        // Reached when nothing more is to be cooked: either no food follows or only the burnt one.
        // If the next phase makes another unburnt food, the work sound goes on.
        stopWorkSound();
        if (maySound(config->audioEnd)) playSound(config->audioEnd);
    }
    // Super cook is recognised by the time it wrote, 9999 s, so `phaseTime` must be set before
    // this call.
    if (burnsNext && std::abs(phaseTime - kSuperCookSeconds) < 0.01f) {
        area->map->latelyWorkedSuperCookArea = area;
        fsm->inputEvent({.type = GameFSMEventType::SuperCookWorked, .area = area});
    }
}

void MapCookContent::onFoodDone() {
    if (canOutputRecook())
        checkAutoStartRecook();
    else
        checkAutoGather();
}

void MapCookContent::checkAutoGather() {
    if (getAutoGatherCount() > 0 && currentOutput() > 0)
        fsm->inputEvent({.type = GameFSMEventType::FoodAutoGather, .cookContent = this});
}

void MapCookContent::checkAutoStartRecook() {
    waiting = true;
    // The first cooker that takes the food ends the search; with none the food stays here waiting.
    for (CookAreaComponent* cooker : area->cookers())
        if (cooker->checkRecook(*component)) return;
}

void MapCookContent::takeOutput(bool isThrow) {
    waiting = false;
    setCooking(false);
    showPhase(isThrow);
}

void MapCookContent::showPhase(bool isThrow) const { area->view().onCookingPhaseChange(*component, isThrow); }

// Sounds

/// Cookers of one kind that start or finish together are heard once.
bool MapCookContent::maySound(const std::string& event) const {
    return GameUtil::CanClick(event, 0.1f) && GameMan::getInstance()->IsSceneFinishedLoad() &&
           area->map->isPlaySoundSFX;
}

void MapCookContent::playStartSounds() const {
    if (!maySound(config->audioBegin)) return;
    playSound(config->audioBegin);
    const bool takesAWhile = !phases.empty() && timeOf(0) > 0.5f && !isInEffect(BoostType::INSTANT_COOK);
    if (!takesAWhile || config->audioWork.empty()) return;
    playSound(config->audioWork);
    // The area id is part of the key that `stopWorkSound` passes, so start and stop must use the
    // same one.
    GameUtil::addAudioCount(config->audioWork, toText(area->areaId));
}

void MapCookContent::stopWorkSound() const {
    if (!config->audioWork.empty())
        GameUtil::stopAudioWork(config->audioWork, toText(area->areaId), config->audioWorkStop);
}

// Boosts and tutorials

bool MapCookContent::wasJustUsed(BoostType boost, const std::vector<BoostType>& boosts) {
    return isInEffect(boost) && std::ranges::find(boosts, boost) != boosts.end();
}

void MapCookContent::onInGameUseBoosts(const std::vector<BoostType>& boosts) {
    // This changes the table only; a phase already running keeps its `phaseTime` and is dealt with
    // below.
    restoreRowTimes();
    adjustScorchTimes();

    const bool gotSuperCook = wasJustUsed(BoostType::SUPER_COOK, boosts);
    if (currentPhaseId < START_SCORCH_PHASE_ID && (gotSuperCook || !isInEffect(BoostType::SUPER_COOK)))
        area->view().onResetScorchPhaseDuration(*component);
    if (currentPhaseId == START_SCORCH_PHASE_ID && gotSuperCook) {
        phaseTime = kForever;
        area->view().onResetScorchPhase(*component);
        showPhase(false);
    }
    if (currentPhaseId == 0 && wasJustUsed(BoostType::INSTANT_COOK, boosts)) {
        // The next `update` then goes through `switchPhase`, so sounds and events come as in a
        // normal finish.
        phaseTime = 0;
        area->view().onResetFoodDonePhase(*component);
        area->map->stopCookAnim(area->areaId);
    }
}

void MapCookContent::switchToScorch() {
    if (phases.size() < 2) return;  // nothing burns here: it would be busy for ever, with nothing to throw away
    waiting = false;
    cooking = true;
    // The view is led through phase 0 to the burnt one; `switchPhase` is bypassed, so none of its
    // sounds or events come again.
    currentPhaseId = 0;
    showPhase(false);
    currentPhaseId = SCORCHED_PHASE_ID;
    phaseTime = kForever;
    showPhase(false);
}

void MapCookContent::switchToStartScorch() {
    if (phases.size() < 3 || (currentPhaseId != START_SCORCH_PHASE_ID && currentPhaseId != SCORCHED_PHASE_ID)) return;
    currentPhaseId = START_SCORCH_PHASE_ID;
    phaseTime = timeOf(currentPhaseId);
    area->view().onResetScorchPhase(*component);
    showPhase(false);
}

void MapCookContent::switchToPhaseProgress(int phaseId, float progress) {
    cooking = true;
    currentPhaseId = phaseId;
    waiting = canOutputRecook() && isFoodDone();
    // A progress of 0.25 in a phase of 8 s leaves 6 s.
    phaseTime = (1 - progress) * timeOf(phaseId);
    showPhase(false);
    area->view().onSetPhaseProgress(*component, phaseId, progress);
}

void MapCookContent::forceFinishCook() {
    if (!cooking) startCook();
    // Tested again because a closed area refuses to start; food already done is left alone, so
    // that it does not burn.
    if (currentPhaseId == 0) switchPhase();
}

void MapCookContent::setAccelerateMultiple(int multiple) {
    // A reset copies the phases from the row again and so drops this.
    for (Phase& phase : phases) phase.setAccelerateMultiple(float(multiple));
}

}
