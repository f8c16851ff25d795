#include "game/ui/widgets/sprite_atlas_uv.h"

#include "engine/draw/renderer.h"
#include "engine/ui/graphic.h"

namespace zr {

void SpriteAtlasUV2SpriteUV::onAwake() {
    const auto tell = [](const auto& shown) {
        if (!shown->sprite()) return;
        const engine::Rect uv = shown->sprite()->uv();  // from the top
        shown->material()->setVector(UvRect, {uv.x, 1 - uv.top(), uv.width, uv.height});
    };
    if (const auto picture = get<engine::SpriteRenderer>())
        tell(picture);
    else if (const auto image = get<engine::Image>())
        tell(image);
}

}
