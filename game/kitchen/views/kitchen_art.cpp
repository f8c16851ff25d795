#include "game/kitchen/views/kitchen_art.h"

#include "engine/draw/particles.h"
#include "engine/draw/skeleton.h"
#include "engine/draw/visible.h"
#include "engine/scene/template.h"
#include "game/config/config_man.h"
#include "game/foundation/util/game_util.h"
#include "game/kitchen/views/food_display_node.h"
#include "game/kitchen/views/progress_bar_controller.h"
#include "game/state/util.h"
#include "game/ui/dynamic_texture/dynamic_texture.h"

namespace zr {

namespace {

void prepare(const Ref<engine::Sprite>& sprite, const ObjectRef& page) {
    if (sprite && sprite->texture) engine::prepareToDraw(*sprite->texture, page);
}

void preparePicturesIn(const engine::Object& root, const ObjectRef& page) {
    for (const auto& renderer : root.getAllInChildren<engine::SpriteRenderer>(true)) prepare(renderer->sprite(), page);
    for (const auto& image : root.getAllInChildren<engine::Image>(true)) prepare(image->sprite(), page);
    for (const auto& particles : root.getAllInChildren<engine::ParticleSystem>(true))
        for (const auto& sprite : particles->sprites) prepare(sprite, page);
    for (const auto& skeleton : root.getAllInChildren<engine::Skeleton>(true)) {
        if (!skeleton->data()) continue;
        for (const auto& skin : skeleton->data()->skins)
            for (const auto& [name, picture] : skin.pictures) prepare(picture.sprite, page);
    }
}

void preloadTemplate(const std::string& path, const ObjectRef& page) {
    const auto source = engine::load<engine::Template>(path);
    if (!source) return;
    // Making a copy loads what the template refers to; below an inactive parent none of it wakes.
    const ObjectRef backstage = engine::create("preload");
    backstage->setActive(false);
    engine::instantiate(source, backstage);
    preparePicturesIn(*backstage, page);
    engine::destroy(backstage);
}

}

std::string KitchenArt::folder(const std::string& mapId) {
    return Util::getMapResourceRoot(ConfigMan::getInstance()->mapIslandMap.get(mapId), mapId);
}

std::string KitchenArt::prefabPath(const std::string& mapId, const std::string& file) {
    return folder(mapId) + PathConst::MAP_CCB_SUFFIX + file;
}

std::string KitchenArt::foodAtlas(const std::string& mapId) {
    return PathConst::GetCookingFoodAtlas(Util::toId(mapId));
}

std::string KitchenArt::spriteName(const std::string& image) {
    return engine::replaceAll(engine::replaceAll(image, "#", ""), ".png", "");
}

bool KitchenArt::showFood(const ObjectRef& object, const std::string& mapId, const std::string& image) {
    return GameUtil::SetDynImage(object, foodAtlas(mapId), spriteName(image), true);
}

void KitchenArt::preloadTemplates(const std::string& path, const ObjectRef& page) {
    for (const std::string& file : engine::resources().paths(path))
        if (file.ends_with(".prefab")) preloadTemplate(file, page);
}

void KitchenArt::preloadAtlas(const std::string& path, const ObjectRef& page) {
    const auto atlas = engine::load<TSLibraryVestaDynamicTexture::DynamicTexture>(path);
    if (atlas && atlas->texture) engine::prepareToDraw(*atlas->texture, page);
}

void KitchenArt::preload(const std::string& mapId, const ObjectRef& page) {
    preloadTemplates(prefabPath(mapId, ""), page);
    for (const char* path :
         {kEffectFolder, FoodDisplayNode::kTemplate, FoodDisplayNode::kIconTemplate, ProgressBarController::kTemplate})
        preloadTemplates(path, page);
    preloadAtlas(foodAtlas(mapId), page);
}

}
