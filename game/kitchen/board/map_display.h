#pragma once
#include "game/kitchen/areas/area_display.h"
#include "game/prelude.h"

namespace zr {

class Map;

/// What shows a board. The board looks for one on its own object when it is built; without one it plays unseen.
class MapDisplay : public engine::Component {
public:
    /// For each open area, in board order. The area runs the view's `init`.
    virtual std::unique_ptr<AreaDisplay> createMapSupplyAreaView(MapSupplyArea&) {
        return std::make_unique<AreaDisplay>();
    }
    /// All open areas stand. Runs once for each start of a level, not for a restart.
    virtual void initMapDecorations(Map&) {}
    virtual void reset() {}                        ///< for a restart, after the views of the areas
    virtual void dispose(bool /*clearobject*/) {}  ///< after the views of the areas
};

}
