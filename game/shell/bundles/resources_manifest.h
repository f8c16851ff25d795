#pragma once
#include <unordered_set>

#include "game/prelude.h"

namespace zr {

/// One asset bundle of the package. Paths of assets are in small letters and begin with the base path.
struct AssetBundleInfo {
    std::string assetBundleName, fileName;  ///< the file lies below the game's bundle folder
    std::vector<std::string> assets, scenes, dependencies;
    int64_t crc = 0, size = 0;
    bool isPreload = false;  ///< needed before the first page
    int hashCode = 0;        ///< of the open bundle
    FIELDS(assetBundleName, fileName, assets, scenes, dependencies, crc, size, isPreload, hashCode)

    std::string ToString() const;
};

struct SceneInfo {
    std::string sceneLevelName, scenePath;
    std::vector<std::string> extraDependencies;
    FIELDS(sceneLevelName, scenePath, extraDependencies)

    void SetExtraDependencies(const std::vector<std::string>& deps);
};

struct VariantInfo {
    std::string variantName;
    bool isEnable = false;
    std::vector<std::string> assets, assetBundleNames;
    FIELDS(variantName, isEnable, assets, assetBundleNames)

    std::string ToString() const { return engine::format("Variant : {0}    isEnable : {1}", variantName, isEnable); }
};

/// Alternative copies of the same assets, of which one is in force.
struct VariantGroup {
    std::string groupName;
    std::vector<VariantInfo> variants;
    std::vector<std::string> defaultAssets;
    FIELDS(groupName, variants, defaultAssets)

    std::string ToString() const { return "VariantGroup : " + groupName; }
    bool Contains(std::string_view variantName) const;
    const VariantInfo* GetEnabledVariant() const;
};

struct ProjectVariantGroups {
    std::vector<VariantGroup> data;
    FIELDS(data)

    bool IsEmpty() const { return data.empty(); }
    bool IsNotEmpty() const { return !IsEmpty(); }
    const VariantGroup* GetGroup(std::string_view variantName) const;
    bool IsEnabledVariant(std::string_view variantName) const;
    bool CheckAssetBundleEnabled(const AssetBundleInfo& info) const;
    engine::OrderedMap<std::string, const VariantGroup*> ToAssetVariantDictionary() const;
};

/// Says which bundle holds an asset or a scene, and what it needs besides. Read from "ResourcesManifest.cfg"; a package
/// without that file has no bundles. Look-ups work once `Build` is over.
class ResourcesManifest {
public:
    using Infos = std::vector<AssetBundleInfo*>;

    std::string version, assetBundleLocateBasePath;
    bool isGreedyMode = false;  ///< a part of a listed path is enough
    bool isUsingLRU = false;    ///< fetched bundles are handed to `AssetBundleDelegates::OnDownloadedAssetBundle`
    std::vector<std::string> resourcesAssets;  ///< never looked up in bundles
    bool enableChecker = false;
    ProjectVariantGroups variantGroups;
    std::vector<std::string> assetBundlesWithVariant;
    std::vector<AssetBundleInfo> assetBundleInfos;
    std::vector<SceneInfo> sceneInfos;
    FIELDS(version, assetBundleLocateBasePath, isGreedyMode, isUsingLRU, resourcesAssets, enableChecker, variantGroups,
           assetBundlesWithVariant, assetBundleInfos, sceneInfos)

    static ResourcesManifest& Instance();
    static ResourcesManifest& Load(const std::string& filePath);  ///< a missing file changes nothing
    /// Throws engine::DataError and lists no bundle when the text is damaged, or a file name leaves the bundle folder.
    void read(std::string_view json);
    bool Save() const { return true; }  ///< the packaged manifest is never written
    bool SaveJson(const std::string& filePath) const;
    void Reset();
    engine::Routine Build();             ///< spread over at most 31 frames
    static std::string GetResVersion();  ///< fourteen digits of the local time

    // Bundles by name
    AssetBundleInfo* GetAssetBundleInfo(std::string_view name);                 ///< or by file name
    const std::vector<std::string>* GetAllDependencies(std::string_view name);  ///< none for an unknown bundle
    Infos GetAllDependencyInfos(std::string_view name);
    Infos GetAllDependencyInfos(const AssetBundleInfo& info) { return GetAllDependencyInfos(info.assetBundleName); }
    Infos GetAllPreloadAssetBundleInfos();
    using Fallback = std::function<const AssetBundleInfo*(std::string_view name)>;
    int64_t GetAssetBundleCRC(std::string_view name, const Fallback& fallback = {});  ///< 0 for an unknown bundle
    bool CheckValid(const AssetBundleInfo& info) const;  ///< false for a bundle of a variant that is not in force
    bool IsActiveVariant(std::string_view variantName) const { return variantGroups.IsEnabledVariant(variantName); }
    std::string RemapVariantName(const std::string& name) const;
    AssetBundleInfo* RemapAssetBundleInfo(AssetBundleInfo* info);
    const std::unordered_set<std::string>& resourcesAssetHash();  ///< of `resourcesAssets`
    const engine::OrderedMap<std::string, const VariantGroup*>& AssetVariantDict() const { return _assetVariantDict; }

    // What holds an asset or a scene
    struct Found {
        const Infos* bundles = nullptr;
        std::string realPath;
    };
    Found GetAllAssetBundleInfo(const std::string& asset);
    std::string RemapEnableVariantAssetPath(const std::string& asset);
    SceneInfo* GetSceneInfoBySceneName(std::string_view sceneName);
    AssetBundleInfo* FindAssetBundleByScene(const SceneInfo* sceneInfo);
    AssetBundleInfo* FindAssetBundleByScene(std::string_view sceneName) {
        return FindAssetBundleByScene(GetSceneInfoBySceneName(sceneName));
    }

private:
    std::optional<std::unordered_set<std::string>> _resourcesAssetHash;
    std::optional<engine::OrderedMap<std::string, Infos>> _assetDict;
    engine::OrderedMap<std::string, AssetBundleInfo*> _sceneDict;
    engine::OrderedMap<std::string, const VariantGroup*> _assetVariantDict;
    std::unordered_map<std::string, std::string> _greedyDict;  // a part to the whole path; "" for a miss
};

}
