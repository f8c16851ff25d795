#pragma once
#include "game/prelude.h"

namespace zr {

/// A part of the island that has its looks only while it is near the view.
struct IDynamicAsset {
    virtual ~IDynamicAsset() = default;
    virtual void LoadDynamicAsset() = 0;
    virtual void UnLoadDynamicAsset() = 0;
};

constexpr float kSceneryMargin = 1000;  ///< pixels beside the screen in which pictures, figures and effects are alive

/// Whether the middle of the main page's view lies within half a screen plus `margin` of the point `x` of `space`,
/// sideways. One unit of that space is `pixelsPerUnit` pixels.
bool isNearView(const engine::Object& space, float x, float margin, float pixelsPerUnit = 1);

}
