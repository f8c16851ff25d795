#include "tools/content/build.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>

#include "engine/core/text.h"
#include "engine/data/files.h"

namespace content {

namespace fs = std::filesystem;

void Report::error(std::string_view place, std::string_view text) {
    const auto [line, isNew] = said_.insert(engine::concat(place, ": ", text, "\n"));
    if (isNew) std::fputs(line->c_str(), stderr);
}
void Report::note(std::string_view text) { std::printf("%.*s\n", int(text.size()), text.data()); }

bool Build::isUpToDate(const std::vector<std::string>& inputs, const std::vector<std::string>& outputs) {
    made.insert(outputs.begin(), outputs.end());
    std::error_code error;
    fs::file_time_type newest = fs::file_time_type::min();
    for (const std::string& input : inputs) newest = std::max(newest, fs::last_write_time(input, error));
    return std::ranges::all_of(outputs, [&](const std::string& output) {
        const auto written = fs::last_write_time(target + "/" + output, error);
        return !error && written >= newest;
    });
}

void Build::removeStale() const {
    for (const std::string& file : engine::files::list(target, true))
        if (!made.contains(file.substr(target.size() + 1))) engine::files::remove(file);
}

std::vector<std::string> Build::sources(std::string_view folder) const {
    std::vector<std::string> all = engine::files::list(source + "/" + std::string(folder), true);
    std::ranges::sort(all);
    return all;
}

void copyFiles(Build& build) {
    for (const std::string& file : build.sources(".")) {
        const std::string path = fs::relative(file, build.source).string();
        const std::string top = path.substr(0, path.find('/'));
        if (top == "tables" || top == "art" || top == "sounds" || path.ends_with(".md")) continue;
        if (build.isUpToDate({file}, {path})) continue;
        if (const auto bytes = engine::files::read(file)) engine::files::replace(build.target + "/" + path, *bytes);
    }
}

}
