/*
 * Collects the renderers under the object into a list, then writes the stored layer name and order
 * to each entry that is still set.
 */
#include "game/shell/container/sort_layer_helper.h"

#include "engine/draw/renderer.h"

namespace zr {

void SortLayerHelperScript::onAwake() {
    if (!autoSet) return;
    AutoGetContent();
    ResetValue();
}
void SortLayerHelperScript::AutoGetContent() { renderers = object()->getAllInChildren<engine::Renderer>(); }
void SortLayerHelperScript::ResetValue() {
    for (const auto& renderer : renderers) {
        if (!renderer) continue;
        renderer->setSortingLayer(layerName);
        renderer->setSortingOrder(layerValue);
    }
}
void SortLayerHelperScript::LayerName(const std::string& name) {
    layerName = name;
    AutoGetContent();
    ResetValue();
}
// Does not gather again: renderers added since then keep their order until LayerName or
// AutoGetContent runs.
void SortLayerHelperScript::LayerValue(int value) {
    layerValue = value;
    ResetValue();
}

}
