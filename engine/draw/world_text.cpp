#include "engine/draw/world_text.h"

#include "engine/draw/draw_list.h"

namespace engine {

namespace {
constexpr float kUnit = 0.01f;  // of a text unit in the world
}

void WorldText::fields(Fields& f) {
    Renderer::fields(f);
    f("text", text_)("box", box)("font", style.font)("size", style.size)("minSize", style.minSize);
    f("align", style.align)("wrap", style.wrap)("spacing", style.spacing);
}

Rect WorldText::bounds() const { return worldBounds(*object(), {-box.x / 2, -box.y / 2, box.x, box.y}); }

void WorldText::draw(DrawList& list) {
    if (text_.empty()) return;
    TextStyle look = style;
    look.color = color();
    look.material = paintedWith();
    const Vec2 room = box / kUnit;
    layout_.update(text_, look, room);
    list.setSpace(list.space() * Matrix{{kUnit, 0, 0}, {0, kUnit, 0}, {0, 0, 1}, {}});
    layout_.draw(list, {-room.x / 2, -room.y / 2, room.x, room.y});
}

}
