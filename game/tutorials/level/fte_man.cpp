// How the runner starts a tutorial and moves it from step to step.
#include "game/tutorials/level/fte_man.h"

#include "game/config/level_config.h"
#include "game/foundation/util/extensions.h"
#include "game/kitchen/board/map.h"
#include "game/kitchen/views/zr_area_view.h"
#include "game/level/states/game_fsm.h"
#include "game/services/analytics/dunlin_track_helper.h"
#include "game/state/economy/boosts_man.h"
#include "game/state/events/event_dispatcher.h"
#include "game/state/game_world.h"
#include "game/tutorials/guide/guider_man.h"
#include "game/tutorials/level/smart_man.h"

namespace zr {

using Event = FTEEventType;

namespace {

// Ids that isUnforcedNewguide() counts as mere hints, like the smart guide: the overlay is not
// darkened for them and the pause button stays usable.
constexpr int kUnforcedTutorials[] = {23, 24};
constexpr int kFreePuddings = 3;
constexpr int kFirstPan = 50004;

// Tops up an empty stock and nothing else: a player with one pudding keeps one, a player with none
// gets three.
void givePuddings() {
    const auto boosts = BoostsMan::getInstance();
    if (boosts->getBoostCount(BoostType::PUDDING) > 0) return;
    DunlinTrackHelper::SendReourceGetEvent(GameWorld::getInstance()->LastEnterLevel().get(), BoostType::PUDDING,
                                           ResourcesFromType::get_lv, kFreePuddings);
    boosts->addBoost(BoostType::PUDDING, kFreePuddings);
}

bool matchNewGuideInfo(const FTEStepConfig& step, const FTEUnForcedBMInfo& info) {
    const FTEEvent& end = *step.finishInputEvent;
    if (end.type != info.eventType) return false;
    // The end event may name one area or a list of them: a list of 5 and 7 matches an info whose
    // areaId is 7.
    return end.param1.isList() ? std::ranges::count(end.param1.list(), engine::Any(info.areaId)) > 0
                               : Extensions::EqualsEx(end.param1, info.areaId);
}

// Has to run before the next step is applied. A step that installs no filter would otherwise keep
// steering taps to the areas of the step before.
void forgetTapFilter() {
    GuiderMan::getInstance()->clearParameter();
    GuiderMan::getInstance()->setClippingLayerFilter({});
}

}

// The level

void FTEMan::registerGameFSM(GameFSM& fsm) {
    _fsm = &fsm;
    _mapId = fsm.getLevelConfig()->originMapId;
    // The noted releases belong to the former level, so they are dropped rather than applied to
    // the new one.
    releases_.clear();
}

void FTEMan::inputInitEvent(const LevelConfig& level) {
    abandon();
    _initFTE(level);
    subscribe({on<TIMER_RESUME>(this, &FTEMan::pauseHeldAreas)});  // anew, to be told after this run's cookers
}

// An event goes either to the running step or to the triggers, not to both. Outside a level it is
// dropped.
void FTEMan::inputEvent(const FTEEvent& event) {
    engine::logInfo("FTEMan:inputEvent:", event.type);
    if (!_fsm) return;
    if (inDoing())
        _checkNextStep(event);
    else
        _checkStartGuide(event);
}

void FTEMan::clear() {
    // Reset first, so that _stopCurrentFTE() leaves the map alone. The releases are dropped
    // because applying them needs a level.
    _fsm = nullptr;
    releases_.clear();
    _stopCurrentFTE();
}

bool FTEMan::isUnforcedNewguide() const {
    return _doingSmartGuide || (inDoing() && std::ranges::count(kUnforcedTutorials, _doingConfig->fteId) > 0);
}

bool FTEMan::getCanClickPause() const {
    return !inDoing() || _doingConfig->lowerZOrder == 1 || _doingNewFood || isUnforcedNewguide();
}

// The bounds check matters because enterStep() stores the index before testing it: after the last
// of three steps the index is 3 while the tutorial still counts as running.
bool FTEMan::waitsForMoreThanATap() const {
    return inDoing() && _curStepIndex < _doingConfig->stepList.size() &&
           !_doingConfig->stepList[_curStepIndex]->mayEndOn(Event::ClickAny);
}

// Starting

void FTEMan::_checkStartGuide(const FTEEvent& event) {
    // The first match wins, so the order of the list decides between tutorials that share a
    // trigger.
    const auto due = std::ranges::find_if(_fteConfigCheckList,
                                          [&](const Tutorial& t) { return t->triggerEvent->checkTrigger(event); });
    // Passes a pointer of its own, since a tutorial whose steps end at once may be erased from the
    // list while _startGuide() is still running.
    if (due != _fteConfigCheckList.end()) _startGuide(Tutorial(*due));
}

void FTEMan::_startGuide(const Tutorial& tutorial) {
    const auto guider = GuiderMan::getInstance();
    guider->clearParameter();
    guider->registerFTETouchCallback([self = Ref(this)] {
        if (self && !GuiderMan::getInstance()->isTutorialPoping) self->inputEvent(FTEEvent(Event::ClickAny));
    });
    fteUnForcedBMInfo = tutorial->fteUnForcedBMInfo;
    if (tutorial->fteId == FTEId::kPudding) givePuddings();

    _doingSmartGuide = tutorial->beginsWith(FTEStepChangeType::EnterSilenceGuide);
    _doingNewFood = tutorial->beginsWith(FTEStepChangeType::EnterNewFoodGuide);
    if (_doingSmartGuide) {
        // _fillSmartGuide() writes into the config, so it gets a copy and not the table's object.
        _doingConfig = std::make_shared<FTEConfig>(*tutorial);
        _fillSmartGuide(*_doingConfig);
        return enterStep(0);
    }
    _doingConfig = tutorial;
    if (_doingNewFood) {
        // The table's step is never applied: it only names the food.
        const auto naming = tutorial->stepList.front();
        _doingConfig = _generateNewFoodGuideConfig(tutorial->fteId, naming->changeValue);
        // Step 0 keeps the dish id where findAreaTarget() reads it. Three generated steps make a
        // list of four, of which 1 to 3 are played.
        _doingConfig->stepList.insert(_doingConfig->stepList.begin(), naming);
    }
    _updateNewGuideInfo();
    enterStep(_doingNewFood ? 1 : 0);
}

void FTEMan::_updateNewGuideInfo() {
    for (const auto& step : _doingConfig->stepList) {
        const auto info =
            std::ranges::find_if(fteUnForcedBMInfo, [&](const auto& each) { return matchNewGuideInfo(*step, each); });
        if (info == fteUnForcedBMInfo.end()) continue;
        // _applyDisplay() is what reports newGuideBM, so a step without a display gets a blank one
        // to carry it.
        if (step->displayList.empty()) step->displayList.push_back(std::make_shared<FTEStepDisplayConfig>());
        step->displayList.front()->newGuideBM = info->newGuideBM;
        step->displayList.front()->circleInfo = std::make_shared<CircleInfo>(info->circleInfo);
    }
}

// From step to step

void FTEMan::enterStep(size_t index) {
    _curStepIndex = index;
    if (index >= _doingConfig->stepList.size()) return _finishCurrentFTE();
    const auto step = _doingConfig->stepList[index];  // a copy: the tutorial may end while it is applied
    // A timed step restarts the count in checkIsOpenDelayTime(), and any other step stops it. Two
    // timed steps in a row therefore both count from zero.
    if (!checkIsOpenDelayTime(*step)) clearUpdateAndDelayTime();
    // Comes last, because applying a step can itself enter the next one or end the tutorial.
    _applyStep(*step);
}

void FTEMan::_checkNextEmptyStep() {
    if (inDoing()) _checkNextStep(FTEEvent(Event::Immediately));
}

void FTEMan::_checkNextStep(const FTEEvent& event) {
    if (const auto& tapped = _fsm->map->_currentClickArea)
        if (const auto view = ZRAreaView::of(*tapped)) view->resetAreaNodeScale();
    const int id = _doingConfig->fteId;
    engine::logInfo("_checkNextStep:--->", id, " ", event.type, " ", engine::toJson(event.param1), " ",
                    engine::toJson(event.param2));
    if (_curStepIndex >= _doingConfig->stepList.size()) return _finishCurrentFTE();

    const FTEStepConfig& step = *_doingConfig->stepList[_curStepIndex];
    // In these two steps an order ends the step whatever the table says, and the same order is
    // then played again for the step that follows.
    const bool yieldsToOrder =
        event.is(Event::CustomerShowOrder) &&
        ((id == FTEId::kFirstLevel && _curStepIndex == 0) || (id == FTEId::kPatience && _curStepIndex == 1));
    const bool ends = yieldsToOrder || step.finishInputEvent->checkTrigger(event) ||
                      (step.finishInputEvent2 && step.finishInputEvent2->checkTrigger(event));
    if (!ends) {
        if (event.is(Event::LevelFailed) || event.is(Event::LevelSuccess)) onLevelDecided();
        return;
    }
    forgetTapFilter();
    // Read before enterStep(), which may end the tutorial and reset _doingConfig.
    const bool goesOn = _curStepIndex + 1 < _doingConfig->stepList.size();
    enterStep(_curStepIndex + 1);
    if (yieldsToOrder && goesOn) inputEvent(FTEEvent(Event::CustomerShowOrder));
}

/// What the step waits for will not come any more. A tutorial about the level's end may hear of that end twice.
void FTEMan::onLevelDecided() {
    const FTEEvent& trigger = *_doingConfig->triggerEvent;
    if (!trigger.is(Event::LevelFailed) && !trigger.is(Event::LevelSuccess)) abandon();
}

// Waiting for time

bool FTEMan::checkIsOpenDelayTime(const FTEStepConfig& step) {
    if (!step.mayEndOn(Event::GameTimeDelay)) return false;
    _nTimeElapse = 0;
    if (const auto clock = Timer::getInstance(); !clock->hasUpdateHandler(this)) clock->addUpdateHandler(this);
    return true;
}

void FTEMan::update(double, double dtMs) {
    // The first tick counts as 0.001 s whatever its length, and later ones add their own, 16 ms as
    // 0.016. The event carries whole seconds, so 2.9 is sent as 2.
    _nTimeElapse = _nTimeElapse <= 0 ? 0.001f : _nTimeElapse + float(dtMs / 1000);
    inputEvent(FTEEvent(Event::GameTimeDelay, int(_nTimeElapse)));
}

void FTEMan::clearUpdateAndDelayTime() {
    _nTimeElapse = 0;
    if (const auto clock = Timer::getInstance()) clock->removeUpdateHandler(this);
}

// Ending

void FTEMan::_finishCurrentFTE() {
    const Tutorial tutorial = _doingConfig;
    const int id = tutorial->fteId;
    saveFinished(*tutorial);
    // Searched by id and not by pointer, since a new-food or smart guide runs a config that is not
    // the object in the list.
    const auto candidate = std::ranges::find(_fteConfigCheckList, id, &FTEConfig::fteId);
    if (candidate != _fteConfigCheckList.end() && tutorial->repeatGuide == 0) _fteConfigCheckList.erase(candidate);
    const auto info = std::ranges::find(fteUnForcedBMInfo, int(Event::FTEFinished), &FTEUnForcedBMInfo::eventType);
    if (_doingNewFood && info != fteUnForcedBMInfo.end()) report(info->newGuideBM);
    // Has to precede the events below: with _doingConfig still set, inputEvent() would hand them
    // to the finished tutorial instead of to the triggers.
    _stopCurrentFTE();

    inputEvent(FTEEvent(Event::FTEFinished, id));
    if (id == FTEId::kBeforeStart) inputEvent(FTEEvent(Event::StartLevel));
    if (id == FTEId::kFirstLevel) inputEvent(FTEEvent(Event::AreaWorkStart, kFirstPan));
}

/// The guide manager may be gone already: the game also ends in the middle of a level.
void FTEMan::_stopCurrentFTE() {
    if (const auto guider = GuiderMan::getInstance()) {
        guider->hideAll();
        forgetTapFilter();
    }
    if (_fsm) _fsm->map->specifiedAreas.clear();
    _doingConfig = nullptr;
    _doingNewFood = _doingSmartGuide = false;
    clearUpdateAndDelayTime();
}

/// A finished tutorial may leave the level held for the one that follows it; one that is cut off may not.
void FTEMan::abandon() {
    // Asked before _stopCurrentFTE() clears the flag.
    if (_doingSmartGuide && _fsm) _fsm->smartMan->reset();
    if (inDoing()) _stopCurrentFTE();
    // The set is emptied before the loop because _applyChange() calls noteHold(), which would
    // erase entries from the set being walked.
    for (const auto& [release, value] : std::exchange(releases_, {})) _applyChange(release, value, "");
}

}
