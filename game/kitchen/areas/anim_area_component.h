#pragma once
#include "game/kitchen/areas/basic_area_component.h"

namespace zr {

/// A worker who is seen at the cookers of other areas while they cook. No food passes through it.
class AnimAreaComponent : public BasicAreaComponent {
public:
    AnimAreaComponent(MapSupplyArea& area, std::shared_ptr<const BasicAreaConfig> animConfig);

    const AnimComponentConfig& row() const { return static_cast<const AnimComponentConfig&>(*config); }

    bool canAcceptArea(const std::string& areaId) const;
    void showAreaAnim(MapSupplyArea& served, float animTime);
    void stopAreaAnim(MapSupplyArea& served) override;

    bool canAcceptFood(int) const override { return false; }
    bool acceptFood(int, BasicAreaComponent*) override { return false; }
};

}
