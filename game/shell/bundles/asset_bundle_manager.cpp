/*
 * Brings the shipped bundles into the local folder at start-up, then answers asset requests from
 * them. The launch routine reads the manifest and copies in two passes, preload bundles first, and
 * its flags decide when loads are let through. A load turns a path into the bundles that list it,
 * opens the dependencies of one and then the bundle itself, and asks it for the asset. Where no
 * bundle opens, TryLoadAsset and LoadAssetPromise hand over to the download routines, which run on
 * this object.
 */
#include "game/shell/bundles/asset_bundle_manager.h"

#include "engine/data/files.h"
#include "engine/data/json.h"
#include "game/shell/bundles/asset_bundle_helper.h"
#include "game/shell/bundles/base_downloader.h"

namespace zr {

namespace {
/// Bundles hold files under their packaged paths, the manifest lists them below the base path.
std::string packagedPath(const std::string& realPath) {
    // With a base of "Assets/Res/", "Assets/Res/ui/a.png" becomes "ui/a.png"; a path without that
    // prefix comes back unchanged.
    const std::string base = ResourcesManager::BASE_PATH();
    return realPath.starts_with(base) ? realPath.substr(base.size()) : realPath;
}
}

// The empty name leaves just the folder, so ResRoot() + fileName is the same path as
// GetFileFullName(fileName).
std::string AssetBundleManager::ResRoot() { return Utils::GetFileFullName(""); }

// Start

void AssetBundleManager::onFirstFrame() { startRoutine(launch()); }
// Downloads are only queued when they are asked for; this call each frame is what gets them
// started and finished.
void AssetBundleManager::onFrame() { Updater::Update(); }

engine::Routine AssetBundleManager::launch() {
    // Comes before the copying, so that clearing cannot take away files that this run has just put
    // in place.
    Utils::ClearObsoleteCache();
    ResourcesManifest& manifest = ResourcesManifest::Instance();
    if (const auto file = engine::load<engine::TextAsset>("ResourcesManifest.cfg")) {
        try {
            manifest.read(file->text);
        } catch (const engine::DataError& error) {
            // Unreadable text does not end the launch: the error is logged, and the routine goes
            // on to its final flags, so that whoever polls WaitForLaunch is released.
            Logger::LogError(ErrorCode::ManifestNull, engine::concat("ResourcesManifest.cfg: ", error.what()));
        }
    }
    co_await manifest.Build();
    co_await CopyAllInitialFiles(manifest, true);
    // From here canLoad() lets requests through, although the second pass is still copying the
    // other bundles.
    isPreloadAssetReady = true;
    co_await CopyAllInitialFiles(manifest, false);
    isLaunching = false;
    // Errors logged by other code during the launch count too, since the logger's code is shared
    // by the whole game. One of the two flags ends up true in either case.
    isReady = *Logger::ErrorCode == ErrorCode::None;
    isFailed = !isReady;
}

// The manifest is taken by value: the routine sleeps between files, and its loop must not depend
// on a list that others may change meanwhile.
engine::Routine AssetBundleManager::CopyAllInitialFiles(ResourcesManifest current, bool onlyForPreload) {
    engine::logInfo("   => CopyAllInitialFiles : copy assetbundle");
    for (const AssetBundleInfo& info : current.assetBundleInfos) {
        if (info.isPreload != onlyForPreload || info.fileName.empty()) continue;
        engine::logInfo("    => CopyAllInitialFiles : ", info.assetBundleName);
        // For a file name "ui/main.ab" the folder ends in "/ui"; a name without a slash gives the
        // game folder itself.
        const std::string file = Utils::GetFileFullName(info.fileName), folder = file.substr(0, file.rfind('/'));
        // The list outlives a single pass. Without it, the second pass would delete a folder that
        // the first one has just filled, along with the preload bundles in it.
        const bool isOurs = std::ranges::find(newDirectories, folder) != newDirectories.end();
        if (engine::files::exists(folder) && !isOurs) {
            engine::logInfo("   Delete directory:", folder);
            engine::files::removeFolder(folder);
        }
        if (!engine::files::exists(folder)) {
            engine::files::makeFolders(folder);
            newDirectories.push_back(folder);
        }
        while (Updater::Busy()) co_await engine::nextFrame();
        co_await Utils::StartCopyInitialFile(info.fileName);
    }
    engine::logInfo(" => CopyAllInitialFiles onlyForPreload:", onlyForPreload, " End");
}

// Assets

Ref<AssetBundle> AssetBundleManager::LoadAssetBundleAndDependencies(AssetBundleInfo* info, bool logError) {
    // A missing bundle record is reported even when logError is false; that switch covers only
    // dependencies that cannot be opened.
    if (!info || info->assetBundleName.empty()) {
        Logger::LogError(ErrorCode::NotDefined, "assetbundlename is null!");
        return nullptr;
    }
    ResourcesManifest& manifest = ResourcesManifest::Instance();
    for (AssetBundleInfo* dependency : manifest.GetAllDependencyInfos(*info)) {
        // A dependency that does not open is passed over when CheckValid turns it down, as it
        // belongs to a variant not in force. Any other one makes the whole load fail.
        if (AssetBundleHelper::LoadAssetBundle(*dependency) || !manifest.CheckValid(*dependency)) continue;
        if (logError)
            Logger::LogError(ErrorCode::NotDefined, info->assetBundleName +
                                                        "'s Dependency AssetBundle can't find. Name is " +
                                                        dependency->ToString() + "!");
        return nullptr;
    }
    return AssetBundleHelper::LoadAssetBundle(*info);
}

ResourcesManifest::Found AssetBundleManager::FindAllAssetBundleNameByAsset(const std::string& asset) {
    return ResourcesManifest::Instance().GetAllAssetBundleInfo(asset);
}

AssetBundleManager::Asset AssetBundleManager::LoadAsset(const std::string& asset, const engine::TypeInfo& type,
                                                        bool logError) {
    // Null stands for every kind of miss here: too early, not listed, not opened or an exception,
    // which is logged and goes no further.
    if (!canLoad()) return nullptr;
    try {
        const auto found = FindAllAssetBundleNameByAsset(engine::lower(asset));
        if (found.bundles)
            for (AssetBundleInfo* info : *found.bundles)
                if (const auto bundle = LoadAssetBundleAndDependencies(info, logError))
                    return bundle->LoadAsset(packagedPath(found.realPath), type);  // the first that opens decides
    } catch (const std::exception& error) { Logger::LogError(ErrorCode::ExceptionError, error.what()); }
    return nullptr;
}

// Answers at once and never waits. Null may only mean "not yet": when bundles are listed but none
// opens, a routine is started for them, and a later call can succeed.
AssetBundleManager::Asset AssetBundleManager::TryLoadAsset(const std::string& asset, const engine::TypeInfo& type) {
    const auto found = FindAllAssetBundleNameByAsset(engine::lower(asset));
    if (!found.bundles || found.bundles->empty()) return nullptr;
    for (AssetBundleInfo* info : *found.bundles)
        if (const auto bundle = LoadAssetBundleAndDependencies(info, true))
            return bundle->LoadAsset(packagedPath(found.realPath), type);
    // The routine takes the list by value, because it goes on after this call has returned. No
    // handlers are passed, so the caller hears nothing of its outcome.
    startRoutine(AssetBundleDownloadHelper::PreloadGivenAssetBundlesCoroutine(
        *found.bundles, /*loadProgressAction=*/{}, /*onFinished=*/{}, /*reject=*/{}, /*isPreload=*/false));
    return nullptr;
}

engine::Promise<AssetBundleManager::Asset> AssetBundleManager::LoadAssetPromise(
    const std::string& asset, const engine::TypeInfo& type, ResourcesManager::RetryHook onClickRetry) {
    // The first hook given stays for the whole game; hooks passed by later calls are ignored while
    // one is set.
    if (!*AssetBundleDelegates::OnClickRetry) *AssetBundleDelegates::OnClickRetry = std::move(onClickRetry);
    engine::Promise<Asset> promise;
    if (!canLoad()) {
        promise.reject(engine::concat(type.cppName, " is NOT ready"));
        return promise;
    }
    const std::string path = engine::lower(asset);
    const auto found = FindAllAssetBundleNameByAsset(path);
    if (!found.bundles || found.bundles->empty()) {
        promise.reject("can NOT find asset's assetbundles:" + path);
        return promise;
    }
    // Every path that ends with an asset or null goes through here, so a null asset always becomes
    // a rejection and callers never receive an empty success.
    auto answer = [promise, path](const Asset& loaded) mutable {
        if (loaded)
            promise.resolve(loaded);
        else
            promise.reject("Failed load asset from assetbundle:" + path);
    };
    const std::string real = packagedPath(found.realPath);
    for (AssetBundleInfo* info : *found.bundles)
        if (const auto bundle = LoadAssetBundleAndDependencies(info, true)) {
            // The path as asked is tried first, and the path the manifest resolved it to only when
            // that gives nothing.
            const Asset asked = bundle->LoadAsset(packagedPath(path), type);  // before the variant in force
            answer(asked ? asked : bundle->LoadAsset(real, type));
            return promise;
        }
    // Only the first listed bundle is fetched. The type is kept by address, so it must outlive the
    // request.
    LoadAssetBundleFromWebPromise(found.bundles->front())
        .then([=, type = &type](const Ref<AssetBundle>& bundle) mutable {
            // The download can succeed and still deliver a null bundle, which is turned into a
            // rejection like a missing asset.
            answer(bundle ? bundle->LoadAsset(real, *type) : nullptr);
        })
        .fail([=, this, type = &type, self = Ref(this)](const std::string& reason) mutable {
            if (!*AssetBundleDelegates::OnClickRetry) return promise.reject(reason);
            // The promise stays open while the player decides. A yes runs the whole request again
            // and passes its outcome to the first promise; if that fails too, the hook is asked
            // once more. The manager is checked through self, since the answer may come much
            // later.
            const auto retry = [=, asked = found.realPath](bool again) mutable {
                if (!again || !self) return;
                LoadAssetPromise(asked, *type)
                    .then([promise](const Asset& loaded) mutable { promise.resolve(loaded); })
                    .fail([promise](const std::string& failure) mutable { promise.reject(failure); });
            };
            // A hook that throws would otherwise leave the caller waiting for an answer that
            // nobody gives.
            try {
                (*AssetBundleDelegates::OnClickRetry)(retry);
            } catch (const std::exception& error) { promise.reject(error.what()); }
        });
    return promise;
}

// Turns the two callbacks of the download routine into one promise. It may resolve with null, so
// users have to check the bundle.
engine::Promise<Ref<AssetBundle>> AssetBundleManager::LoadAssetBundleFromWebPromise(AssetBundleInfo* info) {
    engine::Promise<Ref<AssetBundle>> promise;
    startRoutine(AssetBundleDownloadHelper::PreloadAssetBundleWithDependenciesCoroutine(
        info, [promise](const Ref<AssetBundle>& bundle) mutable { promise.resolve(bundle); },
        [promise](const std::string& reason) mutable { promise.reject(reason); }));
    return promise;
}

bool AssetBundleManager::CheckIsSceneReady(const std::string& sceneName, const std::vector<std::string>& extraDeps) {
    ResourcesManifest& manifest = ResourcesManifest::Instance();
    SceneInfo* scene = manifest.GetSceneInfoBySceneName(sceneName);
    // A scene that the manifest does not know has nothing to wait for, and so counts as ready. The
    // same holds below for one without a bundle.
    if (!scene) return true;
    // Must come before the bundles are opened, so that the extra dependencies can be taken into
    // account.
    scene->SetExtraDependencies(extraDeps);
    AssetBundleInfo* bundle = manifest.FindAssetBundleByScene(scene);
    // The check really opens the bundle and its dependencies. It stays quiet about missing ones,
    // as "not ready" is an ordinary answer here.
    return !bundle || LoadAssetBundleAndDependencies(bundle, false);
}

}
