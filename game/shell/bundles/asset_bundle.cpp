#include "game/shell/bundles/asset_bundle.h"

#include "engine/data/digest.h"
#include "engine/data/files.h"
#include "engine/data/json.h"

namespace zr {

namespace {
// "CLBUNDLE", the length of the list in eight digits, the list [[path, size], …], then the files one after another.
constexpr std::string_view kMark = "CLBUNDLE";

engine::Static<std::vector<std::unique_ptr<AssetBundle>>> openBundles;

/// Bundles also come from servers: a path must not lead out of the bundle's own folder.
bool isSafe(const std::string& path) {
    const auto parts = engine::split(path, "/");
    return std::ranges::none_of(parts, [](auto& part) { return part.empty() || part == "." || part == ".."; });
}

std::string withoutEnding(const std::string& path) {
    const size_t dot = path.rfind('.'), slash = path.rfind('/');
    return dot == std::string::npos || (slash != std::string::npos && dot < slash) ? path : path.substr(0, dot);
}
}

std::string AssetBundle::pack(const std::vector<std::pair<std::string, std::string>>& files) {
    engine::Any::List list;
    std::string contents;
    for (const auto& [path, bytes] : files) {
        list.push_back(engine::Any::List{path, int64_t(bytes.size())});
        contents += bytes;
    }
    const std::string head = engine::writeJson(list);
    return engine::concat(kMark, engine::format("{0:D8}", int(head.size())), head, contents);
}

Ref<AssetBundle> AssetBundle::open(std::string_view bytes, std::optional<uint32_t> crc) {
    const size_t start = kMark.size() + 8;
    if (!bytes.starts_with(kMark) || bytes.size() < start) return nullptr;
    if (crc && engine::crc32(bytes) != *crc) {
        engine::logError("an asset bundle has another checksum than it should");
        return nullptr;
    }
    const size_t length = size_t(std::max(0, engine::tryParseInt(bytes.substr(kMark.size(), 8)).value_or(0)));
    if (length > bytes.size() - start) return nullptr;

    auto bundle = std::make_unique<AssetBundle>();
    const std::string folder = engine::folders().cache + "/Bundles/" + engine::md5(bytes);
    std::string_view rest = bytes.substr(start + length);
    try {
        for (const engine::Any& file : engine::parseJson(bytes.substr(start, length)).list()) {
            const engine::Any::List& entry = file.list();
            if (entry.size() != 2) return nullptr;
            const auto path = entry[0].get<std::string>();
            const auto size = entry[1].get<int64_t>();
            if (size < 0 || size_t(size) > rest.size() || !isSafe(path)) return nullptr;
            const std::string target = folder + "/" + path;  // there from an earlier run, when it has its length
            if (engine::files::length(target) != size && !engine::files::replace(target, rest.substr(0, size_t(size))))
                return nullptr;
            rest.remove_prefix(size_t(size));
            bundle->files_.push_back(path);
        }
    } catch (const engine::DataError&) { return nullptr; }
    engine::resources().addRoot(folder);
    static engine::Static<int> count;
    bundle->hash_ = ++*count;
    return openBundles->emplace_back(std::move(bundle)).get();
}

bool AssetBundle::Contains(std::string_view asset) const {
    const std::string wanted = engine::lower(asset);
    return std::ranges::any_of(files_, [&](const std::string& file) {
        const std::string path = engine::lower(file);
        return path == wanted || withoutEnding(path) == wanted;
    });
}
Ref<engine::Asset> AssetBundle::LoadAsset(std::string_view asset, const engine::TypeInfo& type) const {
    return Contains(asset.substr(0, asset.find('#'))) ? engine::resources().load(asset, type) : nullptr;
}

void AssetBundle::Unload(bool unloadAllLoadedObjects) {
    if (unloadAllLoadedObjects)
        for (const std::string& file : files_)
            engine::resources().unload(engine::resources().load(file, engine::typeInfo<engine::Asset>()));
    std::erase_if(*openBundles, [this](auto& bundle) { return bundle.get() == this; });
}

}
