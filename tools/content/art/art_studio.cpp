#include "tools/content/art/art_studio.h"

#include <ft2build.h>
#include <openssl/evp.h>
#include <png.h>
#include <unistd.h>

#include <algorithm>
#include <cstring>
#include <filesystem>
#include FT_FREETYPE_H

#include "engine/core/text.h"
#include "engine/data/files.h"
#include "engine/data/json.h"

namespace content {

using engine::Any;
using engine::concat;

namespace {

constexpr const char* kEmojiFont = "/usr/share/fonts/truetype/noto/NotoColorEmoji.ttf";

/// For what is locked or switched off.
constexpr const char* kGrey = R"(<filter id="grey" color-interpolation-filters="sRGB">
<feColorMatrix type="saturate" values="0.08"/><feComponentTransfer>
<feFuncR type="linear" slope="0.7" intercept="0.2"/><feFuncG type="linear" slope="0.7" intercept="0.2"/>
<feFuncB type="linear" slope="0.7" intercept="0.22"/></feComponentTransfer></filter>)";

std::string base64(std::string_view bytes) {
    std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');
    text.resize(size_t(EVP_EncodeBlock(reinterpret_cast<uint8_t*>(text.data()),
                                       reinterpret_cast<const uint8_t*>(bytes.data()), int(bytes.size()))));
    return text;
}

Bitmap decode(std::string_view png) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    Bitmap bitmap;
    if (!png_image_begin_read_from_memory(&image, png.data(), png.size())) return bitmap;
    image.format = PNG_FORMAT_RGBA;
    bitmap.bytes.resize(PNG_IMAGE_SIZE(image));
    if (png_image_finish_read(&image, /*background=*/nullptr, bitmap.bytes.data(), /*row_stride=*/0,
                              /*colormap=*/nullptr)) {
        bitmap.width = int(image.width);
        bitmap.height = int(image.height);
    }
    return bitmap;
}

/// An attribute of the drawing's outermost element.
std::string rootAttribute(std::string_view svg, std::string_view name) {
    const size_t start = svg.find("<svg");
    const size_t end = svg.find('>', start);
    const size_t at = svg.find(concat(" ", name, "=\""), start);
    if (start == std::string_view::npos || at == std::string_view::npos || at > end) return "";
    const size_t value = at + name.size() + 3;
    return std::string(svg.substr(value, svg.find('"', value) - value));
}

/// The content of a drawing as an element of another one.
std::string nest(std::string_view svg, std::string_view attributes) {
    const size_t start = svg.find('>', svg.find("<svg"));
    const size_t end = svg.rfind("</svg>");
    if (start == std::string_view::npos || end == std::string_view::npos || end < start) return "";
    return concat("<svg viewBox=\"0 0 ", rootAttribute(svg, "width"), " ", rootAttribute(svg, "height"), "\" ",
                  attributes, ">", svg.substr(start + 1, end - start - 1), "</svg>");
}

/// Names inside a drawing must not meet those of others on the same sheet.
std::string renamed(std::string svg, std::string_view own) {
    for (const std::string_view name : {" id=\"", "url(#", "href=\"#", ">g#"})
        svg = engine::replaceAll(std::move(svg), name, concat(name, own));
    return engine::replaceAll(std::move(svg), "#drawing", concat("#", own, "drawing"));
}

bool isEmoji(std::string_view what) { return !what.empty() && uint8_t(what[0]) >= 0x80; }  // no file has such a name

std::vector<float> numbers(const std::string& text) {
    std::vector<float> all;
    for (const std::string& part : engine::split(text, " "))
        if (const auto number = engine::tryParseFloat(part)) all.push_back(*number);
    return all;
}

}

std::string Studio::draw(const std::string& what, const Colors& colors, const std::string& place) {
    if (isEmoji(what))
        return concat(R"(<svg xmlns="http://www.w3.org/2000/svg" width="136" height="128"><image width="136")",
                      R"( height="128" href=")", emoji(what, place), R"("/></svg>)");
    const std::string file = concat(folder_, "/", what, ".svg");
    files_.insert(file);
    auto known = texts_.find(file);
    if (known == texts_.end()) {
        const auto bytes = engine::files::exists(file) ? engine::files::read(file) : std::nullopt;
        if (!bytes) report_.error(place, concat("there is no drawing \"", what, ".svg\""));
        known = texts_.emplace(file, bytes.value_or("")).first;
    }
    std::string svg = known->second;
    for (const auto& [from, to] : colors) {
        std::string marked = to.get<std::string>();
        marked.insert(std::min<size_t>(1, marked.size()), "\x01");  // what is exchanged once stays
        svg = engine::replaceAll(std::move(svg), from, marked);
    }
    return link(engine::replaceAll(std::move(svg), "\x01", ""), colors, place);
}

/// Puts the drawings and emojis that `<image href="…"/>` names into the text itself: the renderer sees one file, and
/// drawings stay sharp at every size.
std::string Studio::link(std::string svg, const Colors& colors, const std::string& place) {
    if (++depth_ > 10) {
        report_.error(place, "the drawings contain each other");
        return "";
    }
    constexpr std::string_view kLink = "href=\"", kImage = "<image";
    for (size_t at = svg.find(kLink); at != std::string::npos; at = svg.find(kLink, at + 1)) {
        const size_t value = at + kLink.size(), end = svg.find('"', value);
        const std::string what = svg.substr(value, end - value);
        if (what.starts_with('#') || what.starts_with("data:")) continue;
        if (isEmoji(what)) {
            svg.replace(value, end - value, emoji(what, place));
            continue;
        }
        const size_t tag = svg.rfind(kImage, at), close = svg.find("/>", end);
        if (tag == std::string::npos || close == std::string::npos) continue;
        const std::string inner = renamed(draw(what, colors, place), concat("i", ++links_, "-"));
        const std::string attributes =
            svg.substr(tag + kImage.size(), at - tag - kImage.size()) + svg.substr(end + 1, close - end - 1);
        svg.replace(tag, close + 2 - tag, nest(inner, attributes));
    }
    --depth_;
    return svg;
}

const std::string& Studio::emoji(const std::string& letter, const std::string& place) {
    std::string& data = emojis_[letter];
    if (!data.empty()) return data;
    static const FT_Face face = [] {
        FT_Library library = nullptr;
        FT_Face made = nullptr;
        if (FT_Init_FreeType(&library) || FT_New_Face(library, kEmojiFont, 0, &made)) return FT_Face(nullptr);
        FT_Select_Size(made, 0);  // the font's only size
        return made;
    }();
    const std::u32string letters = engine::decodeUtf8(letter);
    const FT_UInt glyph = face ? FT_Get_Char_Index(face, letters[0]) : 0;
    if (!glyph || FT_Load_Glyph(face, glyph, FT_LOAD_COLOR | FT_LOAD_RENDER)) {
        report_.error(place, face ? concat("the emoji font has no \"", letter, "\"")
                                  : concat(kEmojiFont, " is missing: install fonts-noto-color-emoji"));
        return data = "data:";
    }
    const FT_Bitmap& from = face->glyph->bitmap;
    Bitmap bitmap{int(from.width), int(from.rows), std::vector<uint8_t>(size_t(from.width) * from.rows * 4)};
    for (size_t i = 0; i < bitmap.bytes.size(); i += 4) {
        const size_t row = i / 4 / from.width, column = i / 4 % from.width;
        const uint8_t* bgra = from.buffer + ptrdiff_t(row) * from.pitch + column * 4;
        const int alpha = bgra[3];
        for (int c = 0; c < 3; ++c)
            bitmap.bytes[i + size_t(c)] = uint8_t(alpha ? std::min(255, bgra[2 - c] * 255 / alpha) : 0);
        bitmap.bytes[i + 3] = uint8_t(alpha);
    }
    return data = "data:image/png;base64," + base64(encode(bitmap));
}

Picture Studio::describe(const std::string& name, const Any& given, const Any& usualSize, const std::string& place) {
    Picture picture{.name = name};
    const Any source = given.isMap() ? given : Any(Any::Map{{"from", given}});
    const std::string what = source["from"].isText() ? source["from"].get<std::string>() : "";
    if (what.empty()) {
        report_.error(place, "a picture is a drawing, an emoji, or {\"from\": one of these, …}");
        return picture;
    }
    for (const auto& [key, value] : source.map())
        if (key != "from" && key != "size" && key != "colors" && key != "grey" && key != "part")
            report_.error(place, concat("a picture has no member \"", key, "\""));
    depth_ = 0;
    const Any colors = palette(source["colors"], place);
    std::string svg = draw(what, colors.map(), place);
    const float width = engine::tryParseFloat(rootAttribute(svg, "width")).value_or(0);
    const float height = engine::tryParseFloat(rootAttribute(svg, "height")).value_or(0);
    if (!(width > 0 && height > 0)) {
        report_.error(place, concat("the drawing \"", what, "\" needs a width and a height in pixels"));
        return picture;
    }
    const Any& size = source.has("size") ? source["size"] : isEmoji(what) ? usualSize : Any();
    engine::Vec2 wanted{width, height};
    if (size.isList())
        wanted = {size.list()[0].get<float>(), size.list()[1].get<float>()};
    else if (size.isNumber())  // emojis fill a square
        wanted = engine::Vec2(1, isEmoji(what) ? 1 : height / width) * size.get<float>();
    picture.width = int(std::lround(wanted.x));
    picture.height = int(std::lround(wanted.y));
    const float scale = float(picture.width) / width;
    if (const auto b = numbers(rootAttribute(svg, "data-border")); b.size() == 4)
        picture.border = {b[0] * scale, b[1] * scale, b[2] * scale, b[3] * scale};
    if (const auto p = numbers(rootAttribute(svg, "data-pivot")); p.size() == 2) picture.pivot = {p[0], p[1]};

    const std::string extent = concat("width=\"", picture.width, "\" height=\"", picture.height, "\"");
    picture.svg =
        concat("<svg xmlns=\"http://www.w3.org/2000/svg\" xmlns:xlink=\"http://www.w3.org/1999/xlink\" ", extent, ">");
    if (source.has("part"))  // one named group alone
        picture.svg += concat("<style>#drawing>g{display:none}#drawing>g#", source["part"].get<std::string>(),
                              "{display:inline}</style>");
    if (source.has("grey")) picture.svg += kGrey;
    picture.svg += concat("<g", source.has("grey") ? " filter=\"url(#grey)\">" : ">",
                          nest(svg, extent + " id=\"drawing\""), "</g></svg>");
    return picture;
}

/// Colours to exchange are written out, or entries of colors.json: one name or a list of them.
Any Studio::palette(const Any& colors, const std::string& place) {
    if (!colors.isText() && !colors.isList()) return colors;
    const std::string file = folder_ + "/colors.json";
    files_.insert(file);
    if (palettes_.isNone()) palettes_ = engine::parseJson(engine::files::read(file).value_or("{}"));
    Any::Map all;
    for (const Any& name : colors.isText() ? Any::List{colors} : colors.list()) {
        const Any& found = palettes_[name.get<std::string>()];
        if (found.isNone()) report_.error(place, concat("colors.json has no \"", name.get<std::string>(), "\""));
        for (const auto& [from, to] : found.map()) all[from] = to;
    }
    return all;
}

std::vector<std::string> Studio::takeFiles() {
    std::vector<std::string> all(files_.begin(), files_.end());
    files_.clear();
    return all;
}

/// Starting the renderer takes longer than most pictures: it paints several on one sheet, below each other.
void paint(const std::vector<Picture*>& pictures, Report& report) {
    std::vector<std::span<Picture* const>> sheets;
    for (size_t first = 0; first < pictures.size();) {
        size_t end = first;
        for (int height = 0; end < pictures.size() && end < first + 16 && height < 1500; ++end)
            height += pictures[end]->height;
        sheets.push_back(std::span(pictures).subspan(first, end - first));
        first = end;
    }
    const std::string folder = concat(std::filesystem::temp_directory_path().string(), "/ladle-art-", int(getpid()));
    engine::files::makeFolders(folder);
    spread(sheets.size(), [&](size_t sheet) {
        const std::span few = sheets[sheet];
        std::string all;
        int width = 0, height = 0;
        for (const Picture* p : few) {
            all += nest(renamed(p->svg, concat("p", height, "-")),
                        concat("y=\"", height, "\" width=\"", p->width, "\" height=\"", p->height, "\""));
            width = std::max(width, p->width);
            height += p->height;
        }
        const std::string file = concat(folder, "/", sheet, ".svg");
        engine::files::write(file, concat("<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"", width, "\" height=\"",
                                          height, "\">", all, "</svg>"));
        std::string png;
        if (FILE* pipe = popen(concat("rsvg-convert --unlimited '", file, "'").c_str(), "r")) {
            char block[65536];
            while (const size_t read = fread(block, 1, sizeof block, pipe)) png.append(block, read);
            pclose(pipe);
        }
        const Bitmap painted = decode(png);
        int top = 0;
        for (Picture* p : few) {
            if (painted.width == width && painted.height == height)
                p->bitmap = painted.cut(0, top, p->width, p->height);
            top += p->height;
        }
    });
    for (const Picture* p : pictures)
        if (p->bitmap.bytes.empty()) report.error(p->name, "rsvg-convert cannot paint this picture or one beside it");
    engine::files::removeFolder(folder);
}

Bitmap Bitmap::cut(int left, int top, int newWidth, int newHeight) const {
    Bitmap part{newWidth, newHeight, {}};
    part.bytes.reserve(size_t(newWidth) * size_t(newHeight) * 4);
    for (int y = top; y < top + newHeight; ++y)
        part.bytes.insert(part.bytes.end(), at(left, y), at(left, y) + newWidth * 4);
    return part;
}

void trim(Picture& picture) {
    const Bitmap& from = picture.bitmap;
    int left = from.width, right = 0, top = from.height, bottom = 0;
    for (int y = 0; y < from.height; ++y)
        for (int x = 0; x < from.width; ++x)
            if (from.at(x, y)[3] > 2) {
                left = std::min(left, x);
                right = std::max(right, x + 1);
                top = std::min(top, y);
                bottom = std::max(bottom, y + 1);
            }
    if (left >= right) {  // nothing to see
        left = top = 0;
        right = bottom = std::min(1, from.width);
    }
    Bitmap cut = from.cut(left, top, right - left, bottom - top);
    picture.left = left;
    picture.top = top;
    picture.width = cut.width;
    picture.height = cut.height;
    picture.bitmap = std::move(cut);
}

Bitmap pack(std::vector<Picture>& pictures) {
    constexpr int kGap = 4;  // neighbours must not shine through when a picture is shown smaller
    std::vector<Picture*> order;
    double area = 0;
    int widest = 0;
    for (Picture& p : pictures) {
        order.push_back(&p);
        area += double(p.width + kGap) * (p.height + kGap);
        widest = std::max(widest, p.width + kGap);
    }
    std::ranges::stable_sort(order, std::greater{}, &Picture::height);
    int width = 64;
    while (width < widest || (width < 2048 && double(width) * width < area * 1.1)) width *= 2;
    if (pictures.size() <= 2) width = widest;
    int x = 0, y = 0, row = 0;
    for (Picture* p : order) {
        if (x + p->width + kGap > width) {
            x = 0;
            y += std::exchange(row, 0);
        }
        p->x = x + kGap / 2;
        p->y = y + kGap / 2;
        x += p->width + kGap;
        row = std::max(row, p->height + kGap);
    }
    Bitmap sheet{width, y + row, std::vector<uint8_t>(size_t(width) * size_t(y + row) * 4)};
    for (const Picture& p : pictures) {
        if (p.bitmap.width != p.width || p.bitmap.height != p.height) continue;  // reported when it was painted
        for (int row = -1; row <= p.height; ++row)                               // edges once more around: no seams
            for (int column = -1; column <= p.width; ++column)
                std::memcpy(&sheet.bytes[size_t((p.y + row) * width + p.x + column) * 4],
                            p.bitmap.at(std::clamp(column, 0, p.width - 1), std::clamp(row, 0, p.height - 1)), 4);
    }
    return sheet;
}

std::string encode(const Bitmap& bitmap) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = png_uint_32(bitmap.width);
    image.height = png_uint_32(bitmap.height);
    image.format = PNG_FORMAT_RGBA;
    image.flags = PNG_IMAGE_FLAG_FAST;
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
    std::string bytes(size, '\0');
    if (!png_image_write_to_memory(&image, bytes.data(), &size, /*convert_to_8_bit=*/0, bitmap.bytes.data(),
                                   /*row_stride=*/0, /*colormap=*/nullptr))
        return "";
    bytes.resize(size);
    return bytes;
}

}
