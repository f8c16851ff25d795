/*
 * Keeps the list of named sprites that belong to one dynamic texture, and finds, adds and removes
 * entries in it. Entries are shared pointers, so one that a caller still holds outlives its
 * removal. Names are not checked for duplicates: lookup and removal by name both take the first
 * match.
 */
#include "game/ui/dynamic_texture/dynamic_texture.h"

#include "engine/core/text.h"

namespace TSLibraryVestaDynamicTexture {

using engine::Vec2;

// With isTexOffset the first sprite is centred in the full size. For width 100, a cut of 60 and
// scale 1, x grows by (100 - 60) * 0.5 = 20; y shrinks in the same way. Without sprites the result
// is zero, not `offset`.
Vec2 DynamicTexture::GetCenterOffset(bool isTexOffset) const {
    if (!isTexOffset) return offset;
    if (spriteInfos.empty()) return {};
    const engine::Rect& cut = spriteInfos[0]->rect;
    return {offset.x + (width - cut.width) * texSizeScale * 0.5f,
            offset.y - (height - cut.height) * texSizeScale * 0.5f};
}

const SpriteInfo& DynamicTexture::RectAt(int index) const {
    // One shared empty entry answers for an index out of range, so the reference is valid even
    // then.
    static const SpriteInfo empty;
    return index >= 0 && index < SpriteCount() ? *spriteInfos[size_t(index)] : empty;
}

std::shared_ptr<SpriteInfo> DynamicTexture::GetSpriteInfo(std::string_view spriteName) const {
    const auto found = std::ranges::find(spriteInfos, spriteName, [](const auto& info) { return info->name; });
    return found == spriteInfos.end() ? nullptr : *found;
}

// Ignores case and the order of words: "btn red" finds "Red_Btn_01". An empty search returns the
// whole list, nameless entries included.
DynamicTexture::Sprites DynamicTexture::GetListOfSprites(std::string_view match) const {
    if (match.empty()) return spriteInfos;
    const std::vector<std::string> words = engine::split(engine::lower(match), " ");
    Sprites found;
    for (const auto& info : spriteInfos) {
        const std::string name = engine::lower(info->name);
        if (!name.empty() &&
            std::ranges::all_of(words, [&](const std::string& w) { return name.find(w) != std::string::npos; }))
            found.push_back(info);
    }
    return found;
}

void DynamicTexture::Add(std::string spriteName, engine::Rect rect, const Ref<engine::Texture>& from) {
    spriteInfos.push_back(std::make_shared<SpriteInfo>(SpriteInfo{.name = std::move(spriteName),
                                                                  .rect = rect,
                                                                  .originWidth = from ? from->width() : 0,
                                                                  .originHeight = from ? from->height() : 0,
                                                                  .texture = from}));
}

void DynamicTexture::Remove(std::string_view spriteName) {
    const auto found = std::ranges::find(spriteInfos, spriteName, [](const auto& info) { return info->name; });
    if (found != spriteInfos.end()) spriteInfos.erase(found);
}

void DynamicTexture::Remove(const Sprites& entries) {
    for (const auto& entry : Sprites(entries)) Remove(*entry);  // a copy: the list may be our own
}

}
