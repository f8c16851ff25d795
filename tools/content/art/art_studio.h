#pragma once
#include <functional>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/any.h"
#include "engine/core/math.h"
#include "tools/content/build.h"

namespace content {

/// Four bytes a pixel, colours not multiplied by alpha.
struct Bitmap {
    int width = 0, height = 0;
    std::vector<uint8_t> bytes;
    const uint8_t* at(int x, int y) const { return &bytes[size_t(y * width + x) * 4]; }
    Bitmap cut(int left, int top, int newWidth, int newHeight) const;
};

struct Picture {
    std::string name;
    std::string svg;
    int width = 0, height = 0;
    engine::Border border;
    engine::Vec2 pivot{0.5f, 0.5f};
    Bitmap bitmap;          ///< filled by `paint`
    int left = 0, top = 0;  ///< what `trim` took away
    int x = 0, y = 0;       ///< place in the atlas
};

/// Reads the drawings below content/art/. How a picture is described stands in content/art/README.md.
class Studio {
public:
    Studio(std::string folder, Report& report) : folder_(std::move(folder)), report_(report) {}

    Picture describe(const std::string& name, const engine::Any& source, const engine::Any& usualSize,
                     const std::string& place);
    /// A drawing that is no file; from now on descriptions and other drawings find it by this name.
    void provide(const std::string& name, std::string svg) { texts_[folder_ + "/" + name + ".svg"] = std::move(svg); }
    /// The files that the descriptions since the last call have read.
    std::vector<std::string> takeFiles();

private:
    using Colors = engine::Any::Map;
    std::string draw(const std::string& what, const Colors& colors, const std::string& place);
    std::string link(std::string svg, const Colors& colors, const std::string& place);
    const std::string& emoji(const std::string& letter, const std::string& place);  ///< a PNG as a data address

    engine::Any palette(const engine::Any& colors, const std::string& place);

    std::string folder_;
    engine::Any palettes_;
    Report& report_;
    std::set<std::string> files_;
    std::map<std::string, std::string> emojis_, texts_;
    int depth_ = 0, links_ = 0;
};

void paint(const std::vector<Picture*>& pictures, Report& report);  ///< all cores at once
void trim(Picture& picture);                                        ///< down to what is visible
Bitmap pack(std::vector<Picture>& pictures);                        ///< sets their places
std::string encode(const Bitmap& bitmap);                           ///< a PNG

void buildFonts(Build& build);
}
