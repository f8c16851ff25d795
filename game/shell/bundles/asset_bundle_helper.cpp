#include "game/shell/bundles/asset_bundle_helper.h"

#include "engine/app/machine_clock.h"
#include "engine/core/faults.h"
#include "engine/data/files.h"
#include "game/foundation/setting_asset.h"
#include "game/shell/bundles/base_downloader.h"
#include "game/state/save/player_prefs_ex.h"

namespace zr {

void Logger::LogError(zr::ErrorCode code, const std::string& msg) {
    if (code != zr::ErrorCode::None && code != zr::ErrorCode::NotDefined) {
        *ErrorCode = code;
        engine::logFault(msg);
    } else {
        engine::logError(msg);
    }
    if (engine::logEnabled()) ErrorInfos->push_back({code, msg});
}

// The frame's budget

void Updater::Update() {
    *RealTimeAtFrameStartSinceStartup = engine::machineSeconds();
    BaseDownloader::UpdateAll();
}
bool Updater::Busy() { return engine::machineSeconds() - *RealTimeAtFrameStartSinceStartup > 0.016; }

// Files

std::string Utils::gameFolder() {
    const auto settings = SettingReader::ScriptableObject();
    return "/" + engine::lower(settings ? settings->GameName : "") + "/";
}

std::string Utils::IsCacheClearedKey() { return "IsCleared_" + engine::device().applicationVersion; }
void Utils::ClearObsoleteCache() {
    const auto settings = SettingReader::ScriptableObject();
    const std::string key = IsCacheClearedKey();
    if (!settings || !settings->IsClearCache || PlayerPrefsEx::GetInt(key) != 0) return;
    const bool exists = engine::files::exists(LOCAL_RES_PATH());
    engine::logInfo("Delete cached assetbundle: ", exists);
    if (exists) engine::files::removeFolder(LOCAL_RES_PATH());
    PlayerPrefsEx::SetInt(key, 1);
}

engine::Routine Utils::StartCopyInitialFile(std::string localName) {
    co_await FileHelper::CopyStreamingAssetsToFile(GetInitialFileFullName(localName), GetFileFullName(localName));
}

// Open bundles

AssetBundleHelper::Bundle AssetBundleHelper::GetCachedAssetBundle(AssetBundleInfo& info, const std::string& assetName) {
    if (info.hashCode != 0) {
        const auto known = cachedAssetBundleHashDic->find(info.hashCode);
        if (known != cachedAssetBundleHashDic->end()) {
            if (known->second) return known->second;
            cachedAssetBundleHashDic->erase(known);
        }
    }
    if (const Bundle bundle = cachedAssetBundleDic->get(info.assetBundleName)) {
        info.hashCode = bundle->GetHashCode();
        (*cachedAssetBundleHashDic)[info.hashCode] = bundle;
        return bundle;
    }
    if (!assetName.empty())
        for (const auto& [name, bundle] : *cachedAssetBundleDic)
            if (bundle && bundle->Contains(assetName)) return bundle;
    return nullptr;
}

AssetBundleHelper::Bundle AssetBundleHelper::LoadAssetBundle(AssetBundleInfo& info, const std::string& assetName) {
    if (info.assetBundleName.empty()) return nullptr;
    if (const Bundle open = GetCachedAssetBundle(info, assetName)) return open;
    const std::string local = Utils::GetFileFullName(info.fileName);
    if (!engine::files::exists(local))
        FileHelper::SyncCopyStreamingAssetsToFile(Utils::GetInitialFileFullName(info.fileName), local);
    return CreateFromFile(info, local);
}

AssetBundleHelper::Bundle AssetBundleHelper::CreateFromFile(const AssetBundleInfo& info, const std::string& file) {
    const int64_t length = engine::files::length(file).value_or(-1);
    if (length < 0 || length < info.size) return nullptr;
    if (length > info.size)
        Logger::LogError(ErrorCode::NotDefined, "Download size larger than should be! : " + info.assetBundleName);
    const Bundle bundle = AssetBundle::open(engine::files::read(file).value_or(""));
    CacheAssetBundle(bundle, info.assetBundleName);
    return bundle;
}
AssetBundleHelper::Bundle AssetBundleHelper::CreateFromMemory(AssetBundleInfo& info, std::string_view bytes) {
    if (const Bundle open = GetCachedAssetBundle(info)) return open;
    const Bundle bundle = AssetBundle::open(bytes, uint32_t(info.crc));
    CacheAssetBundle(bundle, info.assetBundleName);
    return bundle;
}
void AssetBundleHelper::CacheAssetBundle(const Bundle& bundle, const std::string& name) {
    if (!bundle) return;
    bundle->name = name;
    cachedAssetBundleDic->set(name, bundle);
}
void AssetBundleHelper::DisposeAssetBundle(const Bundle& bundle, bool unloadAllAssets) {
    cachedAssetBundleDic->erase(bundle->name);
    if (AssetBundleInfo* info = ResourcesManifest::Instance().GetAssetBundleInfo(bundle->name)) info->hashCode = 0;
    bundle->Unload(unloadAllAssets);
}

}
