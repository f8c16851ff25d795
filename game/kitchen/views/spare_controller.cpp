/*
 * Counts the spare slots that hold a food and shows as many portion pictures.
 */
#include "game/kitchen/views/spare_controller.h"

#include "game/kitchen/areas/basic_area_component.h"
#include "game/kitchen/areas/map_supply_area.h"

namespace zr {

int SpareController::countFilled(const MapSupplyArea& area) {
    const auto isFilled = [](const BasicAreaComponent* slot) { return slot->currentOutput() > 0; };
    return int(std::ranges::count_if(area.getComponentsOfType(AreaComponentType::SPARE), isFilled));
}

void SpareController::show(const MapSupplyArea& area) {
    const int filled = countFilled(area);
    // With two slots filled, portions 0 and 1 show and the rest are hidden; empty entries are
    // skipped.
    for (int i = 0; i < std::ssize(portions); ++i)
        if (portions[i]) portions[i]->setActive(i < filled);
}

}
