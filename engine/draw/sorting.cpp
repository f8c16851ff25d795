#include "engine/draw/sorting.h"

#include "engine/core/faults.h"
#include "engine/core/log.h"

namespace engine {

namespace {
EnumNames& layerNames() {
    static EnumNames names{{{"Default", 0}}};
    return names;
}
}

const EnumNames& enumNames(const SortingLayer*) { return layerNames(); }

void setSortingLayers(std::span<const std::string_view> names) {
    auto& items = layerNames().items;
    items.resize(1);
    for (const std::string_view name : names) items.push_back({name, int(items.size())});
}

std::string_view Sorting::layerName() const { return layerNames().nameOf(int(layer)); }

bool Sorting::setLayer(std::string_view name) {
    const std::optional<int> found = layerNames().valueOf(name);
    if (found)
        layer = SortingLayer(*found);
    else
        logFault("there is no sorting layer \"", name, "\"");
    return found.has_value();
}

}
