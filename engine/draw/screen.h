#pragma once
#include "engine/core/math.h"

namespace engine {

/// What the game computes with is the *design* screen: its size follows from the window's shape alone (16:9 is 1920 ×
/// 1080), and it is latched when a page scene loads. All pixel quantities (touches, safe area, camera) are in these.
class Screen {
public:
    int width = 1920, height = 1080;
    Rect safeArea{0, 0, 1920, 1080};
    float dpi = 0;                               ///< 0: unknown
    int windowWidth = 1280, windowHeight = 720;  ///< the true size, for drawing and device reports only

    float aspect() const { return float(width) / float(height); }
    /// The design size of a window's shape, from 4:3 to 20:9; beyond these there are bars.
    static Vec2 designSize(float windowAspect);
    void latch();                     ///< takes the window's present shape over
    void set(int width, int height);  ///< tests: any size, whatever the window's is

    /// The window pixels that show the design screen, y from the top: all of them, or less between two bars.
    Rect picture() const;
    Vec2 fromWindow(Vec2 pixel) const;

private:
    bool fixed_ = false;
};

Screen& screen();

}
