/*
 * Turns the graphics of a canvas into calls on a draw list: pictures, raw textures, text and
 * shapes filled by subclasses. Each draw takes frame(), the object's own rectangle, as its place.
 * Places count y upwards while texture coordinates count it from the top, so partial pictures and
 * custom shapes turn y round on the way. Text and custom shapes keep their last layout or shape
 * between draws.
 */
#include "engine/ui/graphic.h"

#include <numbers>

namespace engine {

namespace {

/// Corners with places and texture coordinates, collected for one call of the list.
struct Corners {
    std::vector<Vec3> points;
    std::vector<Vec2> uv;
    std::vector<Color> colors;
    void add(Vec2 point, Vec2 at, Color color) {
        points.emplace_back(point);
        uv.push_back(at);
        colors.push_back(color);
    }
};

/// The part of a rectangle between two shares of its size.
Rect part(const Rect& r, Vec2 from, Vec2 to) {
    const Vec2 size = r.size() * (to - from);
    const Vec2 corner = r.position() + r.size() * from;
    return {corner.x, corner.y, size.x, size.y};
}

}

// --- Image

void Image::setNativeSize() {
    // A sprite 64 wide with 50 pixelsPerUnit becomes 128 wide. The layout step computes a
    // picture's need with the same formula.
    if (sprite_ && object()->rect()) object()->rect()->setSize(sprite_->size() * 100 / sprite_->pixelsPerUnit);
}

void Image::draw(DrawList& list) {
    Rect at = frame();
    const Texture* texture = sprite_ ? sprite_->texture.get() : nullptr;
    const Rect uv = sprite_ ? sprite_->uv() : Rect{0, 0, 1, 1};
    if (preserveAspect && sprite_ && sprite_->rect.width > 0 && sprite_->rect.height > 0) {
        // The smaller ratio fits both ways: a 200x100 sprite in a 100x100 frame gets scale 0.5 and
        // becomes 100x50, centred with 25 free above and below.
        const float scale = std::min(at.width / sprite_->rect.width, at.height / sprite_->rect.height);
        const Vec2 size = sprite_->size() * scale, corner = at.center() - size / 2;
        at = {corner.x, corner.y, size.x, size.y};
    }
    if (type == Type::Sliced && sprite_) {
        list.nineSlice(*sprite_, at, color(), borderScale);
    } else if (type != Type::Filled || fillAmount_ >= 1) {
        list.quad(texture, at, uv, color());
    } else if (fillAmount_ > 0 && fill == Fill::Radial) {
        drawRadial(list, at);
    } else if (fillAmount_ > 0) {
        const bool across = fill == Fill::Horizontal;
        Vec2 from, to{1, 1};
        // Only one end moves: 0.3 across runs from 0 to 0.3, and reversed from 0.7 to 1.
        float& end = across ? to.x : to.y;
        float& begin = across ? from.x : from.y;
        (fillReversed ? begin : end) = fillReversed ? 1 - fillAmount_ : fillAmount_;
        // The lowest quarter of the frame, shares 0 to 0.25, needs texture shares 0.75 to 1, hence
        // the swapped and inverted y.
        list.quad(texture, part(at, from, to), part(uv, {from.x, 1 - to.y}, {to.x, 1 - from.y}), color());
    }
}

void Image::drawRadial(DrawList& list, const Rect& at) const {
    const Texture* texture = sprite_ ? sprite_->texture.get() : nullptr;
    const Rect uv = sprite_ ? sprite_->uv() : Rect{0, 0, 1, 1};
    Corners corners;
    auto add = [&](Vec2 share) {  // from the lower left corner
        corners.add(at.position() + at.size() * share, uv.position() + uv.size() * Vec2(share.x, 1 - share.y), color());
    };
    auto onEdge = [&](float turn) {  // 0 at the top, clockwise
        const float angle = turn * 2 * std::numbers::pi_v<float> * (fillReversed ? -1.f : 1.f);
        const Vec2 way{std::sin(angle), std::cos(angle)};
        // Dividing by the larger component pushes the direction out to the square's edge: an
        // eighth turn lands on (1, 1), not on a circle.
        return Vec2(0.5f, 0.5f) + way * (0.5f / std::max(std::abs(way.x), std::abs(way.y)));
    };
    add({0.5f, 0.5f});
    add(onEdge(0));
    // Corners passed on the way become points, or the fan would cut them off. Half a turn gives
    // centre, top, two corners and the bottom: five points, three triangles.
    for (const float corner : {0.125f, 0.375f, 0.625f, 0.875f})
        if (corner < fillAmount_) add(onEdge(corner));
    add(onEdge(fillAmount_));
    std::vector<int> triangles;
    for (int i = 1; i + 1 < int(corners.points.size()); ++i) triangles.insert(triangles.end(), {0, i, i + 1});
    list.triangles(texture, corners.points, corners.uv, corners.colors, triangles);
}

void Image::fields(Fields& f) {
    Graphic::fields(f);
    f("sprite", sprite_)("mode", type)("fill", fill)("fillAmount", fillAmount_)("fillReversed", fillReversed);
    f("preserveAspect", preserveAspect)("borderScale", borderScale);
}

void RawImage::draw(DrawList& list) { list.quad(texture.get(), frame(), uv, color()); }

// --- Text

TextStyle Text::style() const {
    TextStyle style = style_;
    style.color = color();
    style.material = paintedWith();
    return style;
}
void Text::setStyle(const TextStyle& style) {
    style_ = style;
    // Colour and material live in the drawable; style() reads them from there, so a later setColor
    // wins over the style given here.
    setColor(style.color);
    setMaterial(style.material);
}
Vec2 Text::preferredSize(float room) const {
    TextStyle style = this->style();
    style.minSize = 0;
    style.wrap &= room > 0;
    // The two kinds of question have a layout each, so asking for the free width does not
    // overwrite the result for a limited one.
    TextLayout& measured = room > 0 ? measured_ : measuredFree_;
    measured.update(text_, style, {room, 1e6f});
    return measured.size();
}
void Text::draw(DrawList& list) {
    if (text_.empty()) return;
    const Rect box = frame();
    layout_.update(text_, style(), box.size());
    layout_.draw(list, box);
}
void Text::fields(Fields& f) {
    Graphic::fields(f);
    f("text", text_)("font", style_.font)("size", style_.size)("minSize", style_.minSize);
    f("align", style_.align)("wrap", style_.wrap)("spacing", style_.spacing);
}

// --- CustomGraphic

void CustomGraphic::draw(DrawList& list) {
    const Rect now = frame();
    // The mark is cleared before fill() runs, so a markShape() from inside it counts for the next
    // draw.
    if (std::exchange(marked_, false) || now != filledFor_) {
        filledFor_ = now;
        shape_ = {};
        fill(shape_);
    }
    Corners corners;
    for (const Shape::Corner& c : shape_.corners) corners.add(c.position, {c.uv.x, 1 - c.uv.y}, c.color);
    const Ref<Texture> texture = this->texture();
    list.triangles(texture.get(), corners.points, corners.uv, corners.colors, shape_.triangles);
}

}
