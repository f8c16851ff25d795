#pragma once
#include "engine/draw/renderer.h"
#include "engine/draw/text_layout.h"

namespace engine {

/// A text in the world, sorted like a sprite. 100 text units are one world unit.
class WorldText : public Renderer {
public:
    const std::string& text() const { return text_; }
    void setText(std::string text) { text_ = std::move(text); }
    TextStyle style;
    Vec2 box{4, 1};  ///< world units
    Rect bounds() const override;
    void draw(DrawList& list) override;
    void fields(Fields& f) override;

private:
    std::string text_;
    TextLayout layout_;
};

}
