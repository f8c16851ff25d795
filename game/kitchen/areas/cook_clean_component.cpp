/*
 * Counts uses of an area and turns the count into a cleaning run on the ordinary phase timer. Each
 * use raises the count; once it reaches the limit for the area's level, the cooker offers
 * `START_COOK`, and the end of the run sets the count back to zero.
 */
#include "game/kitchen/areas/cook_clean_component.h"

#include "game/kitchen/areas/map_supply_area.h"

namespace zr {

void MapCleanContent::initExtra() {
    MapCookContent::initExtra();
    _useCountMax = config->getCookTypeParam(area->level);
}

void MapCleanContent::reset() {
    clearUseCount();
    MapCookContent::reset();
}

void MapCleanContent::clearUseCount() {
    useCount = 0;
    area->view().onCleanChange(*component);
}

bool MapCleanContent::addAndCheckClean() {
    ++useCount;
    area->view().onCleanChange(*component);
    checkAutoCook();
    return needClean();
}

/// A run that makes nothing is over here: the area is clean, and a machine that had to wait for it starts.
void MapCleanContent::onFoodDone() {
    if (currentOutput() > 0) return MapCookContent::onFoodDone();
    // `announcePhase` ends the work sound only for a held food, so a run without one ends it here.
    stopWorkSound();
    // Emptied first, since `checkAutoCook` starts a machine only in an idle area.
    takeOutput(false);
    clearUseCount();
    for (CookAreaComponent* cooker : area->cookers())
        if (cooker != component) cooker->cookContent->checkAutoCook();
}

void MapCleanContent::onInGameUseBoosts(const std::vector<BoostType>& boosts) {
    restoreRowTimes();
    if (!wasJustUsed(BoostType::INSTANT_COOK, boosts) || currentPhaseId != 0) return;
    phaseTime = 0;
    area->view().onResetScorchPhase(*component);
}

CookCleanComponent::CookCleanComponent(MapSupplyArea& owner, std::shared_ptr<const BasicAreaConfig> cookConfig)
    : CookAreaComponent(owner, std::move(cookConfig), std::make_unique<MapCleanContent>()) {}

ActionList CookCleanComponent::getValidActions() const {
    ActionList actions = CookAreaComponent::getValidActions();
    if (needClean() && !cookContent->cooking) actions.push_back(AreaComponentAction::START_COOK);
    return actions;
}

}
