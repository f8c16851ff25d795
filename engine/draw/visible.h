#pragma once
#include <optional>
#include <vector>

#include "engine/core/math.h"

namespace engine {

class Canvas;
class Graphic;
class Object;
class Renderer;
class Texture;

/// One thing on the screen: a renderer of the world or a graphic of a canvas.
struct Seen {
    Renderer* renderer = nullptr;  // one of these two
    Graphic* graphic = nullptr;
    Canvas* canvas = nullptr;  ///< the nearest above a graphic
    bool overlay = false;      ///< on an overlay canvas: above everything, also without a camera
    std::optional<Rect> clip;  ///< of the viewports above, in design pixels
    float alpha = 1;           ///< of the groups above
};

/// Everything that is active now, back to front, whether on the screen or beside it: the one order of drawing.
/// Pointers ask the same list from its end. Good until the next call.
const std::vector<Seen>& seenThings();

/// Puts a picture on the graphics card, so that the first frame that shows it takes no longer than the next ones. There
/// it stays as long as the page lives, shown or not.
void prepareToDraw(const Texture& texture, const Ref<Object>& page);
bool isDrawn();  ///< whether a painter shows the frames; without one no picture is worth decoding

}
