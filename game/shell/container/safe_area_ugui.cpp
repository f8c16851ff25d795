/*
 * Keeps a panel inside the screen by turning a pixel area into anchors. Waking picks the object's
 * own rect as the panel and refreshes once. The refresh then runs in every frame and goes on to
 * the anchors only when the area differs from the last one.
 */
#include "game/shell/container/safe_area_ugui.h"

#include "engine/draw/screen.h"

namespace zr {

bool SafeAreaUGUI::IsIphoneXSeries() {
    const float width = float(engine::screen().width), height = float(engine::screen().height);
    return std::max(width, height) / std::min(width, height) > 1.8277777f;
}

void SafeAreaUGUI::onAwake() {
    if (object()->rect()) {
        Panel = object();
        Refresh();
        return;
    }
    engine::logError("Cannot apply safe area - no RectTransform found on ", name());
    engine::destroy(object());
}

void SafeAreaUGUI::Refresh() {
    if (!Panel) return;
    const float width = float(engine::screen().width), height = float(engine::screen().height);
    engine::Rect area{0, 0, width, height};
    // A screen of 1000 by 2000 has a ratio of 2, so the area is {0, 100, 1000, 1800} and the
    // anchors run from (0, 0.05) to (1, 0.95).
    if (IsIphoneXSeries())
        area = width > height ? engine::Rect{100, 0, width - 200, height} : engine::Rect{0, 100, width, height - 200};
    // The area is compared before the two switches change it, so LastSafeArea holds the full
    // inset.
    if (area == LastSafeArea) return;
    LastSafeArea = area;
    if (!ConformX) {
        area.x = 0;
        area.width = width;
    }
    if (!ConformY) {
        area.y = 0;
        area.height = height;
    }
    Panel->rect()->setAnchors({area.x / width, area.y / height},
                              {(area.x + area.width) / width, (area.y + area.height) / height});
    engine::logInfo(
        engine::format("New safe area applied to {0}: x={1}, y={2}, w={3}, h={4} on full extents w={5}, h={6}", name(),
                       area.x, area.y, area.width, area.height, width, height));
}

}
