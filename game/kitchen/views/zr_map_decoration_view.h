#pragma once
#include <optional>

#include "game/prelude.h"

namespace zr {

class Map;
class MapDecorationBindConfig;
class MapDecorationConfig;
class MapSupplyArea;
class ZRAreaView;

/// A piece of a kitchen that is no area. Without a binding it is always there and shows its first source.
class MapDecorationView : public engine::Tracked {
public:
    using Config = std::shared_ptr<const MapDecorationConfig>;
    using Binding = std::shared_ptr<const MapDecorationBindConfig>;

    MapDecorationView(Map& map, Config config, Binding bindConfig);
    virtual void bindView(Map& map) = 0;

protected:
    Ref<Map> _map;
    Config _config;
    Binding _bindConfig;
};

/// Chooses its picture once, by an upgrade, a boost, the level or the screen. One that is bound to clicks passes a tap
/// on to the first of its areas where a tap is of use.
class ZRMapDecorationView : public MapDecorationView {
public:
    ZRMapDecorationView(Map& map, Config config, Binding bindConfig);

    void bindView(Map& map) override;
    void reset();  ///< one that follows super cook chooses anew, as the cookers do
    ObjectRef getNode() const { return _node; }

private:
    void _initView();
    std::optional<int> chooseSource() const;  // nothing: it shows none
    const MapSupplyArea* findBoundArea() const;
    void _createDisplay(int index);
    void onTouch();
    Ref<ZRAreaView> _getCanClickArea(int areaId) const;

    ObjectRef _node, _clickNode;
};

}
