#include "engine/draw/screen.h"

#include <algorithm>

namespace engine {

Vec2 Screen::designSize(float windowAspect) {
    constexpr double kTablet = 1.6777778;  // what is narrower counts as a tablet
    const double aspect = std::clamp(double(windowAspect), 4.0 / 3, 20.0 / 9);
    if (aspect >= kTablet) {
        double width = std::round(1080 * aspect);
        while (width / 1080 < kTablet) ++width;  // rounding must not turn a phone into a tablet, nor the reverse
        return {float(width), 1080};
    }
    double width = std::round(std::sqrt(1920 * 1080 * aspect));
    const double height = std::round(std::sqrt(1920 * 1080 / aspect));
    while (width / height >= kTablet) --width;
    return {float(width), float(height)};
}

void Screen::latch() {
    if (fixed_ || windowWidth < 1 || windowHeight < 1) return;
    const Vec2 size = designSize(float(windowWidth) / float(windowHeight));
    width = int(size.x);
    height = int(size.y);
    safeArea = {0, 0, size.x, size.y};
}

void Screen::set(int newWidth, int newHeight) {
    fixed_ = true;
    width = newWidth;
    height = newHeight;
    safeArea = {0, 0, float(width), float(height)};
}

Rect Screen::picture() const {
    const float scale = std::min(float(windowWidth) / float(width), float(windowHeight) / float(height));
    const Vec2 size{float(width) * scale, float(height) * scale};
    return {(float(windowWidth) - size.x) / 2, (float(windowHeight) - size.y) / 2, size.x, size.y};
}

Vec2 Screen::fromWindow(Vec2 pixel) const {
    const Rect shown = picture();
    return {(pixel.x - shown.x) * float(width) / shown.width,
            float(height) - (pixel.y - shown.y) * float(height) / shown.height};
}

}
