#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/ordered_map.h"
#include "engine/data/asset.h"

namespace engine {

struct Pixels {  ///< four bytes a pixel (red, green, blue, alpha), rows from the top, colours multiplied by alpha
    int width = 0, height = 0;
    std::vector<uint8_t> bytes;
};

/// A picture: a packaged file, or made from PNG or JPEG bytes. The painter keeps its own copy for the graphics card.
class Texture : public Asset {
public:
    static std::unique_ptr<Texture> decode(std::string_view pngOrJpeg);  ///< nothing when it is neither
    static std::unique_ptr<Texture> of(Pixels pixels);

    int width() const { return width_; }
    int height() const { return height_; }
    const Pixels& pixels() const;  ///< read again from its file when they were dropped
    void setPixels(Pixels pixels);
    void dropPixels();
    int version() const { return version_; }  ///< grows with each change of content

    mutable std::shared_ptr<void> onCard;  ///< the painter's

private:
    int width_ = 0, height_ = 0, version_ = 0;
    mutable Pixels pixels_;
};

bool writePng(const std::string& path, const Pixels& pixels);
std::string encodePng(const Pixels& pixels);

/// A part of a texture, drawn at its own size: 100 pixels are one world unit, one pixel is one canvas unit.
class Sprite : public Asset {
public:
    Ref<Texture> texture;
    Rect rect;      ///< in pixels, y from the top
    Border border;  ///< edges that a nine-slice picture does not stretch
    Vec2 pivot{0.5f, 0.5f};
    float pixelsPerUnit = 100;

    Vec2 size() const { return rect.size(); }
    Rect uv() const;  ///< 0 to 1, y from the top
    static std::unique_ptr<Sprite> whole(const Ref<Texture>& texture);
    FIELDS_OF(Asset, texture, rect, border, pivot, pixelsPerUnit)
};

/// The sprites of one packed picture, an `*.atlas` file that the content tool writes; a sprite is loaded as
/// "path#name", all of them through the atlas.
class Atlas : public Asset {
public:
    Ref<Texture> texture;
    const Sprite* find(std::string_view name) const;
    std::vector<std::string> names() const;
    OrderedMap<std::string, std::shared_ptr<Sprite>> sprites;
};

}
