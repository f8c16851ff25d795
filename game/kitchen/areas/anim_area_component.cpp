/*
 * Decides which areas a worker serves and passes the start and end of its animation on to the
 * view.
 */
#include "game/kitchen/areas/anim_area_component.h"

#include "game/kitchen/areas/area_display.h"
#include "game/state/economy/boosts_man.h"

namespace zr {

AnimAreaComponent::AnimAreaComponent(MapSupplyArea& owner, std::shared_ptr<const BasicAreaConfig> animConfig)
    : BasicAreaComponent(owner, std::move(animConfig)) {}

bool AnimAreaComponent::canAcceptArea(const std::string& areaId) const {
    return std::ranges::find(row().supplyAreaIds, areaId) != row().supplyAreaIds.end();
}

void AnimAreaComponent::showAreaAnim(MapSupplyArea& served, float animTime) {
    // Under the instant cook boost nothing is shown; `stopAreaAnim` has no such test, so an
    // animation begun earlier can still be ended.
    if (!BoostManZRImp::isBoostInEffect(BoostType::INSTANT_COOK, NAN)) view().onShowAreaAnim(served, animTime);
}

void AnimAreaComponent::stopAreaAnim(MapSupplyArea& served) { view().onStopAreaAnim(served); }

}
