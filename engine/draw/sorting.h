#pragma once
#include <span>
#include <string_view>

#include "engine/data/fields.h"

namespace engine {

/// The place of a sorting layer in the list that the game's `Setup` names, back to front.
enum class SortingLayer { Default };
const EnumNames& enumNames(const SortingLayer*);
void setSortingLayers(std::span<const std::string_view> names);  ///< those in front of "Default"; they must outlive it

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
