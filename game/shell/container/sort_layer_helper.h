/*
 * Declares a component that stores a sorting layer and order and writes them to a gathered list of
 * renderers, by itself or on request.
 */
#pragma once
#include "game/prelude.h"

namespace engine {
class Renderer;
}

namespace zr {

/// Gives all renderers below it one sorting layer and order.
class SortLayerHelperScript : public engine::Component {
public:
    bool autoSet = false;
    std::string layerName;
    int layerValue = 0;
    FIELDS_OF(engine::Component, autoSet, layerName, layerValue)

    void AutoGetContent();
    void ResetValue();
    void LayerName(const std::string& name);
    void LayerValue(int value);

protected:
    void onAwake() override;
    // A second pass, for renderers that appeared after waking.
    void onFirstFrame() override { onAwake(); }

private:
    std::vector<Ref<engine::Renderer>> renderers;
};

}
