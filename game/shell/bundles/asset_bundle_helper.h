#pragma once
#include "game/prelude.h"
#include "game/shell/bundles/asset_bundle.h"
#include "game/shell/bundles/file_helper.h"
#include "game/shell/bundles/resources_manifest.h"

namespace zr {

enum class ErrorCode { None, HttpOrNetworkError, NotFound, ManifestNull, ExceptionError, NotDefined, NotInitialized };

/// The log of the bundle library. A serious error stays noted for the rest of the run: the start-up then counts as
/// failed, and packaged resources serve alone.
class Logger {
public:
    static inline engine::Static<zr::ErrorCode> ErrorCode;  ///< the last serious one
    struct ErrorInfo {
        zr::ErrorCode code;
        std::string msg;
    };
    static inline engine::Static<std::vector<ErrorInfo>> ErrorInfos;  ///< none are added while the log is off
    static void LogError(zr::ErrorCode code, const std::string& msg);

    // "{0}" stands for the first argument
    template <class... A>
    static void LogError(const char* format, const A&... args) {
        LogError(zr::ErrorCode::NotDefined, engine::format(format, args...));
    }
    template <class... A>
    static void LogWarning(const char* format, const A&... args) {
        engine::logWarning(engine::format(format, args...));
    }
    template <class... A>
    static void Log(const char* format, const A&... args) {
        engine::logInfo(engine::format(format, args...));
    }
};

/// Long start-up work asks whether this frame has used its 16 ms.
class Updater {
public:
    static void Update();  ///< once a frame; also moves the downloads on
    static bool Busy();

private:
    static inline engine::Static<double> RealTimeAtFrameStartSinceStartup;
};

/// Where the files of bundles lie: shipped with the game, and copied to where they can be opened.
class Utils {
public:
    static std::string LOCAL_RES_PATH() { return Platform::PERSISTENT_DATA_PATH() + "/AssetBundle"; }
    static std::string LOCAL_CACHE_PATH() { return LOCAL_RES_PATH() + "/Cache"; }
    static std::string INITIAL_PATH() { return Platform::STREAMING_ASSETS_PATH() + "/AssetBundle"; }
    static std::string gameFolder();  ///< with a slash at the end
    static std::string GetFileFullName(const std::string& file) { return LOCAL_RES_PATH() + gameFolder() + file; }
    static std::string GetInitialFileFullName(const std::string& file) { return INITIAL_PATH() + gameFolder() + file; }
    static constexpr const char* MAIN_CONFIG_NAME_ARRAY[] = {"AssetBundle", "ResourcesManifest.cfg"};
    static inline engine::Static<bool> hasInput;
    static std::string IsCacheClearedKey();
    static void ClearObsoleteCache();  ///< once for each version of the game, when the settings want it
    static engine::Routine StartCopyInitialFile(std::string localName);
};

/// The open bundles.
class AssetBundleHelper {
public:
    using Bundle = Ref<AssetBundle>;
    static Bundle GetCachedAssetBundle(AssetBundleInfo& info, const std::string& assetName = "");
    /// The open one, or the local file's; that one is copied from the package when it is missing.
    static Bundle LoadAssetBundle(AssetBundleInfo& info, const std::string& assetName = "");
    static Bundle GetFromCacheOrFromFile(AssetBundleInfo& info) { return LoadAssetBundle(info); }
    static Bundle CreateFromFile(const AssetBundleInfo& info, const std::string& file);
    static Bundle CreateFromMemory(AssetBundleInfo& info, std::string_view bytes);
    static void CacheAssetBundle(const Bundle& bundle, const std::string& name);
    static void DisposeAssetBundle(const Bundle& bundle, bool unloadAllAssets);

private:
    static inline engine::Static<engine::OrderedMap<std::string, Bundle>> cachedAssetBundleDic;
    static inline engine::Static<std::unordered_map<int, Bundle>> cachedAssetBundleHashDic;
};

}
