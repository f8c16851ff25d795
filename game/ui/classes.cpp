#include "engine/data/registry.h"
#include "game/game.h"
#include "game/ui/dynamic_texture.h"

namespace zr {

void registerUi(engine::Registry& r) {
    r.add<TSLibraryVestaDynamicTexture::DynamicTexture, engine::Asset>("DynamicTexture");
}

}
