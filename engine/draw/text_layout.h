#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/draw/draw_list.h"
#include "engine/draw/font.h"
#include "engine/draw/material.h"

namespace engine {

enum class Align { TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight };
ENGINE_ENUM(Align, TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight)

/// All that decides how a text looks. `<size=80%>`, `<color=#RRGGBB>` and `<b>` inside it change a part, up to
/// `</size>`, `</color>` and `</b>`; other tags are shown as they stand.
struct TextStyle {
    Ref<Font> font;
    Ref<Material> material;
    float size = 36;
    float minSize = 0;  ///< above 0: the text shrinks down to this until it fits
    Color color;
    Align align = Align::Center;
    bool wrap = true;
    float spacing = 0;  ///< between lines, added to the font's
};

/// A text broken into lines and placed inside a box, ready to draw. Laid out once and kept until something changes.
class TextLayout {
public:
    void update(const std::string& text, const TextStyle& style, Vec2 box);  ///< does nothing when all is as before
    Vec2 size() const;                                                       ///< of the text itself
    std::vector<std::string> lines() const;                                  ///< the letters that each line shows
    bool cutsAWord() const;                                                  ///< one is longer than a line
    float fontSize() const;                                                  ///< after shrinking
    void draw(DrawList& list, const Rect& box) const;
    TextLayout();
    ~TextLayout();
    TextLayout(TextLayout&&) noexcept;

private:
    struct Impl;
    std::unique_ptr<Impl> impl_;
};

}
