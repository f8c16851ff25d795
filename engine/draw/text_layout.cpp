#include "engine/draw/text_layout.h"

#include <hb.h>

#include "engine/draw/glyphs.h"
#include "engine/draw/screen.h"

namespace engine {

namespace {

/// A letter as the author wrote it, with the tags around it.
struct Letter {
    char32_t code;
    float scale = 1;
    std::optional<Color> color;
    bool bold = false;
};

/// A shaped glyph, in reading order. Measures are shares of the text size.
struct Glyph {
    const FontFace* face;
    uint32_t id;
    int letter;  // the first that it stands for
    float advance;
    Vec2 offset;
    float scale;
};

struct Line {
    size_t from, to;  // glyphs
    float width = 0, height = 0;
};

struct Quad {
    const Texture* texture;
    Rect at, uv;
    Color color;
    bool isFace;  // takes the text's colour
};

/// Takes the tags out. What is no known tag stays in the text.
std::vector<Letter> lettersOf(std::string_view text, float size) {
    std::vector<Letter> letters;
    std::vector<float> scales{1};
    std::vector<std::optional<Color>> colors{std::nullopt};
    int bold = 0;
    auto take = [&](std::string_view tag) {
        if (tag == "b") {
            ++bold;
            return true;
        }
        if (tag == "/b") {
            bold = std::max(0, bold - 1);
            return true;
        }
        if (tag == "/size") {
            if (scales.size() > 1) scales.pop_back();
            return true;
        }
        if (tag == "/color") {
            if (colors.size() > 1) colors.pop_back();
            return true;
        }
        if (tag.starts_with("color=")) {
            const std::optional<Color> color = readColor(tag.substr(6));
            if (color) colors.push_back(color);
            return color.has_value();
        }
        if (!tag.starts_with("size=")) return false;
        tag.remove_prefix(5);
        const bool share = tag.ends_with('%');
        if (share) tag.remove_suffix(1);
        const std::optional<float> number = tryParseFloat(tag);
        if (!number || !(*number > 0)) return false;
        scales.push_back(share ? *number / 100 : *number / size);
        return true;
    };
    while (!text.empty()) {
        if (text[0] == '<') {
            const size_t end = text.find('>');
            if (end != std::string_view::npos && take(text.substr(1, end - 1))) {
                text.remove_prefix(end + 1);
                continue;
            }
        }
        const size_t next = text.find('<', 1);
        for (const char32_t code : decodeUtf8(text.substr(0, next)))
            if (code != '\r') letters.push_back({code == '\t' ? ' ' : code, scales.back(), colors.back(), bold > 0});
        text.remove_prefix(std::min(next, text.size()));
    }
    return letters;
}

bool isSpace(char32_t c) { return c == ' ' || c == 0x3000 || c == 0x200B; }

/// Written without spaces between words: Chinese and Japanese. Korean has spaces and breaks there.
bool isIdeograph(char32_t c) {
    return (c >= 0x2E80 && c <= 0x30FF) || (c >= 0x31F0 && c <= 0x4DBF) || (c >= 0x4E00 && c <= 0x9FFF) ||
           (c >= 0xF900 && c <= 0xFAFF) || (c >= 0xFF00 && c <= 0xFFEF) || (c >= 0x20000 && c <= 0x3FFFF);
}

bool canBreak(char32_t before, char32_t after) {
    constexpr std::u32string_view kNeverFirst =
        U"、。，．・：；？！‐ー～々ゝゞヽヾ）］｝〕〉》」』】〙〗〟’”｠»ぁぃぅぇぉっゃゅょゎァィゥェォッャュョヮヵヶ"
        U"!%),.:;?]}…‥％℃";
    constexpr std::u32string_view kNeverLast = U"（［｛〔〈《「『【〘〖〝‘“｟«([{$£¥￥＄";
    if (isSpace(after)) return false;
    if (kNeverFirst.find(after) != std::u32string_view::npos) return false;  // French has a space before "!"
    if (isSpace(before)) return true;
    if (kNeverLast.find(before) != std::u32string_view::npos) return false;
    if (before == '-') return after > '9';  // not inside "-5"
    return isIdeograph(before) || isIdeograph(after);
}

enum Pause { kNone, kLetter, kPossessive, kWord, kSentence };

/// How long a reader would pause between two letters; `last` is the one before them, which counts when a space follows
/// it. Japanese words mostly end in hiragana, and the next one begins in another script; の ties a word to the next one.
Pause pauseBetween(char32_t last, char32_t before, char32_t after) {
    const auto isHiragana = [](char32_t c) { return c >= 0x3041 && c <= 0x309F; };
    const auto isHan = [](char32_t c) { return c >= 0x4E00 && c <= 0x9FFF; };
    if (!canBreak(before, after)) return kNone;
    if (!isSpace(before)) last = before;
    if (last >= '0' && last <= '9' && (isHan(after) || isHiragana(after))) return kNone;  // 15秒, 3つ
    if (std::u32string_view(U"、。！？，：；.!?").find(last) != std::u32string_view::npos) return kSentence;
    if (!isIdeograph(before)) return isSpace(before) ? kWord : kLetter;
    if (!isHiragana(before) || isHiragana(after) || before == U'お') return kLetter;  // お begins a polite word
    return before == U'の' ? kPossessive : kWord;
}

void shape(const std::vector<Letter>& letters, size_t from, size_t to, const FontFace& face, float fontScale,
           std::vector<Glyph>& into) {
    hb_buffer_t* buffer = hb_buffer_create();
    for (size_t i = from; i < to; ++i) hb_buffer_add(buffer, letters[i].code, unsigned(i));
    hb_buffer_set_content_type(buffer, HB_BUFFER_CONTENT_TYPE_UNICODE);
    hb_buffer_set_direction(buffer, HB_DIRECTION_LTR);
    hb_buffer_guess_segment_properties(buffer);
    hb_shape(face.shaper, buffer, nullptr, 0);
    unsigned count = 0;
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, &count);
    for (unsigned i = 0; i < count; ++i) {
        const Letter& letter = letters[infos[i].cluster];
        const float bolder = letter.bold ? 1 / 24.f : 0;
        into.push_back(
            {&face, infos[i].codepoint, int(infos[i].cluster), float(places[i].x_advance) / face.unitsPerEm + bolder,
             Vec2(float(places[i].x_offset), float(places[i].y_offset)) / face.unitsPerEm, letter.scale * fontScale});
    }
    hb_buffer_destroy(buffer);
}

}

struct TextLayout::Impl {
    // What it was made of
    std::string text;
    TextStyle style;
    Vec2 box;
    bool made = false;

    std::vector<Letter> letters;
    std::vector<Glyph> glyphs;
    std::vector<Line> lines;
    float size = 0, capHeight = 0.7f, lineHeight = 1.2f;
    Vec2 extent;
    bool cutsAWord = false;

    // Ready to draw at one scale
    std::vector<Quad> quads;
    float quadScale = 0, seenScale = 0;
    int generation = 0;
    Material look;
    Matrix seenSpace;

    void shapeAll() {
        letters = lettersOf(text, style.size);
        glyphs.clear();
        const std::vector<const FontFace*>& faces = engine::glyphs().facesOf(style.font);
        if (faces.empty()) return;
        const float fontScale = style.font ? style.font->scale : 1;
        lineHeight = style.font ? style.font->lineHeight : 1.2f;
        capHeight = faces[0]->capHeight * fontScale;
        auto faceOf = [&](const Letter& letter) {
            for (const FontFace* face : faces)
                if (face->has(letter.code)) return face;
            return faces[0];
        };
        for (size_t from = 0; from < letters.size();) {
            if (letters[from].code == '\n') {
                glyphs.push_back({faces[0], 0, int(from++), 0, {}, letters[from - 1].scale * fontScale});
                continue;
            }
            const FontFace* face = faceOf(letters[from]);
            size_t to = from + 1;
            while (to < letters.size() && letters[to].code != '\n' && letters[to].scale == letters[from].scale &&
                   letters[to].bold == letters[from].bold && (isSpace(letters[to].code) || faceOf(letters[to]) == face))
                ++to;
            shape(letters, from, to, *face, fontScale, glyphs);
            from = to;
        }
    }

    char32_t codeOf(size_t glyph) const { return letters[size_t(glyphs[glyph].letter)].code; }

    /// Breaks the glyphs into lines of at most `room`; answers false when a word had to be cut.
    bool breakLines(float textSize, float room, Pause shortest = kLetter) {
        lines.clear();
        extent = {};
        if (glyphs.empty()) return true;
        bool whole = true;
        size_t from = 0, chance = 0;  // where the line may end
        float width = 0;
        auto end = [&](size_t to) {
            Line line{from, to};
            while (line.to > from && isSpace(codeOf(line.to - 1))) --line.to;
            float highest = 0;
            for (size_t i = from; i < line.to; ++i) {
                line.width += glyphs[i].advance * glyphs[i].scale * textSize;
                highest = std::max(highest, letters[size_t(glyphs[i].letter)].scale);
            }
            line.height = (highest > 0 ? highest : 1) * lineHeight * textSize;
            lines.push_back(line);
            from = chance = to;
            width = 0;
        };
        for (size_t i = 0; i < glyphs.size(); ++i) {
            if (codeOf(i) == '\n') {
                end(i);
                from = chance = i + 1;
                continue;
            }
            if (i > from && pauseBetween(i > 1 ? codeOf(i - 2) : ' ', codeOf(i - 1), codeOf(i)) >= shortest) chance = i;
            const float more = glyphs[i].advance * glyphs[i].scale * textSize;
            if (room > 0 && width + more > room + 0.01f && i > from && !isSpace(codeOf(i))) {
                if (chance == from) {
                    whole = false;
                    chance = i;
                }
                const size_t next = chance;
                end(next);
                for (size_t k = next; k < i; ++k) width += glyphs[k].advance * glyphs[k].scale * textSize;
            }
            width += more;
        }
        end(glyphs.size());
        for (const Line& line : lines) {
            extent.x = std::max(extent.x, line.width);
            extent.y += line.height;
        }
        extent.y += style.spacing * float(lines.size() - 1);
        return whole;
    }

    void layout() {
        const float room = style.wrap ? box.x : 0;
        auto fits = [&](float s) {
            return breakLines(s, room) && extent.x <= box.x + 0.5f && extent.y <= box.y + 0.5f;
        };
        size = style.size;
        if (style.minSize > 0 && style.minSize < style.size && !fits(style.size)) {
            float low = style.minSize, high = style.size;
            for (int i = 0; i < 7; ++i) {
                const float middle = (low + high) / 2;
                (fits(middle) ? low : high) = middle;
            }
            size = low;
        }
        cutsAWord = !breakLines(size, room);
        if (lines.size() > 1 && int(style.align) % 3 == 1 && room > 0 && !cutsAWord) balance(room);
    }

    /// Makes the lines of a centred text about equally long, so that no word is left alone in the last one.
    void balance(float room) {
        const size_t count = lines.size();
        Pause shortest = kSentence;
        const auto isAsShort = [&](float width) { return breakLines(size, width, shortest) && lines.size() == count; };
        while (shortest > kLetter && !isAsShort(room)) shortest = Pause(shortest - 1);
        float low = 0, high = room;
        for (int i = 0; i < 8; ++i) {
            const float middle = (low + high) / 2;
            (isAsShort(middle) ? high : low) = middle;
        }
        breakLines(size, high, shortest);
    }

    /// The lower left corner of a line's letters, from the upper left corner of the box.
    template <class F>
    void eachLine(F&& visit) const {
        const int column = int(style.align) % 3, row = int(style.align) / 3;
        float y = -(box.y - extent.y) * float(row) / 2;
        for (const Line& line : lines) {
            const float x = (box.x - line.width) * float(column) / 2;
            // Capitals stand in the middle of their line: so do labels in their buttons, in every language.
            visit(line, Vec2(x, y - line.height / 2 - capHeight * size / 2));
            y -= line.height + style.spacing;
        }
    }

    void makeQuads(float scale, const Material* material) {
        quads.clear();
        const float outline = material ? material->getFloat("outline") : 0;
        const Vec2 shadow = material ? Vec2(material->getFloat("shadowX"), material->getFloat("shadowY")) : Vec2();
        const float blur = material ? material->getFloat("shadowBlur") : 0;
        const Color plain;
        if (shadow != Vec2() || blur > 0)
            addLayer(scale, outline, blur, shadow, material->colors.get("shadow", Color(0, 0, 0, 0.5f)), false);
        if (outline > 0)
            addLayer(scale, outline, /*blur=*/0, /*shift=*/{}, material->colors.get("outline", Color(0, 0, 0)),
                     /*isFace=*/false);
        addLayer(scale, /*outline=*/0, /*blur=*/0, /*shift=*/{}, material ? material->colors.get("face", plain) : plain,
                 /*isFace=*/true);
    }

    void addLayer(float scale, float outline, float blur, Vec2 shift, Color color, bool isFace) {
        eachLine([&](const Line& line, Vec2 pen) {
            for (size_t i = line.from; i < line.to; ++i) {
                const Glyph& glyph = glyphs[i];
                const Letter& letter = letters[size_t(glyph.letter)];
                const float pixels = glyph.scale * size * scale;
                const GlyphKey key{glyph.face,
                                   glyph.id,
                                   std::max(1, int(std::lround(pixels * 64))),
                                   int(std::lround(outline * letter.scale * size * scale * 64)),
                                   int(std::lround(blur * letter.scale * size * scale)),
                                   letter.bold};
                const GlyphPicture& picture = engine::glyphs().picture(key);
                if (picture.texture) {
                    const Vec2 at = pen + glyph.offset * (glyph.scale * size) + shift * size;
                    const Vec2 corner =
                        Vec2(std::round(at.x * scale), std::round(at.y * scale)) + picture.place.position();
                    quads.push_back({picture.texture,
                                     {corner.x / scale, corner.y / scale, picture.place.width / scale,
                                      picture.place.height / scale},
                                     picture.uv,
                                     isFace && letter.color ? *letter.color * color : color,
                                     isFace && !letter.color});
                }
                pen.x += glyph.advance * glyph.scale * size;
            }
        });
    }
};

TextLayout::TextLayout() : impl_(std::make_unique<Impl>()) {}
TextLayout::~TextLayout() = default;
TextLayout::TextLayout(TextLayout&&) noexcept = default;

void TextLayout::update(const std::string& text, const TextStyle& style, Vec2 box) {
    Impl& i = *impl_;
    const bool sameText = i.made && i.text == text && i.style.font == style.font && i.style.size == style.size;
    const bool same = sameText && i.box == box && i.style.minSize == style.minSize && i.style.align == style.align &&
                      i.style.wrap == style.wrap && i.style.spacing == style.spacing;
    i.style = style;  // colour and material only matter when it is drawn
    if (same) return;
    i.text = text;
    i.box = box;
    i.made = true;
    if (!sameText) i.shapeAll();
    i.layout();
    i.quadScale = 0;
}

Vec2 TextLayout::size() const { return impl_->extent; }
bool TextLayout::cutsAWord() const { return impl_->cutsAWord; }
float TextLayout::fontSize() const { return impl_->size; }
std::vector<std::string> TextLayout::lines() const {
    std::vector<std::string> all;
    for (const Line& line : impl_->lines) {
        std::u32string codes;
        const auto& glyphs = impl_->glyphs;
        const size_t end = line.to < glyphs.size() ? size_t(glyphs[line.to].letter) : impl_->letters.size();
        for (size_t i = line.from < line.to ? size_t(glyphs[line.from].letter) : end; i < end; ++i)
            codes += impl_->letters[i].code;
        all.push_back(encodeUtf8(codes));
    }
    return all;
}

void TextLayout::draw(DrawList& list, const Rect& box) const {
    Impl& i = *impl_;
    if (i.glyphs.empty() || i.style.color.a <= 0) return;
    const Matrix space = list.space();
    const Rect picture = screen().picture();
    const float toWindow = picture.width / float(screen().width);
    const float scale = space.right.length() * toWindow;  // window pixels of one text unit
    if (scale <= 0) return;

    // At rest letters are drawn at exactly their size. While a text grows or shrinks a few sizes serve all its frames.
    const bool isFirst = i.seenScale == 0;
    const bool atRest = isFirst || std::abs(i.seenScale - scale) < scale * 0.0005f;
    i.seenScale = scale;
    float wanted = atRest ? scale : std::exp2(std::ceil(std::log2(scale) * 2) / 2);
    wanted = std::min(wanted, 200 / i.size);
    const Material* material = i.style.material.get();
    const bool sameLook = material ? i.look.floats == material->floats && i.look.colors == material->colors
                                   : i.look.floats.empty() && i.look.colors.empty();
    if (i.quadScale != wanted || i.generation != glyphs().generation() || !sameLook) {
        i.look = material ? *material : Material();
        i.makeQuads(wanted, material);
        if (i.generation != glyphs().generation()) i.makeQuads(wanted, material);  // the pages were emptied on the way
        i.generation = glyphs().generation();
        i.quadScale = wanted;
    }

    Vec2 origin{box.x, box.top()};
    const bool upright = space.right.y == 0 && space.up.x == 0 && space.right.x > 0 && space.up.y > 0;
    const bool still = isFirst || i.seenSpace.origin == space.origin;
    i.seenSpace = space;
    if (atRest && upright && still) {  // onto whole window pixels
        const Vec2 at = space.point(origin).xy() * toWindow + Vec2(picture.x, -picture.y - picture.height);
        origin += (Vec2(std::round(at.x), std::round(at.y)) - at) / scale;
    }
    for (const Quad& quad : i.quads) {
        const Color color =
            quad.isFace ? quad.color * i.style.color : quad.color.withAlpha(quad.color.a * i.style.color.a);
        list.quad(quad.texture, {origin.x + quad.at.x, origin.y + quad.at.y, quad.at.width, quad.at.height}, quad.uv,
                  color);
    }
}

}
