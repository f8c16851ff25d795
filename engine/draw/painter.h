#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <span>

#include "engine/core/math.h"
#include "engine/draw/texture.h"

namespace engine {

struct Vertex {
    Vec2 position;                            ///< design pixels, from the lower left corner
    Vec2 uv;                                  ///< 0 to 1, y from the top
    uint8_t color[4] = {255, 255, 255, 255};  ///< multiplied by alpha; alpha 0 with colour adds light
};

/// Puts triangles on the screen, in the order of the calls. The null painter counts and draws nothing.
class Painter {
public:
    struct Counts {
        int calls = 0, triangles = 0, textures = 0;  ///< `textures`: how often another one is used than before
    };
    virtual ~Painter() = default;
    virtual void begin(Color clear) = 0;
    /// Makes the texture's copy for the card now, not when it is first drawn.
    virtual void prepare(const Texture& /*texture*/) {}
    /// `clip` in design pixels. Without a texture the colour stands alone.
    virtual void draw(const Texture* texture, std::span<const Vertex> vertices, std::span<const int> indices,
                      const std::optional<Rect>& clip) = 0;
    virtual Pixels readBack() = 0;  ///< what was drawn since `begin`, without the bars beside it
    virtual void end() = 0;         ///< shows the frame
    Counts counts;                  ///< since `begin`
};

std::unique_ptr<Painter> makeNullPainter();

}
