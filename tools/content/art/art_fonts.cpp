#include "engine/data/files.h"
#include "engine/data/json.h"
#include "tools/content/art/art_studio.h"

namespace content {

using engine::Any;
using engine::concat;

/// Fonts come from the installed packages. Each gets every numbered material, since a text keeps its number when the
/// language changes its font.
void buildFonts(Build& build) {
    const std::string source = build.source + "/art/fonts.json";
    if (!engine::files::exists(source)) return;
    const Any all = engine::parseJson(engine::files::read(source).value_or("{}"));
    for (const auto& [path, installed] : all["files"].map()) {
        const std::string from = installed.get<std::string>();
        if (!engine::files::exists(from))
            build.report.error("art/fonts.json", concat("no font ", from, ": see tools/packages.txt"));
        else
            build.update(path, engine::files::read(from).value_or(""));
    }
    auto write = [&](const std::string& path, std::string_view type, const Any& members) {
        Any::Map asset{{"type", type}};
        for (const auto& [key, value] : members.map()) asset[key] = value;
        build.update(path, engine::writeJson(asset));
    };
    for (const auto& [font, members] : all["fonts"].map()) {
        write(font + ".asset", "Font", members);
        if (!font.starts_with("Fonts/")) continue;  // a plain one for notices
        for (const auto& [number, looks] : all["materials"].map()) {
            Any material = looks;
            material.editMap()["kind"] = "Font";
            write(concat(font, " ", number, ".mat"), "Material", material);
        }
    }
}

}
