/*
 * Helpers that read tables or load assets: localized texts, instances of templates, pictures from
 * an atlas and the picture of a coin reward. Assets are fetched with ResourcesManager::TryLoad,
 * and a failed load becomes a null object or false for the caller to check.
 */
#include "game/foundation/util/game_util.h"

#include "engine/ui/graphic.h"
#include "game/config/rewards.h"
#include "game/config/tables/general.h"
#include "game/foundation/util/extensions.h"
#include "game/shell/resources_manager.h"
#include "game/ui/dynamic_texture/dynamic_texture_holder.h"

namespace zr {

std::string GameUtil::GetLocalText(const std::string& key) {
    // A row with an empty text gives an empty result without a log entry; only a missing row is
    // logged. GetLocalizationStr differs in that it falls back to the key.
    if (const auto* row = LocaleTemplateByte::Tem({key})) return Extensions::DealString(row->text);
    engine::logError("需要解决的配置表错误Key: ", key);
    return "";
}

ObjectRef GameUtil::InstantiateDump(const std::string& path, const ObjectRef& parent) {
    // Tested ahead of the load, so nothing is loaded for a missing parent.
    if (!parent) return nullptr;
    const auto prefab = ResourcesManager::TryLoad<engine::Template>(path);
    if (!prefab) return nullptr;
    const auto copy = engine::instantiate(prefab, parent);
    copy->setActive(true);
    return copy;
}

ObjectRef GameUtil::InstantiateDump(const std::string& path) {
    const auto prefab = ResourcesManager::TryLoad<engine::Template>(path);
    return prefab ? engine::instantiate(prefab) : nullptr;
}

bool GameUtil::SetDynImage(const ObjectRef& go, const std::string& path, const std::string& spriteName, bool,
                           bool isSetNativeSize) {
    using namespace TSLibraryVestaDynamicTexture;
    if (!go || path.empty() || spriteName.empty()) return false;
    // The holder is added before the atlas is known, so it stays on the object even if the load
    // fails and the answer is false.
    const auto holder = go->getOrAdd<DynamicTextureHolder>();
    const auto atlas = ResourcesManager::TryLoad<DynamicTexture>(path);
    if (!atlas) return false;
    holder->dynamicTextureAsset(atlas);
    holder->spriteName(spriteName);
    // Comes last, once atlas and sprite name are set. An object without an Image skips this step
    // and still counts as a success.
    if (const auto image = isSetNativeSize ? go->get<engine::Image>() : nullptr) image->setNativeSize();
    return true;
}

std::pair<std::string, std::string> GameUtil::GetCoinReward(int island, int boostid) {
    const RewardCfg reward(engine::toText(boostid));
    // Puts the island in place of "{0}": "coin_{0}" on island 3 becomes "coin_3".
    auto ofIsland = [&](const std::string& text) { return engine::replaceAll(text, "{0}", engine::toText(island)); };
    return {ofIsland(reward.imagePath), ofIsland(reward.image)};
}

}
