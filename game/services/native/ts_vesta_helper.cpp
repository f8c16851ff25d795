#include "game/services/native/ts_vesta_helper.h"

#include <filesystem>

#include "engine/data/files.h"
#include "engine/draw/screen.h"
#include "engine/net/request.h"

namespace zr {

namespace {
constexpr double kLongestWait = 10;  // seconds, in which the whole game stands still
engine::Static<std::unordered_map<std::string, double>> clickTimes;
engine::Static<std::vector<std::string>> filePaths;

float number(std::string_view text) { return engine::tryParseFloat(text).value_or(0); }

/// The numbers between a bracket at each end; the separators are as long as given.
std::vector<float> numbers(std::string_view text, size_t count, size_t separatorLength) {
    std::vector<float> values;
    size_t from = 1;
    while (values.size() + 1 < count) {
        const size_t comma = text.find(',', from);
        if (comma == text.npos) return std::vector<float>(count);
        values.push_back(number(text.substr(from, comma - from)));
        from = comma + separatorLength;
    }
    values.push_back(from < text.size() ? number(text.substr(from, text.size() - from - 1)) : 0);
    return values;
}
}

std::string TSVestaHelper::ReadFileAllText(const std::string& fullPath) {
    if (fullPath.find("://") != std::string::npos && !fullPath.starts_with("file://")) {
        engine::WebRequest request = engine::send({.url = fullPath});
        return request.wait(kLongestWait) && request.answer().ok() ? request.answer().body : "";
    }
    if (auto text = engine::files::read(fullPath)) return std::move(*text);
    engine::logError("File not exist at: ", fullPath);
    return "";
}
std::string TSVestaHelper::GetSystemYMDHMS() { return formatDate(engine::clock().local(), "yyyyMMddHHmmss"); }
std::string TSVestaHelper::GetSystemYMD() { return formatDate(engine::clock().local(), "yyyyMMdd"); }
int TSVestaHelper::RandomInt(int count) { return engine::random().range(0, count); }

bool TSVestaHelper::CanClick(const std::string& key, float t) {
    const double now = engine::clock().realSeconds;
    const auto [last, isNew] = clickTimes->emplace(key, now);
    if (!isNew && now - last->second <= t) return false;
    last->second = now;
    return true;
}

engine::Vec2 TSVestaHelper::ParsePositionString(std::string_view text) {
    if (text.starts_with(',')) return {};
    const auto parts = numbers(text, 2, 1);
    return {parts[0], parts[1]};
}
engine::Vec3 TSVestaHelper::ParseVector3String(std::string_view text) {
    const auto parts = numbers(text, 3, 2);
    return {parts[0], parts[1], parts[2]};
}
engine::Vec2 TSVestaHelper::ParseVector2String(std::string_view text) {
    const auto parts = numbers(text, 2, 2);
    return {parts[0], parts[1]};
}

float TSVestaHelper::Dp2Pixel(float dp) {
    const float dpi = engine::screen().dpi;
    return dpi == 0 ? dp : dp * dpi / 160;
}
float TSVestaHelper::Pixel2Dp(float pixel) {
    const float dpi = engine::screen().dpi;
    return dpi == 0 ? pixel : pixel * 160 / dpi;
}

char* TSVestaHelper::CreateAnsi(const std::string& str) {
    char* copy = new char[str.size() + 1];
    std::copy_n(str.c_str(), str.size() + 1, copy);
    return copy;
}
void TSVestaHelper::ReleaseAnsi(char* ptr) { delete[] ptr; }

engine::Any TSVestaHelper::ReadDictObjectByKeys(const engine::Any& map, const std::vector<std::string>& keys) {
    engine::Any at = map;
    for (const std::string& key : keys) at = engine::Any(at[key]);
    return at;
}
std::string TSVestaHelper::ReadDictStringByKeys(const engine::Any& map, const std::vector<std::string>& keys) {
    const engine::Any value = ReadDictObjectByKeys(map, keys);
    return value.isText() ? value.get<std::string>() : "";
}
float TSVestaHelper::ReadDictFloatByKeys(const engine::Any& map, const std::vector<std::string>& keys) {
    const engine::Any value = ReadDictObjectByKeys(map, keys);
    return value.isNumber() ? value.get<float>() : 0;
}
int TSVestaHelper::ReadDictIntByKeys(const engine::Any& map, const std::vector<std::string>& keys) {
    const engine::Any value = ReadDictObjectByKeys(map, keys);
    return value.isNumber() ? value.get<int>() : 0;
}

const std::vector<std::string>& TSVestaHelper::QueryAllFilePaths(const std::string& rootDir, bool needMeta,
                                                                 const std::vector<std::string>& excludeDir) {
    filePaths->clear();
    auto wanted = [&](const std::string& path) {
        if (!path.ends_with(".meta")) return true;
        return needMeta && !engine::files::isFolder(path.substr(0, path.size() - 5));
    };
    auto walk = [&](auto& self, const std::string& folder) -> void {
        const bool excluded = std::ranges::any_of(excludeDir, [&](auto& end) { return folder.ends_with(end); });
        if (excluded || !engine::files::isFolder(folder)) return;
        std::ranges::copy_if(engine::files::list(folder), std::back_inserter(*filePaths), wanted);
        std::error_code failure;
        for (const auto& entry : std::filesystem::directory_iterator(folder, failure))
            if (entry.is_directory(failure)) self(self, entry.path().string());
    };
    walk(walk, rootDir);
    return *filePaths;
}

}
