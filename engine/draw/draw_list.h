#pragma once
#include <optional>
#include <span>
#include <vector>

#include "engine/draw/painter.h"

namespace engine {

class Material;

/// Collects the triangles of one frame in drawing order. Renderers and graphics write into it in their own space;
/// space, clip, alpha and material are set for each of them before it draws.
class DrawList {
public:
    /// From here on positions lead through `toScreen` (world units or canvas units to design pixels).
    void setSpace(const Matrix& toScreen) { space_ = toScreen; }
    const Matrix& space() const { return space_; }
    /// World units to design pixels, for what is not placed by its object alone.
    void setView(const Matrix& worldToScreen) { view_ = worldToScreen; }
    const Matrix& view() const { return view_; }
    void setClip(const std::optional<Rect>& screen) { clip_ = screen; }  ///< only the part inside is seen
    void setAlpha(float alpha) { alpha_ = alpha; }                       ///< of the groups above
    void setMaterial(const Material* material);  ///< fills, masks and light work on all that follows

    /// Three indices a triangle. Texture coordinates: 0 to 1, y from the top.
    void triangles(const Texture* texture, std::span<const Vec3> points, std::span<const Vec2> uv,
                   std::span<const Color> colors, std::span<const int> indices, bool additive = false);
    void quad(const Texture* texture, const Rect& at, const Rect& uv, Color color, bool additive = false);
    /// `pixelScale`: how many units a pixel of the borders takes.
    void nineSlice(const Sprite& sprite, const Rect& at, Color color, float pixelScale = 1);

    void clear();
    void paint(Painter& painter) const;

private:
    struct Batch {
        const Texture* texture;
        std::optional<Rect> clip;
        int firstVertex, vertexCount, firstIndex, indexCount;
    };
    using Bytes = std::array<uint8_t, 4>;
    Bytes colorOf(Color color, bool additive) const;
    Rect filled(const Rect& whole) const;  // the part that a fill material shows
    void piece(const Texture* texture, Rect at, Rect uv, const Rect& shown, Bytes color);
    bool isOutside(Vec2 low, Vec2 high) const;
    Batch& batch(const Texture* texture, size_t moreVertices);
    void maskedTriangles(std::span<const Vec3> points, std::span<const Vec2> uv, std::span<const Color> colors,
                         std::span<const int> indices);

    Matrix space_, view_;
    std::optional<Rect> clip_;
    float alpha_ = 1;
    const Material* material_ = nullptr;
    std::vector<Vertex> vertices_;
    std::vector<int> indices_;
    std::vector<Batch> batches_;
};

/// Draws the whole world once: every canvas and every renderer, sorted.
void drawWorld(Painter& painter);

}
