/*
 * Puts one phase between done and burnt in the ordinary timer, by moving both burn indices up by
 * one, and offers only `STIR` while that phase runs.
 */
#include "game/kitchen/areas/cook_stir_component.h"

namespace zr {

MapStirContent::MapStirContent() {
    // Phase 2 now holds what phase 1 made and asks for the stirring; the burnt food comes in phase
    // 3.
    START_SCORCH_PHASE_ID = 2;
    SCORCHED_PHASE_ID = 3;
}

void MapStirContent::takeOutput(bool isThrow) {
    MapCookContent::takeOutput(isThrow);
    if (!isThrow) return;
    setCooking(false);
    showPhase(true);
}

std::vector<int> MapStirContent::getAllOutputsByPhase(int phaseId) const {
    const int output = getOutputByPhase(phaseId);
    return output > 0 ? std::vector{output} : std::vector<int>();
}

std::vector<std::string> MapStirContent::getPhaseInputs(int phaseId) const {
    if (phaseId != STIR_PHASE_INDEX) return MapCookContent::getPhaseInputs(phaseId);
    // If phase 0 makes food 12, phase 1 takes {"12"}, whatever its formula lists.
    std::vector<std::string> inputs;
    for (const int output : getAllOutputsByPhase(0)) inputs.push_back(engine::toText(output));
    return inputs;
}

CookStirComponent::CookStirComponent(MapSupplyArea& owner, std::shared_ptr<const BasicAreaConfig> cookConfig)
    : CookAreaComponent(owner, std::move(cookConfig), std::make_unique<MapStirContent>()) {}

ActionList CookStirComponent::getValidActions() const {
    if (stirContent().needStir()) return {AreaComponentAction::STIR};
    return CookAreaComponent::getValidActions();
}

}
