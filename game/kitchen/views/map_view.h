#pragma once
#include "game/kitchen/board/map_display.h"
#include "game/kitchen/views/zr_area_view.h"
#include "game/kitchen/views/zr_map_decoration_view.h"

namespace zr {

struct ZRViewFactory {
    static std::unique_ptr<ZRAreaView> createMapSupplyAreaView(MapSupplyArea& area);  ///< not yet built
    static std::unique_ptr<ZRMapDecorationView> createMapDecorationView(Map& map, MapDecorationView::Config config,
                                                                        MapDecorationView::Binding bindConfig);
};

/// Beside a `Map` on its object, this makes the board seen: it gives each area a view and owns the decorations.
class MapView : public MapDisplay {
public:
    std::vector<std::unique_ptr<ZRMapDecorationView>> mapDecorationViews;

    std::unique_ptr<AreaDisplay> createMapSupplyAreaView(MapSupplyArea& area) override;
    void initMapDecorations(Map& map) override;
    void addMapDecorationView(const ZRMapDecorationView& view);
    void reset() override;
    void dispose(bool clearobject) override;
};

}
