#pragma once
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/draw/font.h"
#include "engine/draw/texture.h"

struct FT_FaceRec_;
struct FT_LibraryRec_;
struct hb_font_t;

/// The letters behind all texts: open font files, and their pictures at the sizes in which they are drawn.
namespace engine {

/// One face of an open font file. Measures are shares of the text size.
struct FontFace {
    FT_FaceRec_* outlines = nullptr;
    hb_font_t* shaper = nullptr;
    float unitsPerEm = 1000, capHeight = 0.7f;
    bool has(char32_t letter) const;
};

struct GlyphKey {
    const FontFace* face = nullptr;
    uint32_t glyph = 0;
    int size = 0;     ///< 64ths of a pixel
    int outline = 0;  ///< the same, to each side
    int blur = 0;     ///< pixels
    bool bold = false;
    bool operator==(const GlyphKey&) const = default;
};

struct GlyphPicture {
    const Texture* texture = nullptr;  ///< none: a blank
    Rect uv;
    Rect place;  ///< pixels from the pen's position, y upwards
};

class Glyphs {
public:
    Glyphs();
    ~Glyphs();
    /// The face of a font and those that help out, best first. Never empty, unless the machine has no font at all.
    const std::vector<const FontFace*>& facesOf(const Ref<Font>& font);
    /// Drawn on first use. Pictures are good until `generation` changes, at the earliest with the next frame.
    const GlyphPicture& picture(const GlyphKey& key);
    int generation() const { return generation_; }

private:
    struct Hash {
        size_t operator()(const GlyphKey& key) const;
    };
    struct Page {
        std::unique_ptr<Texture> texture;
        int x = 1, y = 1, rowHeight = 0;
    };
    const FontFace* open(const std::string& file, int index);
    GlyphPicture draw(const GlyphKey& key);
    GlyphPicture store(int width, int height, const std::vector<uint8_t>& shades, Vec2 lowerLeft);

    FT_LibraryRec_* library_ = nullptr;
    std::unordered_map<std::string, std::unique_ptr<FontFace>> files_;
    std::unordered_map<std::string, std::vector<const FontFace*>> byFont_;
    std::unordered_map<GlyphKey, GlyphPicture, Hash> pictures_;
    std::vector<Page> pages_;
    int generation_ = 1;
};

Glyphs& glyphs();

}
