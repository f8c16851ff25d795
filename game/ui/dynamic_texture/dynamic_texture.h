#pragma once
#include <memory>

#include "engine/draw/texture.h"
#include "game/prelude.h"

namespace TSLibraryVestaDynamicTexture {

/// One named picture of an atlas.
struct SpriteInfo {
    std::string name;
    engine::Rect rect;  ///< in the texture, in pixels
    engine::Border border;
    engine::Vec2 pivot{0.5f, 0.5f};
    int pixelsPerUnit = 100;
    int originWidth = 0, originHeight = 0;  ///< the size that a canvas image takes on demand
    float scaleRatio = 1;
    Ref<engine::Sprite> sprite;
    std::string m_SpriteID;
    int alignment = 0;
    bool isDirty = false;
    Ref<engine::Texture> texture;
    FIELDS(name, rect, border, pivot, pixelsPerUnit, originWidth, originHeight, scaleRatio, sprite, m_SpriteID,
           alignment, isDirty, texture)
};

/// The pictures of one texture by their names, a `*.dyn` file that the content tool writes. With a single entry it is
/// one trimmed picture, which may move the object that shows it.
class DynamicTexture : public engine::Asset {
public:
    using Sprites = std::vector<std::shared_ptr<SpriteInfo>>;

    float width = 0, height = 0;
    float originWidth = 0, originHeight = 0;  ///< before it was trimmed
    float texSizeScale = 0;                   ///< from these sizes to those on the screen
    engine::Vec2 offset;                      ///< of the trimmed picture's centre, in pixels
    Sprites spriteInfos;
    Ref<engine::Texture> texture;
    float pixelsPerUnit = 100;
    FIELDS_OF(Asset, width, height, originWidth, originHeight, texSizeScale, offset, spriteInfos, texture,
              pixelsPerUnit)

    engine::Vec2 currentSize() const { return {width, height}; }
    void currentSize(engine::Vec2 size) {
        width = size.x;
        height = size.y;
    }
    engine::Vec2 originSize() const { return {originWidth, originHeight}; }
    void originSize(engine::Vec2 size) {
        originWidth = size.x;
        originHeight = size.y;
    }

    bool IsTrimValid() const { return offset != engine::Vec2(); }
    engine::Vec2 GetCenterOffset(bool isTexOffset) const;

    int SpriteCount() const { return int(spriteInfos.size()); }
    const SpriteInfo& RectAt(int index) const;  ///< an empty entry outside the list
    bool Contains(std::string_view spriteName) const { return GetSpriteInfo(spriteName) != nullptr; }
    std::shared_ptr<SpriteInfo> GetSpriteInfo(std::string_view spriteName) const;  ///< none for an unknown name
    /// Entries whose name holds every word of `match`, without regard to case; all for an empty one.
    Sprites GetListOfSprites(std::string_view match) const;

    void Add(std::string spriteName, engine::Rect rect, const Ref<engine::Texture>& from);
    void Remove(std::string_view spriteName);  ///< the first one of this name
    void Remove(const SpriteInfo& entry) { Remove(std::string(entry.name)); }
    void Remove(const Sprites& entries);
};

}
