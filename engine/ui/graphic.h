#pragma once
#include "engine/draw/renderer.h"
#include "engine/draw/text_layout.h"
#include "engine/ui/canvas.h"

namespace engine {

/// Something drawn on a canvas, in the frame of its object.
class Graphic : public Drawable {
public:
    bool raycast = true;                    ///< can be hit by pointers
    virtual void draw(DrawList& list) = 0;  ///< in the object's own space
    Ref<Canvas> canvas() const { return getInParents<Canvas>(true); }
    FIELDS_OF(Drawable, raycast)

protected:
    Rect frame() const { return object()->rect() ? object()->rect()->rect() : Rect(); }
};

/// A component beside a graphic that decides for itself whether a screen point hits it.
class RaycastFilter {
public:
    virtual ~RaycastFilter() = default;
    virtual bool isHit(Vec2 screen, const Ref<Camera>& camera) const = 0;
};

class Image : public Graphic {
public:
    enum class Type { Simple, Sliced, Filled };
    enum class Fill { Horizontal, Vertical, Radial };  ///< from the left, from the bottom, clockwise from the top
    Type type = Type::Simple;                          ///< authored as `mode`: `type` names the component
    Fill fill = Fill::Horizontal;
    bool fillReversed = false;  ///< from the other side
    bool preserveAspect = false;
    float borderScale = 1;  ///< size of a nine-slice border

    Ref<Sprite> sprite() const { return sprite_; }
    virtual void setSprite(const Ref<Sprite>& sprite) { sprite_ = sprite; }  ///< none: a plain colour
    float fillAmount() const { return fillAmount_; }
    void setFillAmount(float amount) { fillAmount_ = std::clamp(amount, 0.f, 1.f); }
    void setNativeSize();
    void draw(DrawList& list) override;
    void fields(Fields& f) override;  ///< also `sprite` and `fillAmount`

private:
    void drawRadial(DrawList& list, const Rect& at) const;
    Ref<Sprite> sprite_;
    float fillAmount_ = 1;
};
ENGINE_ENUM(Image::Type, Simple, Sliced, Filled)
ENGINE_ENUM(Image::Fill, Horizontal, Vertical, Radial)

/// Shows a whole texture.
class RawImage : public Graphic {
public:
    Ref<Texture> texture;
    Rect uv{0, 0, 1, 1};  ///< the part of it, y from the top
    void draw(DrawList& list) override;
    FIELDS_OF(Graphic, texture, uv)
};

class Text : public Graphic {
public:
    const std::string& text() const { return text_; }
    virtual void setText(std::string text) { text_ = std::move(text); }
    Ref<Font> font() const { return style_.font; }
    void setFont(const Ref<Font>& font) { style_.font = font; }
    float size() const { return style_.size; }
    void setSize(float size) { style_.size = size; }
    TextStyle style() const;  ///< with the colour and the material that every drawable has
    void setStyle(const TextStyle& style);

    Vec2 preferredSize(float room) const;  ///< of the text as it is now, in this width; 0: without a limit
    void draw(DrawList& list) override;
    /// text, font, size, minSize, align, wrap, spacing; `material` and `color` as any drawable
    void fields(Fields& f) override;

private:
    TextStyle style_;
    std::string text_;
    TextLayout layout_;
    mutable TextLayout measured_, measuredFree_;
};

/// A shape of its own: fills corners and triangles when it is marked, and when its colour or frame changed. What its
/// material says is read at each drawing.
class CustomGraphic : public Graphic {
public:
    struct Shape {
        struct Corner {
            Vec2 position;
            Color color;
            Vec2 uv;  ///< 0 to 1 from the lower left corner of the texture
        };
        std::vector<Corner> corners;
        std::vector<int> triangles;
    };
    void markShape() { marked_ = true; }
    virtual Ref<Texture> texture() const { return nullptr; }
    void draw(DrawList& list) override;

protected:
    virtual void fill(Shape& shape) = 0;
    void onLooksChanged() override { markShape(); }

private:
    Shape shape_;
    Rect filledFor_;
    bool marked_ = true;
};

}
