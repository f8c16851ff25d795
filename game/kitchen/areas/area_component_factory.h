#pragma once
#include "game/kitchen/areas/basic_area_component.h"

namespace zr {

class AreaComponentFactory {
public:
    /// The component for one row; null for a row of no known type.
    static std::unique_ptr<BasicAreaComponent> create(MapSupplyArea& area,
                                                      const std::shared_ptr<const BasicAreaConfig>& areaConfig);

private:
    static std::unique_ptr<BasicAreaComponent> _createCookComponent(
        MapSupplyArea& area, const std::shared_ptr<const BasicAreaConfig>& areaConfig);
};

}
