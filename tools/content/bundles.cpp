#include "tools/content/bundles.h"

#include <filesystem>

#include "engine/data/digest.h"
#include "engine/data/files.h"
#include "engine/data/json.h"
#include "game/shell/bundles/asset_bundle.h"
#include "game/shell/bundles/resources_manifest.h"
#include "tools/content/build.h"

namespace fs = std::filesystem;

namespace content {

namespace {
constexpr const char* kBasePath = "assets/package/";

struct Plan {
    const char* name;
    std::vector<std::string> paths;  // files, or folders with a slash at the end
    std::vector<std::string> dependencies;
    bool isPreload;
};
const Plan kPlans[] = {{"islands", {"HotUpdateRes/MainScene/"}, {}, true},
                       {"pages/main", {"Main.scene"}, {"islands"}, false},
                       {"popups", {"Prefabs/PopupWindows/"}, {}, false}};

const Plan* planOf(const std::string& path) {
    for (const Plan& plan : kPlans)
        for (const std::string& part : plan.paths)
            if (part.ends_with('/') ? path.starts_with(part) : path == part) return &plan;
    return nullptr;
}
}

int bundle(const std::string& packaged, const std::string& target, Report& report) {
    fs::remove_all(target);
    const Build package{packaged, target, report, {}};
    std::map<const Plan*, std::vector<std::pair<std::string, std::string>>> contents;
    std::vector<std::string> files = engine::files::list(packaged, true);
    std::ranges::sort(files);
    for (const std::string& file : files) {
        const std::string path = file.substr(packaged.size() + 1);
        if (const Plan* plan = planOf(path)) {
            contents[plan].emplace_back(path, engine::files::read(file).value_or(""));
            continue;
        }
        fs::create_directories(fs::path(target + "/" + path).parent_path());
        std::error_code otherDisk;
        fs::create_hard_link(file, target + "/" + path, otherDisk);
        if (otherDisk) fs::copy_file(file, target + "/" + path);
    }

    engine::Any settings = engine::parseJson(engine::files::read(packaged + "/SettingAsset.asset").value_or("{}"));
    settings.editMap()["isLoadFromAssetBundle"] = true;
    const std::string game = engine::lower(settings["GameName"].get<std::string>());
    fs::remove(target + "/SettingAsset.asset");  // a link: the other package keeps its own
    package.write("SettingAsset.asset", engine::writeJsonPretty(settings));

    zr::ResourcesManifest manifest;
    manifest.version = "1";
    manifest.assetBundleLocateBasePath = kBasePath;
    manifest.isGreedyMode = true;  // callers leave endings out
    for (const Plan& plan : kPlans) {
        if (contents[&plan].empty()) continue;
        zr::AssetBundleInfo info;
        info.assetBundleName = plan.name;
        info.fileName = engine::concat(plan.name, ".bundle");
        info.dependencies = plan.dependencies;
        info.isPreload = plan.isPreload;
        for (const auto& [path, bytes] : contents[&plan]) {
            const std::string listed = kBasePath + engine::lower(path);
            if (path.ends_with(".scene")) {
                info.scenes.push_back(listed);
                manifest.sceneInfos.push_back({fs::path(path).stem(), listed, {}});
            } else {
                info.assets.push_back(listed);
            }
        }
        const std::string bytes = zr::AssetBundle::pack(contents[&plan]);
        info.crc = engine::crc32(bytes);
        info.size = int64_t(bytes.size());
        package.write(engine::concat("AssetBundle/", game, "/", info.fileName), bytes);
        manifest.assetBundleInfos.push_back(info);
    }
    package.write("ResourcesManifest.cfg", engine::toRecordJson(manifest));
    report.note(engine::concat("bundles: ", uint64_t(manifest.assetBundleInfos.size())));
    return report.errors() ? 1 : 0;
}

}
