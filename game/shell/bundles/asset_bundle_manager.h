#pragma once
#include "engine/core/promise.h"
#include "game/foundation/singletons.h"
#include "game/shell/bundles/resources_manifest.h"
#include "game/shell/resources_manager.h"

namespace zr {

class AssetBundle;

struct AssetBundleDelegates {
    /// Asks the player whether a failed download is tried again. Without it, failures are reported at once.
    static inline engine::Static<ResourcesManager::RetryHook> OnClickRetry;
    static inline engine::Static<
        std::function<void(std::string_view bytes, const std::string& url, const std::string& fileName)>>
        OnDownloadedAssetBundle;
    static inline engine::Static<std::function<bool(const std::string& name)>> IsAssetBundleShouldBeCached;
};

/// Keeps the asset bundles: brings the shipped ones to where they can be opened, and answers what lies in them. It
/// lives for the whole run, so page switches run their routines on it.
class AssetBundleManager : public MonoSingleton<AssetBundleManager> {
public:
    using Asset = Ref<engine::Asset>;

    bool isReady = false;              ///< all shipped bundles are in place
    bool isFailed = false;             ///< a serious error came in the way: packaged resources serve alone
    bool isPreloadAssetReady = false;  ///< those that the first page needs are
    bool isLaunching = true;
    bool WaitForLaunch() const { return isReady || isFailed; }
    bool canLoad() const { return isReady || isPreloadAssetReady; }

    static std::string ResRoot();  ///< the local bundle folder, with a slash at the end
    virtual engine::Routine CopyAllInitialFiles(ResourcesManifest current, bool onlyForPreload);

    /// The bundles that list an asset, by its path in small letters.
    static ResourcesManifest::Found FindAllAssetBundleNameByAsset(const std::string& asset);
    Asset LoadAsset(const std::string& asset, const engine::TypeInfo& type, bool logError);
    Asset TryLoadAsset(const std::string& asset, const engine::TypeInfo& type);  ///< fetches missing bundles for later
    engine::Promise<Asset> LoadAssetPromise(const std::string& asset, const engine::TypeInfo& type,
                                            ResourcesManager::RetryHook onClickRetry = {});
    engine::Promise<Ref<AssetBundle>> LoadAssetBundleFromWebPromise(AssetBundleInfo* info);
    bool CheckIsSceneReady(const std::string& sceneName, const std::vector<std::string>& extraDeps = {});

protected:
    void onFirstFrame() override;
    void onFrame() override;

private:
    engine::Routine launch();
    Ref<AssetBundle> LoadAssetBundleAndDependencies(AssetBundleInfo* info, bool logError);
    std::vector<std::string> newDirectories;  // made in this run
};

}
