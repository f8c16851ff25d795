#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/ordered_map.h"
#include "engine/data/asset.h"

namespace engine {

class Object;

struct Pixels {  ///< four bytes a pixel (red, green, blue, alpha), rows from the top, colours multiplied by alpha
    int width = 0, height = 0;
    std::vector<uint8_t> bytes;

    Pixels() = default;
    Pixels(int width, int height) : width(width), height(height), bytes(size_t(width) * size_t(height) * 4) {}
    uint8_t* at(int x, int y) { return &bytes[(size_t(y) * size_t(width) + size_t(x)) * 4]; }
    const uint8_t* at(int x, int y) const { return const_cast<Pixels*>(this)->at(x, y); }
    Pixels scaledTo(int width, int height) const;  ///< each new pixel is the mean of those it covers
};

std::optional<Pixels> decodePicture(std::string_view pngOrJpeg);  ///< nothing when it is neither, or damaged
std::optional<Pixels> measurePng(const std::string& file);        ///< its size, without pixels
std::string encodePng(const Pixels& pixels);
bool writePng(const std::string& path, const Pixels& pixels);

/// A picture: a packaged file, or made from PNG or JPEG bytes. The painter keeps its own copy for the graphics card.
class Texture : public Asset {
public:
    static std::unique_ptr<Texture> decode(std::string_view pngOrJpeg);  ///< nothing when it is neither
    static std::unique_ptr<Texture> of(Pixels pixels);

    int width() const { return width_; }
    int height() const { return height_; }
    const Pixels& pixels() const;  ///< read again from its file when they were dropped
    void setPixels(Pixels pixels);
    void write(int x, int y, const Pixels& part);  ///< changes only this area
    void dropPixels() const;                       ///< only what its file can give back
    void dropUnused() override;
    void takeOver(Asset& fresh) override;
    int version() const { return version_; }  ///< grows with each change of content

    // The painter's: its copy, the area that changed since it was made, the frame that showed it last
    mutable std::shared_ptr<void> onCard;
    mutable Rect changed;
    mutable int64_t shown = 0;
    mutable Ref<Object> preparedFor;  ///< a page that may show it at any time

private:
    int width_ = 0, height_ = 0, version_ = 0;
    mutable Pixels pixels_;
};

/// A part of a texture, drawn at its own size: 100 pixels are one world unit, one pixel is one canvas unit. A packaged
/// picture is also a sprite of all its pixels.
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
    void onLoaded() override;
    FIELDS_OF(Asset, texture, rect, border, pivot, pixelsPerUnit)
};

/// The sprites of one packed picture, an `*.atlas` file that the content tool writes; a sprite is loaded as
/// "path#name", all of them through the atlas:
///
///     {"texture": "ui/icon.png", "sprites": {"coin": {"rect": [x, y, width, height], "border": [l, b, r, t],
///                                                     "pivot": [x, y]}}}
class Atlas : public Asset {
public:
    Ref<Texture> texture;
    Ref<Sprite> find(std::string_view name) const;
    std::vector<std::string> names() const { return sprites.keys(); }
    OrderedMap<std::string, std::shared_ptr<Sprite>> sprites;
    void takeOver(Asset& fresh) override;  ///< sprites that are in use stay and show the new picture
};

class Resources;
void addPictureReaders(Resources& resources);

}
