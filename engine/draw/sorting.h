#pragma once
#include <string_view>

namespace engine {

/// The sorting layers, back to front. Everything visible is drawn by layer, then order, then depth (smaller z in
/// front), then place in the tree (later in front).
inline constexpr std::string_view kSortingLayers[] = {
    "Default",         "Game",     "GameUI",   "EffectLayer", "CustomerFood", "FlyFood",  "AnchorUI", "PopupUI",
    "PopupUINewGuide", "PopupUI1", "PopupUI2", "PopupUI3",    "PopupUI4",     "PopupUI5", "Loading",  "Watermark"};

int sortingLayer(std::string_view name);  ///< -1 for an unknown one

/// A place in the order of drawing. An unknown layer name is an error line and changes nothing.
struct Sorting {
    int layer = 0;
    int order = 0;
    std::string_view layerName() const { return kSortingLayers[layer]; }
    bool setLayer(std::string_view name);
    bool operator==(const Sorting&) const = default;
    auto operator<=>(const Sorting&) const = default;
};

}
