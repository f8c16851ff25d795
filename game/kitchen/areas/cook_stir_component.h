#pragma once
#include "game/kitchen/areas/cook_area_component.h"

namespace zr {

/// A phase timer with a stir phase between done and burnt.
class MapStirContent : public MapCookContent {
public:
    static constexpr int STIR_PHASE_INDEX = 1;  ///< the phase that leads to the stirring

    MapStirContent();
    bool needStir() const { return currentPhaseId == START_SCORCH_PHASE_ID; }

    void takeOutput(bool isThrow) override;
    std::vector<int> getAllOutputsByPhase(int phaseId) const override;
    std::vector<std::string> getPhaseInputs(int phaseId) const override;
};

/// A cooker that offers nothing but `STIR` in its stir phase.
class CookStirComponent : public CookAreaComponent {
public:
    CookStirComponent(MapSupplyArea& area, std::shared_ptr<const BasicAreaConfig> cookConfig);

    MapStirContent& stirContent() const { return static_cast<MapStirContent&>(*cookContent); }
    ActionList getValidActions() const override;
};

}
