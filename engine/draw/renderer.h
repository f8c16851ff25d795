#pragma once
#include "engine/draw/material.h"
#include "engine/draw/sorting.h"
#include "engine/scene/component.h"

namespace engine {

class DrawList;

/// Anything with a colour: canvas graphics and world renderers.
class Drawable : public Component {
public:
    Color color() const { return color_; }
    void setColor(Color color) {
        if (color_ == color) return;
        color_ = color;
        onLooksChanged();
    }
    void setAlpha(float alpha) { setColor(color_.withAlpha(alpha)); }
    Ref<Material> sharedMaterial() const { return material_; }
    Ref<Material> material();  ///< an own copy, made on first use; without a shared one it starts plain
    void setMaterial(const Ref<Material>& material);
    Ref<Material> paintedWith() const { return own_ ? Ref<Material>(own_.get()) : material_; }
    void fields(Fields& f) override;

protected:
    virtual void onLooksChanged() {}

private:
    Color color_;
    Ref<Material> material_;
    std::shared_ptr<Material> own_;
};

/// What stands in the world and sorts by itself: sprites, meshes, particles, skeletons, world texts. Canvas graphics
/// are none.
class Renderer : public Drawable {
public:
    const Sorting& sorting() const { return sorting_; }
    std::string_view sortingLayer() const { return sorting_.layerName(); }
    int sortingOrder() const { return sorting_.order; }
    bool setSortingLayer(std::string_view name) { return sorting_.setLayer(name); }
    void setSortingOrder(int order) { sorting_.order = order; }
    virtual Rect bounds() const { return {}; }  ///< in the world; empty when nothing is shown
    virtual void draw(DrawList& list) = 0;      ///< in the object's own space
    void fields(Fields& f) override;

private:
    Sorting sorting_;
};

class SpriteRenderer : public Renderer {
public:
    Ref<Sprite> sprite() const { return sprite_; }
    void setSprite(const Ref<Sprite>& sprite) { sprite_ = sprite; }
    bool flipX = false, flipY = false;
    Vec2 size;  ///< world units for a stretched nine-slice picture; 0: the sprite's own size
    Rect bounds() const override;
    void draw(DrawList& list) override;
    void fields(Fields& f) override;

private:
    Rect area() const;  // around the pivot, in the object's space
    Ref<Sprite> sprite_;
};

/// A shape made by code: triangles in one or several parts, each part with its own material.
class Mesh : public Asset {
public:
    std::vector<Vec3> vertices, normals;
    std::vector<Vec2> uv;                 ///< 0 to 1 from the lower left corner
    std::vector<Color> colors;            ///< none: white
    std::vector<std::vector<int>> parts;  ///< three indices a triangle
    Rect bounds() const;
};

class MeshRenderer : public Renderer {
public:
    Ref<Mesh> mesh;
    std::vector<Ref<Material>> materials;  ///< the picture of a part is its `_MainTex`
    Rect bounds() const override;
    void draw(DrawList& list) override;
    FIELDS_OF(Renderer, materials)
};

/// The box around the corners of `local`, in the world.
Rect worldBounds(const Object& object, const Rect& local);

}
