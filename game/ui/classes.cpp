#include "engine/data/registry.h"
#include "game/game.h"
#include "game/ui/dynamic_texture_holder.h"

namespace zr {

void registerUi(engine::Registry& r) {
    using namespace TSLibraryVestaDynamicTexture;
    r.add<DynamicTexture, engine::Asset>("DynamicTexture");
    r.add<DynamicTextureSettingAsset, engine::Asset>("DynamicTextureSettingAsset");
    r.add<DynamicTextureHolder, engine::Component>("DynamicTextureHolder");
}

}
