#include "engine/draw/sorting.h"

#include "engine/core/log.h"

namespace engine {

namespace {
const EnumNames& layerNames() { return enumNames(static_cast<const SortingLayer*>(nullptr)); }
}

std::string_view Sorting::layerName() const { return layerNames().nameOf(int(layer)); }

bool Sorting::setLayer(std::string_view name) {
    const std::optional<int> found = layerNames().valueOf(name);
    if (found)
        layer = SortingLayer(*found);
    else
        logError("there is no sorting layer \"", name, "\"");
    return found.has_value();
}

}
