/*
 * Answers which bundles hold an asset or a scene, after the manifest has been read and indexed.
 * `read` fills the lists, then `Build` makes the maps from asset and scene paths to bundles, so it
 * has to run before those look-ups. An asset path first passes through the variant in force, then
 * through an exact search, and in greedy mode through a search by part of a path that is
 * remembered in `_greedyDict`. Maps and results hold pointers into the lists, which therefore must
 * not grow or be replaced while these are in use.
 */
#include "game/shell/bundles/resources_manifest.h"

#include "engine/data/files.h"
#include "engine/data/json.h"

namespace zr {

namespace {
engine::Static<ResourcesManifest> shared;

bool has(const std::vector<std::string>& list, std::string_view text) {
    return std::ranges::find(list, text) != list.end();
}
// The list is searched again for each text, so repeats within `more` are dropped too and the order
// stays.
void addMissing(std::vector<std::string>& list, const std::vector<std::string>& more) {
    for (const std::string& text : more)
        if (!has(list, text)) list.push_back(text);
}
/// File names go into paths that are written, and whose folders are deleted.
void checkFileName(const std::string& name) {
    // Pieces are compared whole: "ui/../save" is refused, "ui/a..b" is not. A zero byte is refused
    // because C functions would end the path there.
    if (name.starts_with('/') || name.find('\0') != std::string::npos || has(engine::split(name, "/"), ".."))
        throw engine::DataError("the file name \"" + name + "\" leaves the bundle folder");
}
/// The first key that contains the text or is contained in it.
template <class V>
const std::string* similarKey(const engine::OrderedMap<std::string, V>& map, const std::string& text) {
    // The first match in the order of the map wins, not the longest. With the key
    // "ui/icons/a.png", both "icons/a" and "base/ui/icons/a.png" find it. An empty text is
    // contained in any key and so finds the first one.
    for (const auto& [key, value] : map)
        if (key.find(text) != std::string::npos || text.find(key) != std::string::npos) return &key;
    return nullptr;
}
}

std::string AssetBundleInfo::ToString() const {
    return engine::format("\n{0}\nsize: {1}\ncrc : {2:X}\nPreload: {3}", assetBundleName, size, crc, isPreload);
}
void SceneInfo::SetExtraDependencies(const std::vector<std::string>& deps) { addMissing(extraDependencies, deps); }

// Variants

bool VariantGroup::Contains(std::string_view variantName) const {
    return std::ranges::find(variants, variantName, &VariantInfo::variantName) != variants.end();
}
const VariantInfo* VariantGroup::GetEnabledVariant() const {
    const auto found = std::ranges::find(variants, true, &VariantInfo::isEnable);
    return found == variants.end() ? nullptr : &*found;
}

const VariantGroup* ProjectVariantGroups::GetGroup(std::string_view variantName) const {
    const auto found = std::ranges::find_if(data, [&](auto& group) { return group.Contains(variantName); });
    return found == data.end() ? nullptr : &*found;
}
bool ProjectVariantGroups::IsEnabledVariant(std::string_view variantName) const {
    // Only the first group that contains the name is asked. If another variant is enabled in it,
    // the answer is false.
    const VariantGroup* group = GetGroup(variantName);
    const VariantInfo* variant = group ? group->GetEnabledVariant() : nullptr;
    return variant && variant->variantName == variantName;
}
bool ProjectVariantGroups::CheckAssetBundleEnabled(const AssetBundleInfo& info) const {
    return std::ranges::any_of(data, [&](auto& group) {
        const VariantInfo* variant = group.GetEnabledVariant();
        return variant && has(variant->assetBundleNames, info.assetBundleName);
    });
}
engine::OrderedMap<std::string, const VariantGroup*> ProjectVariantGroups::ToAssetVariantDictionary() const {
    engine::OrderedMap<std::string, const VariantGroup*> groups;
    for (const VariantGroup& group : data) {
        auto add = [&](const std::vector<std::string>& assets) {
            // An empty key would be contained in every path, and `similarKey` would return it for
            // paths that have nothing to do with it.
            for (const std::string& asset : assets)
                if (!asset.empty()) groups.set(asset, &group);
        };
        for (const VariantInfo& variant : group.variants) add(variant.assets);
        add(group.defaultAssets);
    }
    return groups;
}

// The file

ResourcesManifest& ResourcesManifest::Instance() { return *shared; }

ResourcesManifest& ResourcesManifest::Load(const std::string& filePath) {
    // Damaged text throws out of here, after `read` has emptied the lists. `Build` is left to the
    // caller.
    if (const auto text = engine::files::read(filePath)) Instance().read(*text);
    return Instance();
}
void ResourcesManifest::read(std::string_view json) {
    Reset();
    try {
        engine::readRecord(json, this, engine::fieldType<ResourcesManifest>());
        for (const AssetBundleInfo& info : assetBundleInfos) checkFileName(info.fileName);
    } catch (const engine::DataError&) {
        // The record may have been filled halfway, or hold a refused file name; none of its
        // bundles may stay listed.
        Reset();
        throw;
    }
}
bool ResourcesManifest::SaveJson(const std::string& filePath) const {
    return engine::files::replace(filePath, engine::toRecordJson(*this));
}
void ResourcesManifest::Reset() {
    assetBundleInfos.clear();
    sceneInfos.clear();
    // Without a value the table counts as not built, which `GetAllAssetBundleInfo` logs. Both maps
    // point into the lists cleared above and must go with them.
    _assetDict.reset();
    _sceneDict.clear();
}
std::string ResourcesManifest::GetResVersion() { return engine::formatDate(engine::clock().local(), "yyyyMMddHHmmss"); }

engine::Routine ResourcesManifest::Build() {
    _assetDict.emplace();
    _sceneDict.clear();
    _assetVariantDict = variantGroups.ToAssetVariantDictionary();
    // Rounded up, so that there are at most 30 pauses: 100 bundles give a step of 4 and 25 pauses,
    // 30 give a step of 1 and 30 pauses. No bundles give 0, but then the loop with its division
    // does not run.
    const size_t step = (assetBundleInfos.size() + 29) / 30;
    for (size_t i = 0; i < assetBundleInfos.size(); ++i) {
        AssetBundleInfo& info = assetBundleInfos[i];
        // An asset may lie in several bundles, which are kept in manifest order. A scene keeps the
        // first bundle that lists it.
        for (const std::string& asset : info.assets) (*_assetDict)[asset].push_back(&info);
        for (const std::string& scene : info.scenes)
            if (!_sceneDict.contains(scene)) _sceneDict.set(scene, &info);
        if (i % step == 0) co_await engine::nextFrame();
    }
}

// Bundles by name

AssetBundleInfo* ResourcesManifest::GetAssetBundleInfo(std::string_view name) {
    for (AssetBundleInfo& info : assetBundleInfos)
        if (info.assetBundleName == name || info.fileName == name) return &info;
    return nullptr;
}
const std::vector<std::string>* ResourcesManifest::GetAllDependencies(std::string_view name) {
    const AssetBundleInfo* info = GetAssetBundleInfo(name);
    return info ? &info->dependencies : nullptr;
}
// Direct dependencies only, in listed order; those of the dependencies are not followed. Names
// without a bundle are left out.
ResourcesManifest::Infos ResourcesManifest::GetAllDependencyInfos(std::string_view name) {
    Infos all;
    if (const auto* dependencies = GetAllDependencies(name))
        for (const std::string& needed : *dependencies)
            if (AssetBundleInfo* dependency = GetAssetBundleInfo(needed)) all.push_back(dependency);
    return all;
}
ResourcesManifest::Infos ResourcesManifest::GetAllPreloadAssetBundleInfos() {
    Infos all;
    for (AssetBundleInfo& info : assetBundleInfos)
        if (info.isPreload) all.push_back(&info);
    return all;
}
int64_t ResourcesManifest::GetAssetBundleCRC(std::string_view name, const Fallback& fallback) {
    const AssetBundleInfo* info = GetAssetBundleInfo(name);
    // The fallback is asked only for a name that is not listed here, and may itself return none.
    if (!info && fallback) info = fallback(name);
    return info ? info->crc : 0;
}
// A bundle outside `assetBundlesWithVariant` is always valid. A listed one needs some group whose
// enabled variant names it.
bool ResourcesManifest::CheckValid(const AssetBundleInfo& info) const {
    return !has(assetBundlesWithVariant, info.fileName) || variantGroups.CheckAssetBundleEnabled(info);
}

std::string ResourcesManifest::RemapVariantName(const std::string& name) const {
    const std::vector<std::string> parts = engine::split(name, ".");
    if (variantGroups.IsEmpty() || parts.size() < 2 || variantGroups.IsEnabledVariant(parts[1])) return name;
    // With "sd" enabled and "hd" not, "ui.hd" becomes "ui.sd" if that is listed. The part before
    // the first dot must be the same; without a counterpart the name stays as it is.
    for (const std::string& other : assetBundlesWithVariant) {
        const std::vector<std::string> pieces = engine::split(other, ".");
        if (pieces.size() > 1 && pieces[0] == parts[0] && variantGroups.IsEnabledVariant(pieces[1])) return other;
    }
    return name;
}
AssetBundleInfo* ResourcesManifest::RemapAssetBundleInfo(AssetBundleInfo* info) {
    const std::string name = RemapVariantName(info->assetBundleName);
    // The result is null when the other name is listed as a variant but has no bundle; `info`
    // itself must not be null.
    return name == info->assetBundleName ? info : GetAssetBundleInfo(name);
}
const std::unordered_set<std::string>& ResourcesManifest::resourcesAssetHash() {
    // Made at the first call and then kept, so `resourcesAssets` has to be filled before.
    if (!_resourcesAssetHash) _resourcesAssetHash.emplace(resourcesAssets.begin(), resourcesAssets.end());
    return *_resourcesAssetHash;
}

// Assets and scenes

std::string ResourcesManifest::RemapEnableVariantAssetPath(const std::string& asset) {
    if (variantGroups.IsEmpty()) return asset;
    std::string path = asset;
    if (!_assetVariantDict.contains(path) && isGreedyMode) {
        const auto memo = _greedyDict.find(path);
        if (memo != _greedyDict.end()) {
            // The memo is shared with `GetAllAssetBundleInfo` and may hold "" or a path without
            // variants. Then the path goes back unchanged, and that method reads the memo itself.
            if (!_assetVariantDict.contains(memo->second)) return path;
            path = memo->second;
        } else if (const std::string* key = similarKey(_assetVariantDict, path)) {
            path = _greedyDict[asset] = *key;
        }
    }
    const VariantGroup* group = _assetVariantDict.get(path);
    const VariantInfo* variant = group ? group->GetEnabledVariant() : nullptr;
    // A path that already contains the name of the variant is not given its folder a second time.
    if (!variant || variant->variantName.empty() || path.find(variant->variantName) != std::string::npos) return path;
    const std::string file = path.substr(path.rfind('/') + 1);
    // With the variant "hd", "ui/icon.png" becomes "ui/hd/icon.png", but only if a group lists
    // that copy; otherwise the path found so far is used.
    const std::string copy = engine::replaceAll(path, file, variant->variantName + "/" + file);
    return _assetVariantDict.contains(copy) ? copy : path;
}

// The returned `bundles` points into `_assetDict` and is valid until the next `Build` or `Reset`.
ResourcesManifest::Found ResourcesManifest::GetAllAssetBundleInfo(const std::string& asset) {
    if (!_assetDict || _assetDict->empty()) {
        engine::logError("ResourceManifest AssetTable is null, can not load:", asset);
        return {};
    }
    const std::string path = RemapEnableVariantAssetPath(asset);
    if (const Infos* bundles = _assetDict->find(path)) return {bundles, path};
    if (isGreedyMode) {
        const auto memo = _greedyDict.find(path);
        if (memo != _greedyDict.end()) {
            // An empty memo is a known miss and saves another search through all keys. A
            // remembered path that is not in the table falls through to the search below.
            if (memo->second.empty()) return {};
            if (const Infos* bundles = _assetDict->find(memo->second)) return {bundles, memo->second};
        }
        if (const std::string* key = similarKey(*_assetDict, path)) {
            _greedyDict[path] = *key;
            return {_assetDict->find(*key), *key};
        }
    }
    _greedyDict[path] = "";
    return {};
}

SceneInfo* ResourcesManifest::GetSceneInfoBySceneName(std::string_view sceneName) {
    const auto found = std::ranges::find(sceneInfos, sceneName, &SceneInfo::sceneLevelName);
    return found == sceneInfos.end() ? nullptr : &*found;
}
AssetBundleInfo* ResourcesManifest::FindAssetBundleByScene(const SceneInfo* sceneInfo) {
    AssetBundleInfo* info = sceneInfo ? _sceneDict.get(sceneInfo->scenePath) : nullptr;
    // The extras become part of the bundle's own dependencies, so `GetAllDependencyInfos` returns
    // them only after this call. Repeated calls add nothing twice.
    if (info) addMissing(info->dependencies, sceneInfo->extraDependencies);
    return info;
}

}
