/*
 * Finds assets by path, first in the engine's own resources and then, in a built application whose
 * settings ask for it, in asset bundles. load and loadPromise share a table of assets found
 * before, while tryLoad neither reads nor fills it. Bundle lookups use lower-case paths under the
 * base path that the manifest gives.
 */
#include "game/shell/resources_manager.h"

#include "engine/core/faults.h"
#include "game/foundation/setting_asset.h"
#include "game/shell/bundles/asset_bundle_manager.h"
#include "game/shell/bundles/resources_manifest.h"

namespace zr {

namespace {
// load keys an entry by the path as written, loadPromise by its lower-case form.
engine::Static<std::unordered_map<std::string, Ref<engine::Asset>>> _CachedObject;  // by the caller's path
engine::Static<std::string> _BasePath;

Ref<engine::Asset> cached(const std::string& path) {  // none also when it was unloaded since
    const auto known = _CachedObject->find(path);
    return known == _CachedObject->end() ? nullptr : known->second;
}

bool usesBundles() {
    const auto settings = SettingReader::ScriptableObject();
    return settings && settings->isLoadFromAssetBundle && engine::device().builtApplication;
}
}

// Turns the manifest's path into lower case with single forward slashes and one at the end:
// "Assets\Res" becomes "assets/res/". An empty result is not remembered, so a call made before the
// manifest is there does no lasting harm.
std::string ResourcesManager::BASE_PATH() {
    if (!_BasePath->empty()) return *_BasePath;
    std::string path = engine::lower(ResourcesManifest::Instance().assetBundleLocateBasePath);
    if (path.empty()) return "";  // no manifest, or not yet
    path = engine::replaceAll(engine::replaceAll(path, "\\", "/"), "//", "/");
    // Only logged: the path is still completed, remembered and used.
    if (!path.starts_with("assets")) engine::logError("根路径设置错误，资源不能加载！：", path);
    if (!path.ends_with('/')) path += '/';
    return *_BasePath = path;
}

ResourcesManager::Asset ResourcesManager::load(const std::string& asset, const engine::TypeInfo& type, bool logError) {
    if (const Asset known = cached(asset)) {
        if (type.cast(known.get())) return known;
        // One path stands for one class: who wants two kinds of asset of the same name writes their endings.
        const engine::Asset& other = *known;
        engine::logFault(engine::format("缓存的{0}资源类型{1}和传入的资源类型{2}不匹配，将返回null", asset,
                                        typeid(other).name(), type.cppName));
        return nullptr;
    }
    Asset found = engine::resources().load(asset, type);
    if (!found && usesBundles()) {
        const std::string path = engine::lower(asset), base = BASE_PATH();
        const auto bundles = AssetBundleManager::Instance();
        // An asset listed in resourcesAssetHash belongs to the engine's resources, which have just
        // failed to give it, so the bundles are not asked.
        if (!bundles->canLoad() || ResourcesManifest::Instance().resourcesAssetHash().contains(path)) return nullptr;
        // The base is added only when missing: with base "assets/res/", both "ui/a" and
        // "assets/res/ui/a" lead to "assets/res/ui/a".
        found = bundles->LoadAsset(path.find(base) == std::string::npos ? base + path : path, type, logError);
    }
    // Misses are not stored, so the next call searches again.
    if (found) (*_CachedObject)[asset] = found;
    return found;
}

ResourcesManager::Asset ResourcesManager::tryLoad(const std::string& asset, const engine::TypeInfo& type) {
    if (const Asset found = engine::resources().load(asset, type)) return found;
    if (!usesBundles() || !AssetBundleManager::Instance()->canLoad()) return nullptr;
    return AssetBundleManager::Instance()->TryLoadAsset(BASE_PATH() + engine::lower(asset), type);
}

engine::Promise<ResourcesManager::Asset> ResourcesManager::loadPromise(const std::string& asset,
                                                                       const engine::TypeInfo& type, RetryHook retry) {
    engine::Promise<Asset> promise;
    if (asset.empty()) {
        promise.reject("asset path is NullOrEmpty");
        return promise;
    }
    // Unlike in load, a cached asset of another type is no error here: the search goes on, and a
    // hit in the engine's resources replaces the entry.
    if (const Asset known = cached(engine::lower(asset)); known && type.cast(known.get())) {
        promise.resolve(known);
        return promise;
    }
    // The type is captured by pointer, so it must outlive the asynchronous load.
    engine::resources().loadAsync(asset, type, [promise, asset, type = &type, retry](Asset found) mutable {
        if (found) return promise.resolve((*_CachedObject)[engine::lower(asset)] = found);
        if (!usesBundles()) return promise.reject("there is no asset " + asset);
        // What comes from a bundle is handed on without being put in the table.
        AssetBundleManager::Instance()
            ->LoadAssetPromise(BASE_PATH() + engine::lower(asset), *type, retry)
            .then([promise](const Asset& loaded) mutable { promise.resolve(loaded); })
            .fail([promise](const std::string& reason) mutable { promise.reject(reason); });
    });
    return promise;
}

}
