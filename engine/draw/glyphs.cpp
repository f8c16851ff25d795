#include "engine/draw/glyphs.h"

#include <ft2build.h>
#include <hb-ot.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H

#include "engine/core/faults.h"
#include "engine/core/log.h"
#include "engine/core/static.h"
#include "engine/data/files.h"
#include "engine/data/resources.h"
#include "engine/scene/scenes.h"

namespace engine {

namespace {
constexpr int kPage = 1024, kMostPages = 6;

/// For texts without a font, and for letters that no packaged font has. Only developers ever see these.
constexpr const char* kSystemFonts[] = {"/usr/share/fonts/truetype/dejavu/DejaVuSans-Bold.ttf",
                                        "/usr/share/fonts/opentype/noto/NotoSansCJK-Bold.ttc"};

void blur(std::vector<uint8_t>& shades, int width, int height, int radius) {
    // Two passes of a mean over the neighbours, first along rows, then along columns.
    auto pass = [&](int count, int length, int step, int next) {
        std::vector<uint8_t> line(static_cast<size_t>(length));
        for (int i = 0; i < count; ++i) {
            uint8_t* from = &shades[size_t(i * next)];
            int sum = 0;
            for (int x = -radius; x < length; ++x) {
                if (x + radius < length) sum += from[(x + radius) * step];
                if (x - radius - 1 >= 0) sum -= from[(x - radius - 1) * step];
                if (x >= 0) line[size_t(x)] = uint8_t(sum / (2 * radius + 1));
            }
            for (int x = 0; x < length; ++x) from[x * step] = line[size_t(x)];
        }
    };
    for (int twice = 0; twice < 2; ++twice) {
        pass(height, width, 1, width);
        pass(width, height, width, 1);
    }
}
}

void Font::onLoaded() {
    if (file.empty()) file = path();  // the outline file itself
}

void addFontReader(Resources& all) {
    all.addReader(typeInfo<Font>(), {".ttf", ".otf", ".ttc"},
                  [](const std::string&) { return std::make_unique<Font>(); });
}

Glyphs& glyphs() {
    static Static<std::unique_ptr<Glyphs>> all([] { return std::make_unique<Glyphs>(); });
    return **all;
}

bool FontFace::has(char32_t letter) const { return FT_Get_Char_Index(outlines, letter) != 0; }

size_t Glyphs::Hash::operator()(const GlyphKey& key) const {
    size_t hash = reinterpret_cast<size_t>(key.face);
    for (const int part : {int(key.glyph), key.size, key.outline, key.blur, int(key.bold)})
        hash = hash * 1099511628211ull + size_t(part);
    return hash ^ (hash >> 32);
}

Glyphs::Glyphs() { FT_Init_FreeType(&library_); }
Glyphs::~Glyphs() {
    for (auto& [file, face] : files_) {
        if (!face) continue;
        hb_font_destroy(face->shaper);
        FT_Done_Face(face->outlines);
    }
    FT_Done_FreeType(library_);
}

const FontFace* Glyphs::open(const std::string& file, int index) {
    const std::string key = concat(file, "#", index);
    if (const auto known = files_.find(key); known != files_.end()) return known->second.get();
    std::unique_ptr<FontFace>& face = files_[key];
    FT_Face outlines = nullptr;
    if (!files::exists(file) || FT_New_Face(library_, file.c_str(), index, &outlines)) return nullptr;
    if (!FT_IS_SCALABLE(outlines)) {
        FT_Done_Face(outlines);
        return nullptr;
    }
    face = std::make_unique<FontFace>();
    face->outlines = outlines;
    face->unitsPerEm = float(outlines->units_per_EM);
    hb_blob_t* bytes = hb_blob_create_from_file(file.c_str());
    hb_face_t* tables = hb_face_create(bytes, unsigned(index));
    face->shaper = hb_font_create(tables);  // works in font units, so that a layout fits every size
    hb_position_t height = 0;
    if (hb_ot_metrics_get_position(face->shaper, HB_OT_METRICS_TAG_CAP_HEIGHT, &height) && height > 0)
        face->capHeight = float(height) / face->unitsPerEm;
    hb_face_destroy(tables);
    hb_blob_destroy(bytes);
    return face.get();
}

const std::vector<const FontFace*>& Glyphs::facesOf(const Ref<Font>& font) {
    const std::string key = font ? concat(font->path(), "|", font->file, "|", font->face) : "";
    if (const auto known = byFont_.find(key); known != byFont_.end()) return known->second;
    std::vector<const FontFace*>& faces = byFont_[key];
    auto add = [&](const Font& from) {
        const std::string file = resources().find(from.file, typeInfo<Asset>());
        const FontFace* face = open(file.empty() ? from.file : file, from.face);
        if (face)
            faces.push_back(face);
        else
            logFault(from.path(), ": there is no font file \"", from.file, "\", or it has no face ", from.face);
    };
    if (font) {
        add(*font);
        for (const std::string& path : font->fallbacks) {
            if (const Ref<Font> other = resources().load<Font>(path))
                add(*other);
            else
                logFault(font->path(), ": there is no font \"", path, "\"");
        }
    }
    for (const char* file : kSystemFonts)
        if (const FontFace* face = open(file, 0)) faces.push_back(face);
    return faces;
}

const GlyphPicture& Glyphs::picture(const GlyphKey& key) {
    if (const auto known = pictures_.find(key); known != pictures_.end()) return known->second;
    GlyphPicture made = draw(key);  // may begin anew with empty pages
    return pictures_[key] = made;
}

GlyphPicture Glyphs::draw(const GlyphKey& key) {
    FT_Face face = key.face->outlines;
    if (FT_Set_Char_Size(face, key.size, key.size, 72, 72) ||
        FT_Load_Glyph(face, key.glyph, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP))
        return {};
    if (key.bold) FT_Outline_Embolden(&face->glyph->outline, key.size / 24);
    FT_Glyph glyph = nullptr;
    if (FT_Get_Glyph(face->glyph, &glyph)) return {};
    if (key.outline > 0) {
        FT_Stroker stroker = nullptr;
        FT_Stroker_New(library_, &stroker);
        FT_Stroker_Set(stroker, key.outline, FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
        FT_Glyph_StrokeBorder(&glyph, stroker, 0, 1);
        FT_Stroker_Done(stroker);
    }
    GlyphPicture picture;
    if (!FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, 1)) {
        const auto* drawn = reinterpret_cast<FT_BitmapGlyph>(glyph);
        const FT_Bitmap& bitmap = drawn->bitmap;
        const int margin = key.blur * 2, width = int(bitmap.width) + 2 * margin, height = int(bitmap.rows) + 2 * margin;
        if (bitmap.width > 0 && bitmap.rows > 0) {
            std::vector<uint8_t> shades(size_t(width) * size_t(height));
            for (int y = 0; y < int(bitmap.rows); ++y)
                std::copy_n(bitmap.buffer + y * bitmap.pitch, bitmap.width,
                            &shades[size_t((y + margin) * width + margin)]);
            if (key.blur > 0) blur(shades, width, height, key.blur);
            picture =
                store(width, height, shades, Vec2(float(drawn->left - margin), float(drawn->top + margin - height)));
        }
    }
    FT_Done_Glyph(glyph);
    return picture;
}

GlyphPicture Glyphs::store(int width, int height, const std::vector<uint8_t>& shades, Vec2 lowerLeft) {
    if (width + 2 > kPage || height + 2 > kPage) return {};
    if (!pages_.empty() && pages_.back().x + width + 1 > kPage) {
        Page& page = pages_.back();
        page.x = 1;
        page.y += page.rowHeight + 1;
        page.rowHeight = 0;
    }
    if (pages_.empty() || pages_.back().y + height + 1 > kPage) {
        if (pages_.size() >= kMostPages) {  // many sizes have come and gone; this frame still draws from the old pages
            for (Page& page : pages_) retire(std::move(page.texture));
            pages_.clear();
            pictures_.clear();
            ++generation_;
        }
        pages_.push_back({Texture::of(Pixels(kPage, kPage))});
    }
    Page& page = pages_.back();
    Pixels pixels(width, height);
    for (size_t i = 0; i < shades.size(); ++i) std::fill_n(&pixels.bytes[i * 4], 4, shades[i]);
    page.texture->write(page.x, page.y, pixels);
    GlyphPicture picture;
    picture.texture = page.texture.get();
    picture.uv = {float(page.x) / kPage, float(page.y) / kPage, float(width) / kPage, float(height) / kPage};
    picture.place = {lowerLeft.x, lowerLeft.y, float(width), float(height)};
    page.x += width + 1;
    page.rowHeight = std::max(page.rowHeight, height);
    return picture;
}

}
