#include "game/kitchen/views/map_view.h"

#include "game/config/map_data_config.h"
#include "game/kitchen/board/map.h"

namespace zr {

namespace {

bool isPresent(const MapDecorationBindConfig& binding, const Map& map) {
    const auto isOpen = [&](int areaId) { return map.findAreaById(areaId) != nullptr; };
    switch (binding.limitType) {
        case MapDecorationLimitType::LevelBeyond: return map.getMapMaxLevelId() >= binding.limitValue;
        case MapDecorationLimitType::LevelBehind: return map.getMapMaxLevelId() < binding.limitValue;
        case MapDecorationLimitType::BindArea:
        case MapDecorationLimitType::BindAreaWithZOrder: return isOpen(binding.limitValue);
        case MapDecorationLimitType::BindAreaInverse:
            return !isOpen(binding.limitValue) &&
                   (binding.bindType != MapDecorationBindType::LevelBeyond || isOpen(binding.bindAreaVisible));
        default: return true;
    }
}

}

std::unique_ptr<ZRAreaView> ZRViewFactory::createMapSupplyAreaView(MapSupplyArea& area) {
    return std::make_unique<ZRAreaView>(area);
}

std::unique_ptr<ZRMapDecorationView> ZRViewFactory::createMapDecorationView(Map& map, MapDecorationView::Config config,
                                                                            MapDecorationView::Binding bindConfig) {
    return std::make_unique<ZRMapDecorationView>(map, std::move(config), std::move(bindConfig));
}

std::unique_ptr<AreaDisplay> MapView::createMapSupplyAreaView(MapSupplyArea& area) {
    return ZRViewFactory::createMapSupplyAreaView(area);
}

void MapView::initMapDecorations(Map& map) {
    dispose(true);
    for (const auto& decoration : map.mapConfig->decorationList) {
        const auto binding = map.mapDataConfig->getMapDecorationBindConfig(decoration->decorationId);
        if (binding && !isPresent(*binding, map)) continue;
        auto view = ZRViewFactory::createMapDecorationView(map, decoration, binding);
        view->bindView(map);
        mapDecorationViews.push_back(std::move(view));
    }
}

void MapView::addMapDecorationView(const ZRMapDecorationView& view) {
    const ObjectRef parent = engine::find("DecorationParent");
    if (!parent) return;
    view.getNode()->setParent(parent, false);
    view.getNode()->setLocalScale(1);
}

void MapView::reset() {
    for (const auto& view : mapDecorationViews) view->reset();
}

void MapView::dispose(bool clearobject) {
    for (const auto& view : std::exchange(mapDecorationViews, {}))
        if (clearobject && view->getNode()) engine::destroy(view->getNode());
}

}
