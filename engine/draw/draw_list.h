#pragma once
#include <span>
#include <vector>

#include "engine/draw/painter.h"

namespace engine {

class Material;

/// Collects the triangles of one frame in drawing order. Renderers and graphics write into it in their own space.
class DrawList {
public:
    /// From here on positions lead through `toScreen` (world units or canvas units to design pixels).
    void setSpace(const Matrix& toScreen) { space_ = toScreen; }
    void pushClip(const Rect& screen);
    void popClip();
    void setAlpha(float alpha) { alpha_ = alpha; }  ///< of the groups above

    void triangles(const Texture* texture, std::span<const Vec3> points, std::span<const Vec2> uv,
                   std::span<const Color> colors, std::span<const int> indices, bool additive = false);
    void quad(const Texture* texture, const Rect& at, const Rect& uv, Color color, bool additive = false);
    void nineSlice(const Sprite& sprite, const Rect& at, Color color, float pixelScale = 1);

    void clear();
    void paint(Painter& painter) const;

private:
    struct Batch {
        const Texture* texture;
        Rect clip;
        int firstIndex, indexCount;
    };
    Matrix space_;
    float alpha_ = 1;
    std::vector<Rect> clips_;
    std::vector<Vertex> vertices_;
    std::vector<int> indices_;
    std::vector<Batch> batches_;
};

/// Draws the whole world once: every canvas and every renderer, sorted.
void drawWorld(Painter& painter);

}
