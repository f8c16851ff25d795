/*
 * Collects a frame's shapes as vertices and indices in screen space and hands them to a painter in
 * the order they were added. Quads and nine-slices go through `piece`, which cuts, culls and
 * appends; free shapes go through `triangles`. The current space, clip, alpha and material are
 * state that applies to what is added afterwards. `batch` joins neighbouring shapes of the same
 * texture and clip into one draw.
 */
#include "engine/draw/draw_list.h"

#include "engine/draw/material.h"
#include "engine/draw/screen.h"

namespace engine {

void DrawList::clear() {
    // Clearing a vector keeps its memory, so refilling the list needs few new allocations.
    vertices_.clear();
    indices_.clear();
    batches_.clear();
    clip_.reset();
    alpha_ = 1;
    material_ = nullptr;
}

void DrawList::setMaterial(const Material* material) {
    const bool matters = material && material->kind != Material::Kind::Plain && material->kind != Material::Kind::Font;
    // Plain and font materials count as none. The material is not owned and has to live as long as
    // it is set.
    material_ = matters ? material : nullptr;
}

void DrawList::paint(Painter& painter) const {
    // Each batch holds at least one vertex and one index, so taking the address of its first ones
    // is valid.
    for (const Batch& b : batches_)
        painter.draw(b.texture, {&vertices_[size_t(b.firstVertex)], size_t(b.vertexCount)},
                     {&indices_[size_t(b.firstIndex)], size_t(b.indexCount)}, b.clip);
}

DrawList::Bytes DrawList::colorOf(Color color, bool additive) const {
    const float alpha = std::clamp(color.a, 0.f, 1.f) * alpha_;
    auto byte = [](float part) { return uint8_t(std::clamp(part, 0.f, 1.f) * 255 + 0.5f); };
    additive = additive || (material_ && material_->kind == Material::Kind::Additive);
    // Colours are premultiplied by alpha: red at alpha 0.5 becomes 128, 0, 0, 128. Additive
    // colours get alpha 0, so that a premultiplied blend keeps all of what lies behind and adds to
    // it.
    return {byte(color.r * alpha), byte(color.g * alpha), byte(color.b * alpha), additive ? uint8_t(0) : byte(alpha)};
}

bool DrawList::isOutside(Vec2 low, Vec2 high) const {
    const Rect seen = clip_.value_or(Rect(0, 0, float(screen().width), float(screen().height)));
    // A shape that only touches the edge counts as outside.
    return low.x >= seen.right() || low.y >= seen.top() || high.x <= seen.x || high.y <= seen.y;
}

// Only the last batch can grow, which keeps the order of drawing. The reference holds until the
// next call, as a new batch may move the others.
DrawList::Batch& DrawList::batch(const Texture* texture, size_t moreVertices) {
    // Indices count from their batch's first vertex, so that a painter can take each batch for itself.
    if (batches_.empty() || batches_.back().texture != texture || batches_.back().clip != clip_)
        batches_.push_back({texture, clip_, int(vertices_.size()), 0, int(indices_.size()), 0});
    // Counted in advance: the caller has to append exactly this many vertices.
    batches_.back().vertexCount += int(moreVertices);
    return batches_.back();
}

Rect DrawList::filled(const Rect& whole) const {
    if (!material_ || material_->kind != Material::Kind::Fill) return whole;
    // The visible share starts at the left, or at the bottom when vertical: 0.25 of a width of 200
    // shows the first 50.
    const float share = std::clamp(material_->getFloat("_FillAmount", 1), 0.f, 1.f);
    if (material_->getFloat("_Vertical") > 0) return {whole.x, whole.y, whole.width, whole.height * share};
    return {whole.x, whole.y, whole.width * share, whole.height};
}

void DrawList::quad(const Texture* texture, const Rect& at, const Rect& uv, Color color, bool additive) {
    piece(texture, at, uv, filled(at), colorOf(color, additive));
}

void DrawList::piece(const Texture* texture, Rect at, Rect uv, const Rect& shown, Bytes color) {
    if (at.right() > shown.right() || at.top() > shown.top()) {  // fills cut at the right or at the top
        const float x = std::min(1.f, (shown.right() - at.x) / at.width);
        const float y = std::min(1.f, (shown.top() - at.y) / at.height);
        if (x <= 0 || y <= 0) return;
        // The picture's v runs downwards while y runs up, so cutting the top moves the start of v.
        // With 40 of 100 shown, a v range of 0 to 1 becomes 0.6 to 1.
        uv = {uv.x, uv.y + uv.height * (1 - y), uv.width * x, uv.height * y};
        at = {at.x, at.y, at.width * x, at.height * y};
    }
    // Tests all four bytes, because an additive colour has alpha 0 and is still visible.
    if ((color[0] | color[1] | color[2] | color[3]) == 0) return;
    // From the edges alone, so that neighbours with a common edge meet without a gap.
    const Vec2 points[4] = {space_.point({at.x, at.y}).xy(), space_.point({at.right(), at.y}).xy(),
                            space_.point({at.right(), at.top()}).xy(), space_.point({at.x, at.top()}).xy()};
    // The space may rotate the quad, so the test against the visible area uses the box around its
    // four corners.
    Vec2 low = points[0], high = points[0];
    for (const Vec2 p : points) {
        low = {std::min(low.x, p.x), std::min(low.y, p.y)};
        high = {std::max(high.x, p.x), std::max(high.y, p.y)};
    }
    if (isOutside(low, high)) return;
    Batch& b = batch(texture, 4);
    // Taken before the vertices are appended; afterwards it would point behind them.
    const int first = int(vertices_.size()) - b.firstVertex;
    const float left = uv.x, right = uv.right(), top = uv.y, bottom = uv.y + uv.height;
    const Vec2 places[4] = {{left, bottom}, {right, bottom}, {right, top}, {left, top}};
    for (int i = 0; i < 4; ++i) vertices_.push_back({points[i], places[i], {color[0], color[1], color[2], color[3]}});
    // Two triangles that share the diagonal from corner 0 to corner 2.
    for (const int i : {0, 1, 2, 0, 2, 3}) indices_.push_back(first + i);
    b.indexCount += 6;
}

void DrawList::nineSlice(const Sprite& sprite, const Rect& at, Color color, float pixelScale) {
    // The cut is taken from the whole area, so a fill runs across all nine parts instead of
    // cutting each by itself.
    const Rect uv = sprite.uv(), shown = filled(at);
    const Bytes bytes = colorOf(color, false);
    const Border& b = sprite.border;
    auto squeeze = [&](float room, float a, float c) {  // a picture smaller than its two borders
        // Two borders of 30 in a room of 40 at scale 1 get 40 / 60, so each is 20 wide and the
        // middle has nothing left.
        return (a + c) * pixelScale > room && a + c > 0 ? room / (a + c) : pixelScale;
    };
    const float sx = squeeze(at.width, b.left, b.right), sy = squeeze(at.height, b.bottom, b.top);
    const float widths[3] = {b.left * sx, at.width - (b.left + b.right) * sx, b.right * sx};
    const float heights[3] = {b.bottom * sy, at.height - (b.bottom + b.top) * sy, b.top * sy};
    float x[4] = {at.x}, y[4] = {at.y};
    for (int i = 0; i < 3; ++i) {  // each part begins exactly where the one before it ends
        x[i + 1] = x[i] + widths[i];
        y[i + 1] = y[i] + heights[i];
    }
    // The share of the texture that one sprite pixel covers; the limit of 1 prevents a division by
    // zero.
    const float w = uv.width / std::max(1.f, sprite.rect.width), h = uv.height / std::max(1.f, sprite.rect.height);
    // Borders on the picture keep their full size even when squeezed on the screen, so they shrink
    // rather than lose a part.
    const float u[4] = {uv.x, uv.x + b.left * w, uv.right() - b.right * w, uv.right()};
    const float v[4] = {uv.top(), uv.top() - b.bottom * h, uv.y + b.top * h, uv.y};  // from the bottom up
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 3; ++column) {
            const Rect part{x[column], y[row], widths[column], heights[row]};
            if (part.width <= 0 || part.height <= 0) continue;
            // `v` falls from row to row, so the next entry is the upper edge, where a uv rectangle
            // starts.
            piece(sprite.texture.get(), part, {u[column], v[row + 1], u[column + 1] - u[column], v[row] - v[row + 1]},
                  shown, bytes);
        }
}

void DrawList::triangles(const Texture* texture, std::span<const Vec3> points, std::span<const Vec2> uv,
                         std::span<const Color> colors, std::span<const int> indices, bool additive) {
    if (points.empty() || indices.empty()) return;
    if (material_ && material_->kind == Material::Kind::Mask) return maskedTriangles(points, uv, colors, indices);
    // Checked before anything is appended, so a bad index leaves the list as it was.
    if (std::ranges::any_of(indices, [&](int i) { return i < 0 || size_t(i) >= points.size(); }))
        throw std::out_of_range("a triangle names a corner that does not exist");
    Batch& b = batch(texture, points.size());
    const int first = int(vertices_.size()) - b.firstVertex;
    for (size_t i = 0; i < points.size(); ++i) {
        // With fewer colours than points the last one serves for the rest, so a single colour
        // paints the whole shape.
        const Bytes c = colorOf(colors.empty() ? Color() : colors[std::min(i, colors.size() - 1)], additive);
        vertices_.push_back({space_.point(points[i]).xy(), i < uv.size() ? uv[i] : Vec2(), {c[0], c[1], c[2], c[3]}});
    }
    for (const int i : indices) indices_.push_back(first + i);
    b.indexCount += int(indices.size());
}

/// What lies inside the visible area shows the shape's picture, all around it the colour alone.
void DrawList::maskedTriangles(std::span<const Vec3> points, std::span<const Vec2> uv, std::span<const Color> colors,
                               std::span<const int> indices) {
    // Without the material the two calls below take the ordinary way instead of coming back here.
    const Material* mask = std::exchange(material_, nullptr);
    const Vec4 a = mask->getVector("_VisibleMin"), c = mask->getVector("_VisibleMax");
    const float slack = 0.01f;  // the corners of the opening were computed the same way, but for rounding
    auto isInside = [&](int i) {
        const Vec3 p = points[size_t(i)];
        return p.x >= std::min(a.x, c.x) - slack && p.x <= std::max(a.x, c.x) + slack &&
               p.y >= std::min(a.y, c.y) - slack && p.y <= std::max(a.y, c.y) + slack;
    };
    std::vector<int> inside, outside;
    for (size_t i = 0; i + 2 < indices.size(); i += 3) {
        const auto corners = indices.subspan(i, 3);
        // A triangle needs all three corners inside to show the picture; one that crosses the edge
        // gets the colour alone.
        auto& part = std::ranges::all_of(corners, isInside) ? inside : outside;
        part.insert(part.end(), corners.begin(), corners.end());
    }
    // An empty half returns at once. Otherwise both halves append all points, since the indices
    // refer to the full set.
    triangles(nullptr, points, uv, colors, outside);
    triangles(mask->getTexture("_BaseMap").get(), points, uv, colors, inside);
    material_ = mask;
}

}
