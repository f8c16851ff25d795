#pragma once
#include "game/prelude.h"

namespace zr {

/// A part of the island that has its looks only while it is near the view.
struct IDynamicAsset {
    virtual ~IDynamicAsset() = default;
    virtual void LoadDynamicAsset() = 0;
    virtual void UnLoadDynamicAsset() = 0;
};

/// Whether the middle of the main page's view lies within half a screen plus `margin` of the object, sideways. Measured
/// in the object's own space, in which one unit is `pixelsPerUnit` pixels.
bool isNearView(const engine::Object& object, float margin, float pixelsPerUnit = 1);

}
