/*
 * Turns a config row into its component, first by `type` and, for cookers, by `cookType`. The new
 * component shares ownership of the row and belongs to the caller.
 */
#include "game/kitchen/areas/area_component_factory.h"

#include "game/kitchen/areas/anim_area_component.h"
#include "game/kitchen/areas/cook_clean_component.h"
#include "game/kitchen/areas/cook_stir_component.h"
#include "game/kitchen/areas/dish_area_component.h"
#include "game/kitchen/areas/spare_area_component.h"
#include "game/kitchen/areas/tray_area_component.h"

namespace zr {

std::unique_ptr<BasicAreaComponent> AreaComponentFactory::create(
    MapSupplyArea& area, const std::shared_ptr<const BasicAreaConfig>& areaConfig) {
    // `type` has to agree with the row's real class, since components such as `AnimAreaComponent`
    // cast `config` to it without a check.
    switch (areaConfig->type) {
        case AreaComponentType::COOK: return _createCookComponent(area, areaConfig);
        case AreaComponentType::DISH: return std::make_unique<DishAreaComponent>(area, areaConfig);
        case AreaComponentType::TRAY: return std::make_unique<TrayAreaComponent>(area, areaConfig);
        case AreaComponentType::ANIM: return std::make_unique<AnimAreaComponent>(area, areaConfig);
        case AreaComponentType::SPARE: return std::make_unique<SpareAreaComponent>(area, areaConfig);
        // `NONE` ends here, so a caller has to test for null.
        default: return nullptr;
    }
}

std::unique_ptr<BasicAreaComponent> AreaComponentFactory::_createCookComponent(
    MapSupplyArea& area, const std::shared_ptr<const BasicAreaConfig>& areaConfig) {
    // `cookType` is a plain int: 2 gives a stirring cooker, 1 a cleaning one, and 0 or an unlisted
    // number such as 7 the ordinary one.
    switch (CookSubType(areaConfig->cookType)) {
        case CookSubType::STIR: return std::make_unique<CookStirComponent>(area, areaConfig);
        case CookSubType::CLEAN: return std::make_unique<CookCleanComponent>(area, areaConfig);
        default: return std::make_unique<CookAreaComponent>(area, areaConfig);
    }
}

}
