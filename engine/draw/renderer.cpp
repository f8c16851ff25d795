#include "engine/draw/renderer.h"

#include "engine/draw/draw_list.h"

namespace engine {

void Drawable::fields(Fields& f) {
    Component::fields(f);
    f("color", color_)("material", material_);
}

Ref<Material> Drawable::material() {
    if (!own_) own_ = material_ ? std::make_shared<Material>(*material_) : std::make_shared<Material>();
    return own_.get();
}

void Drawable::setMaterial(const Ref<Material>& material) {
    material_ = material;
    own_.reset();
    onLooksChanged();
}

void Renderer::fields(Fields& f) {
    Drawable::fields(f);
    f("sortingLayer", sorting_.layer)("sortingOrder", sorting_.order);
}

Rect worldBounds(const Object& object, const Rect& local) {
    if (local.width <= 0 && local.height <= 0) return {};
    Vec2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
    for (const Vec2 corner : {Vec2(local.x, local.y), Vec2(local.right(), local.y), Vec2(local.x, local.top()),
                              Vec2(local.right(), local.top())}) {
        const Vec2 p = object.toWorld(Vec3(corner)).xy();
        low = {std::min(low.x, p.x), std::min(low.y, p.y)};
        high = {std::max(high.x, p.x), std::max(high.y, p.y)};
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

void SpriteRenderer::fields(Fields& f) {
    Renderer::fields(f);
    f("sprite", sprite_)("flipX", flipX)("flipY", flipY)("size", size);
}

Rect SpriteRenderer::area() const {
    if (!sprite_) return {};
    const Vec2 whole = size.x > 0 && size.y > 0 ? size : sprite_->size() / sprite_->pixelsPerUnit;
    Vec2 pivot = sprite_->pivot;
    if (flipX) pivot.x = 1 - pivot.x;
    if (flipY) pivot.y = 1 - pivot.y;
    return {-pivot.x * whole.x, -pivot.y * whole.y, whole.x, whole.y};
}

Rect SpriteRenderer::bounds() const { return worldBounds(*object(), area()); }

void SpriteRenderer::draw(DrawList& list) {
    if (!sprite_ || !sprite_->texture) return;
    const Rect at = area();
    if (size.x > 0 && sprite_->border != Border())
        return list.nineSlice(*sprite_, at, color(), 1 / sprite_->pixelsPerUnit);
    Rect uv = sprite_->uv();
    if (flipX) uv = {uv.right(), uv.y, -uv.width, uv.height};
    if (flipY) uv = {uv.x, uv.top(), uv.width, -uv.height};
    list.quad(sprite_->texture.get(), at, uv, color());
}

Rect Mesh::bounds() const {
    if (vertices.empty()) return {};
    Vec2 low = vertices[0].xy(), high = low;
    for (const Vec3 v : vertices) {
        low = {std::min(low.x, v.x), std::min(low.y, v.y)};
        high = {std::max(high.x, v.x), std::max(high.y, v.y)};
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

Rect MeshRenderer::bounds() const { return mesh ? worldBounds(*object(), mesh->bounds()) : Rect(); }

void MeshRenderer::draw(DrawList& list) {
    if (!mesh) return;
    std::vector<Vec2> uv = mesh->uv;
    for (Vec2& place : uv) place.y = 1 - place.y;
    std::vector<Color> colors = mesh->colors;
    if (colors.empty()) colors.emplace_back();
    for (Color& c : colors) c = c * color();
    for (size_t part = 0; part < mesh->parts.size(); ++part) {
        const Ref<Material> own = part < materials.size() ? materials[part] : paintedWith();
        list.setMaterial(own.get());
        const Ref<Texture> picture = own ? own->getTexture("_MainTex") : nullptr;
        list.triangles(picture.get(), mesh->vertices, uv, colors, mesh->parts[part]);
    }
}

}
