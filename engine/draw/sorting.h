#pragma once
#include <string_view>

#include "engine/data/fields.h"

namespace engine {

/// The sorting layers, back to front.
enum class SortingLayer {
    Default,
    Game,
    GameUI,
    EffectLayer,
    CustomerFood,
    FlyFood,
    AnchorUI,
    PopupUI,
    PopupUINewGuide,
    PopupUI1,
    PopupUI2,
    PopupUI3,
    PopupUI4,
    PopupUI5,
    Loading,
    Watermark
};
ENGINE_ENUM(SortingLayer, Default, Game, GameUI, EffectLayer, CustomerFood, FlyFood, AnchorUI, PopupUI, PopupUINewGuide,
            PopupUI1, PopupUI2, PopupUI3, PopupUI4, PopupUI5, Loading, Watermark)

/// A place in the order of drawing. Everything visible is drawn by layer, then order, then depth (smaller z in front),
/// then place in the tree (later in front).
struct Sorting {
    SortingLayer layer = SortingLayer::Default;
    int order = 0;
    std::string_view layerName() const;
    bool setLayer(std::string_view name);  ///< an unknown name is an error line and changes nothing
    auto operator<=>(const Sorting&) const = default;
};

}
