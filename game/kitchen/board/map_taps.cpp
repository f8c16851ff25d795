// How the board turns a tap into one action of one component.
#include "game/foundation/util/game_util.h"
#include "game/kitchen/areas/cook_area_component.h"
#include "game/kitchen/areas/tray_area_component.h"
#include "game/kitchen/board/map.h"
#include "game/level/states/game_fsm.h"
#include "game/level/states/level_data_man.h"
#include "game/level/states/level_statistics_data.h"
#include "game/state/game_man.h"
#include "game/state/global_config.h"
#include "game/tutorials/fte_config.h"
#include "game/tutorials/level/smart_man.h"

namespace zr {

using Action = AreaComponentAction;

namespace {
// The test against this is a strict less-than, so a gap of exactly 400 ms starts a new series.
constexpr double kQuickTapMilliseconds = 400;

float distanceTo(const TriggerResult& candidate, engine::Vec3 point) {
    const engine::Vec3 centre = candidate.component->area->view().getCollisionCenterPosition();
    return std::hypot(centre.x - point.x, centre.y - point.y);
}
}

// Choosing

std::vector<TriggerResult> Map::filterHighPriorityComponents(const ComponentList& areaComponents,
                                                             const ActionList& disabledAction) {
    std::vector<TriggerResult> best;
    // Keeps one group of equals: a higher priority empties it, an equal one joins and a lower one
    // is ignored. Priorities 2, 4, 4, 3 leave the two fours, in the order in which they came.
    const auto consider = [&](const TriggerResult& candidate) {
        if (!best.empty() && candidate.priority > best.front().priority) best.clear();
        if (best.empty() || candidate.priority == best.front().priority) best.push_back(candidate);
    };
    for (BasicAreaComponent* component : areaComponents) {
        const ActionList actions = component->getValidActions();
        // A component with nothing to do still takes part, so that a tap on it can reach
        // hintAtOrder. One whose actions are all disabled takes no part.
        if (actions.empty()) consider({component, Action::NONE, 0});
        for (const Action action : actions)
            if (std::ranges::find(disabledAction, action) == disabledAction.end())
                consider({component, action, int(action) + 1});
    }
    return best;
}

std::optional<TriggerResult> Map::filterHighPriorityComponent(const ComponentList& areaComponents,
                                                              const ActionList& disabledAction) {
    const std::vector<TriggerResult> best = filterHighPriorityComponents(areaComponents, disabledAction);
    return best.empty() ? std::nullopt : std::optional(best.front());
}

std::optional<TriggerResult> Map::getWinner(const ComponentList& areaComponents) {
    return filterHighPriorityComponent(areaComponents);
}

std::optional<TriggerResult> Map::getWinner(engine::Vec3 touchWorldPos) const {
    ComponentList hit;
    for (const MapSupplyArea* area : areas) {
        // An empty specifiedAreas sets no limit.
        const bool allowed = specifiedAreas.empty() || std::ranges::find(specifiedAreas, area) != specifiedAreas.end();
        if (allowed && area->view().isHit(touchWorldPos))
            hit.insert(hit.end(), area->areaComponents.begin(), area->areaComponents.end());
    }
    // Of equally good ones the nearest; to beat an earlier one it must be nearer by a whole unit.
    std::optional<TriggerResult> winner;
    // The cast to int cuts towards zero: against an earlier distance of 5.0, a later 4.2 gives
    // −0.8, which becomes 0 and loses, while 3.9 gives −1.1, which becomes −1 and wins.
    for (const TriggerResult& candidate : filterHighPriorityComponents(hit))
        if (!winner || int(distanceTo(candidate, touchWorldPos) - distanceTo(*winner, touchWorldPos)) < 0)
            winner = candidate;
    return winner;
}

void Map::setSpecifiedAreas(const ObjectRef& /*target*/, const engine::Any& parameter) {
    // A parameter of another type leaves the present limit as it is; an empty list lifts it.
    if (const auto* allowed = parameter.peek<AreaList>()) specifiedAreas = *allowed;
}

// Acting

void Map::onTouchBegan(engine::Vec3 touchWorldPos, bool isNewGuideForced) {
    const std::optional<TriggerResult> winner = getWinner(touchWorldPos);
    MapSupplyArea* area = winner ? winner->component->area : nullptr;
    // Compared before _currentTouchArea is overwritten, otherwise no tap would count as a change
    // of area.
    const bool isOtherArea = _currentTouchArea != area;
    _currentTouchArea = area;
    // The limit lasts until a tap hits an area; a miss leaves it in force.
    if (area) specifiedAreas.clear();
    if (area && isOtherArea) inputFTEEvent(FTEEventType::TouchArea, area->areaId);
    if (_isGameOver || !fsm || fsm->levelDataMan->isFinished()) return;

    // Counted ahead of the returns below, so that a miss also ends the series.
    const bool enoughTaps = countQuickTap(area);
    if (!winner) return;
    if (winner->action == Action::NONE) return hintAtOrder(*winner->component);
    // Under a forced guide a throw waits for the full series; otherwise the first tap throws.
    if (winner->action == Action::THROW_FOOD && isNewGuideForced && !enoughTaps) return;
    triggerAreaComponent(winner->component, winner->action, false);
}

/// True when the taps in quick succession on this area are enough to throw its food away.
bool Map::countQuickTap(MapSupplyArea* area) {
    const double now = GameUtil::GetMonotonicMilliseconds();
    const bool goesOn = _currentClickArea == area && now - _lastClickTime < kQuickTapMilliseconds;
    // Each gap runs from the tap before: taps on one area at 0, 300 and 600 ms count 1, 2, 3, and
    // one at 1100 ms starts again at 1.
    _continuousClickCount = !area ? 0 : goesOn ? _continuousClickCount + 1 : 1;
    _currentClickArea = area;
    _lastClickTime = now;
    return _continuousClickCount >= (GameMan::getInstance()->getTribleClickMode() ? 3 : 2);
}

/// A done food was tapped that has nowhere to go yet: the tutorials may show what has to come first.
void Map::hintAtOrder(BasicAreaComponent& component) {
    const auto* cooker = dynamic_cast<CookAreaComponent*>(&component);
    if (!cooker || !cooker->isFoodDone() || cooker->row().throwable) return;
    const double now = GameUtil::GetMonotonicMilliseconds();
    // The setting is in seconds and the clock in milliseconds: a value of 5 holds hints back for
    // 5000 ms. While no time is stored, the first hint passes at once.
    if (_lastTimeOrderFoodGuide && now - *_lastTimeOrderFoodGuide < GlobalConfig::gameCookingTutorialCd * 1000) return;

    const auto couldUseIt = [food = cooker->currentOutput()](BasicAreaComponent& tray) {
        return static_cast<TrayAreaComponent&>(tray).canUseFoodForCombine(food);
    };
    const bool waitsForRecook = cooker->canOutputRecook() && cooker->isWaitingRecook();
    if (!waitsForRecook && !findIdleComponentByType(AreaComponentType::TRAY, couldUseIt, cooker->getBindTrayAreas()))
        return;
    // Noted only when a hint goes out, so a tap that led to none does not use up the wait.
    _lastTimeOrderFoodGuide = now;
    fsm->inputFTEEvent(FTEEventType::FoodIngredientsOrderError, cooker->area->areaId);
}

std::optional<TriggerResult> Map::triggerAreaComponents(const ComponentList& areaComponents,
                                                        const ActionList& disabledAction) {
    const std::optional<TriggerResult> best = filterHighPriorityComponent(areaComponents, disabledAction);
    if (best) triggerAreaComponent(best->component, best->action, false);
    return best;
}

// Needs fsm and its levelDataMan to be set; smartMan may be null and hears only of work that is
// not automatic. The ClickArea event follows the call to startWork, so the component has to
// outlive that call.
void Map::triggerAreaComponent(BasicAreaComponent* component, Action action, bool isAuto) {
    if (!component) return;
    if (!isAuto && fsm->smartMan) fsm->smartMan->onClickArea();
    fsm->levelDataMan->getLevelStatisticData().incValidAction();
    component->area->startWork(*component, action);
    fsm->inputFTEEvent(FTEEventType::ClickArea, component->area->areaId);
}

}
