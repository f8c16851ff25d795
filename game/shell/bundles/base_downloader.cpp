/*
 * Fetches bundles through one shared queue and hands them to the routines that wait for them. A
 * preload routine first asks for an open or local bundle; failing that, it queues a downloader by
 * url and sleeps until it is done. UpdateAll starts queued downloaders, polls the running ones and
 * calls their handlers. One kind of downloader streams to the save path and can resume, the other
 * gathers the bytes in memory and opens the bundle from them. Worker threads write only to a
 * shared Transfer or Body, while status and error are set outside them.
 */
#include "game/shell/bundles/base_downloader.h"

#include <atomic>

#include "engine/data/files.h"
#include "engine/host/host.h"
#include "game/foundation/setting_asset.h"
#include "game/shell/bundles/asset_bundle_helper.h"
#include "game/shell/bundles/asset_bundle_manager.h"

namespace zr {

// The queue

float BaseDownloader::progress() const {
    // An unknown size gives 0 rather than a division by zero; 512 of 2048 bytes give 0.25.
    const int64_t size = info.assetBundleInfo ? info.assetBundleInfo->size : 0;
    return size > 0 ? float(downloadedBytes) / float(size) : 0;
}

// Keeps one downloader for each url: a second request joins the one that is waiting, running or
// done. Only a failed one is replaced, which is what lets a retry loop ask again with the same
// url.
BaseDownloader::Ptr BaseDownloader::DownloadAsync(const RequestInfo& info, engine::Handler<BaseDownloader&> completed) {
    Queue& all = **queue;
    Ptr downloader = all.Cache.get(info.url);
    if (downloader && downloader->status != RequestStatus::Failed) {
        engine::logWarning("HttpWebRequestDownloader url ", info.url, " already exist.");
    } else {
        const auto settings = SettingReader::ScriptableObject();
        // Without settings the choice falls on the downloader that works in memory, which can also
        // read local paths.
        if (settings && settings->ResLoadFrom != SettingAsset::WebResLoadFrom::LocalStreamingAssets)
            downloader = std::make_shared<HttpWebRequestDownloader>();
        else
            downloader = std::make_shared<VestaWebRequestDownloader>();
        downloader->info = info;
        // Nothing is sent yet; the next UpdateAll with a free place starts it.
        all.Prepared.push_back(downloader);
        all.Cache.set(info.url, downloader);
    }
    downloader->completed.add(std::move(completed));
    return downloader;
}

void BaseDownloader::UpdateAll() {
    // This copy of the pointer keeps the queue alive for the whole call, whatever the handlers
    // below do.
    const std::shared_ptr<Queue> all = *queue;
    while (!all->Prepared.empty() && all->Progressing.size() < MaxDownloads) {
        const Ptr next = all->Prepared.front();
        all->Prepared.pop_front();
        all->Progressing.push_back(next);
        // Start may finish at once, for instance when the file is already complete. Such a
        // downloader is still in Progressing, so the loop below reports it in the same call.
        next->Start();
    }
    const double now = engine::clock().realSeconds;
    if (all->Progressing.empty()) {
        if (all->Cache.empty()) return;
        // Once nothing runs, the finished downloaders are forgotten. The byte count starts again
        // at zero, and a later request for the same url gets a new downloader.
        all->Cache.clear();
        all->lastTotalDownloadedBytes = 0;
        all->lastSampleTime = now;
        return;
    }
    // Walks over a copy, because finished downloaders are erased from the real list inside the
    // loop.
    for (const Ptr& running : std::vector(all->Progressing)) {
        running->UpdateProgress();
        if (running->updated) running->updated(*running);
        if (!running->isDone()) continue;
        if (running->status == RequestStatus::Success)
            engine::logInfo("Success to download ", running->info.url);
        else
            Logger::LogError(ErrorCode::NotDefined,
                             engine::concat("Unable to download ", running->info.url, " with error ", running->error));
        // Taken out before its handlers run, so they see a queue that no longer counts it as
        // running.
        std::erase(all->Progressing, running);
        running->Complete();
    }
    // Sampled at most once a second: with 3000 bytes at the last sample and 5000 now, the
    // bandwidth becomes 2000.
    if (now - all->lastSampleTime >= 1) {
        const int64_t total = TotalDownloadedBytes();
        all->TotalBandwidth = total - all->lastTotalDownloadedBytes;
        all->lastTotalDownloadedBytes = total;
        all->lastSampleTime = now;
    }
}

void BaseDownloader::Complete() {
    // The handlers are moved out before they are called, so none runs twice, and one added
    // meanwhile does not disturb the running call.
    const auto all = std::exchange(completed, {});
    all(*this);
}

int64_t BaseDownloader::TotalDownloadedBytes() {
    int64_t total = 0;
    // Finished downloaders count as well, until UpdateAll clears the cache.
    for (const auto& [url, downloader] : (*queue)->Cache) total += downloader->downloadedBytes;
    return total;
}
int64_t BaseDownloader::TotalBandwidth() { return (*queue)->TotalBandwidth; }

// To a file

struct HttpWebRequestDownloader::Transfer {
    explicit Transfer(const std::string& path) : file(path) {}
    engine::files::Stream file;  // written by the worker thread until the request is done
    // Atomic, because the worker thread moves it on while UpdateProgress reads it. It counts from
    // the start of the file, so resumed bytes are included.
    std::atomic<int64_t> position = 0;
    // Zero means that the whole file was asked for.
    int64_t askedFrom = 0;
    bool begun = false, isWrongRange = false;

    // Receives the body piece by piece on the worker thread; false breaks off the transfer.
    bool take(const engine::WebAnswer& head, std::string_view piece) {
        // Passed over without writing, so that the text of an error page never ends up in a partly
        // loaded bundle.
        if (head.status >= 400) return true;  // the body of an error page
        // Only the first piece settles where writing begins. With 1000 bytes on disk, byte 999
        // onwards was asked for: a 206 answer starting at 999 cuts the file to 999 bytes and
        // appends, while a 200 answer cuts it to zero and writes everything anew.
        if (!std::exchange(begun, true)) {
            // Only this answer goes on where the file ends; one without a range holds the whole bundle.
            const bool continues = head.status == 206 &&
                                   head.header("Content-Range").starts_with(engine::concat("bytes ", askedFrom, "-"));
            // A 206 answer that starts elsewhere would leave a hole or an overlap, so nothing is
            // written, and finish() asks again without a range.
            isWrongRange = head.status == 206 && !continues;
            if (isWrongRange) return false;
            position = continues ? askedFrom : 0;
            if (!file.truncate(position) || !file.seek(position)) return false;
        }
        position += int64_t(piece.size());
        return file.write(piece);
    }
};

void HttpWebRequestDownloader::Start() {
    engine::logInfo("Start download ", info.url);
    status = RequestStatus::Progressing;
    const int64_t there = engine::files::length(info.savePath).value_or(0), size = info.assetBundleInfo->size;
    // A file of the expected length counts as complete, and no request is sent.
    if (size > 0 && there == size) {
        downloadedBytes = there;
        status = RequestStatus::Success;
        return;
    }
    transfer_ = std::make_shared<Transfer>(info.savePath);
    if (!transfer_->file.isOpen()) {
        error = "cannot write " + info.savePath;
        status = RequestStatus::Failed;
        return;
    }
    engine::WebQuery query{.url = info.url};
    // If the size is unknown and the file is in fact complete, a range that starts at its end
    // could not be satisfied; asking from the last byte still gets a normal answer. A file longer
    // than expected is asked for as a whole.
    if (there > 1 && (size == 0 || there < size)) {  // the last byte comes again
        transfer_->askedFrom = there - 1;
        query.headers.emplace_back("Range", engine::concat("bytes=", there - 1, "-"));
    }
    // The worker shares ownership of the transfer and does not touch the downloader, so pieces can
    // still arrive after the downloader has let go of it.
    query.onPiece = [transfer = transfer_](const engine::WebAnswer& head, std::string_view piece) {
        return transfer->take(head, piece);
    };
    _request = engine::send(std::move(query));
}

void HttpWebRequestDownloader::UpdateProgress() {
    // Start can end without a transfer, when the file was complete or could not be opened; there
    // is nothing to poll then.
    if (isDone() || !transfer_) return;
    downloadedBytes = transfer_->position;
    if (_request.done()) finish();
}

void HttpWebRequestDownloader::finish() {
    const engine::WebAnswer& answer = _request.answer();
    // Has to be worked out before the transfer is released below.
    const bool isRangeRefused = transfer_->askedFrom > 0 && (answer.status == 416 || transfer_->isWrongRange);
    transfer_->file.flush();
    transfer_.reset();
    // With the file gone, Start finds length 0 and sends no range, so this branch cannot be taken
    // a second time in a row.
    if (isRangeRefused && engine::files::remove(info.savePath)) return Start();  // from the first byte
    // Failure is assumed first, so each early return below only has to give its error.
    status = RequestStatus::Failed;
    if (!answer.ok()) {  // what has come so far is kept: the next try goes on there
        error = answer.error.empty() ? engine::concat("status ", answer.status) : answer.error;
        return;
    }
    int64_t& size = info.assetBundleInfo->size;
    // An unknown size is learned from the first complete answer and kept in the bundle's record,
    // where later starts compare against it.
    if (size == 0) size = downloadedBytes;
    if (downloadedBytes != size) {
        error = engine::concat("HttpWebRequestDownloader length ", downloadedBytes, " mismatch to ", size);
        // A bundle of the wrong length is not worth resuming; removing it makes the next try start
        // from the first byte.
        engine::files::remove(info.savePath);
        return;
    }
    status = RequestStatus::Success;
}

// To the memory

struct VestaWebRequestDownloader::Body {
    std::string bytes;  // written by the worker thread until the request is done
    // Lets the progress be read without touching the string, which may be growing on the worker
    // thread.
    std::atomic<int64_t> length = 0;
};

void VestaWebRequestDownloader::UpdateProgress() {
    // There is no body for a local file or once the answer is in; the count set by open() then
    // stands.
    if (body_) downloadedBytes = body_->length;
}

void VestaWebRequestDownloader::Start() {
    engine::logInfo("Start download ", info.url);
    status = RequestStatus::Progressing;
    // Anything but a web address is taken as a local path and read on the spot, so the downloader
    // is done before Start returns.
    if (!info.url.starts_with("http")) {
        if (const auto bytes = engine::files::read(info.url)) return open(*bytes);
        error = "Not found:404    " + info.url;
        status = RequestStatus::Failed;
        return;
    }
    body_ = std::make_shared<Body>();
    engine::WebQuery query{.url = info.url};
    query.onPiece = [body = body_, limit = query.limit](const engine::WebAnswer&, std::string_view piece) {
        body->bytes += piece;
        body->length = int64_t(body->bytes.size());
        // The total is checked after the piece is added; going over the query's own limit breaks
        // off the transfer.
        return body->bytes.size() <= limit;
    };
    // The queue holds this downloader until it is done, which keeps the captured pointer valid up
    // to the answer.
    engine::send(std::move(query), AssetBundleManager::Instance(), [this](const engine::WebAnswer& answer) {
        // Moving the body out ends the progress polling, and the local owner keeps the bytes alive
        // while open() reads them through a view.
        const std::shared_ptr<Body> body = std::move(body_);
        if (answer.ok()) return open(body->bytes);
        error = answer.status == 404 ? "Not found:404    " + info.url : "Fail: " + answer.error;
        status = RequestStatus::Failed;
    });
}

void VestaWebRequestDownloader::open(std::string_view bytes) {
    downloadedBytes = int64_t(bytes.size());
    // In this mode the raw bytes go to the registered handler as well. If none is set, that is
    // logged, and the bundle is still opened from memory.
    if (ResourcesManifest::Instance().isUsingLRU) {
        const auto& handOver = *AssetBundleDelegates::OnDownloadedAssetBundle;
        if (handOver)
            handOver(bytes, info.url, info.assetBundleInfo->fileName);
        else
            Logger::LogError(ErrorCode::NotInitialized, "LRU Module [NOT] initialized, please check!");
    }
    AssetBundleHelper::CreateFromMemory(*info.assetBundleInfo, bytes);
    // Success means that the bytes have arrived. Whoever waits gets the bundle from
    // GetFromCacheOrFromFile and has to allow for null.
    status = RequestStatus::Success;
}

// Making bundles available

engine::Routine AssetBundleDownloadHelper::PreloadAssetBundleCoroutine(AssetBundleInfo* info, std::string pathOrUrl,
                                                                       OnBundle onSucceed, OnProgress progressAction,
                                                                       OnError onError, int retry) {
    // Only web addresses need the network; local paths go on while offline.
    if (engine::device().reachability == engine::Reachability::NotReachable &&
        engine::lower(pathOrUrl).starts_with("http")) {
        if (onError) onError("NetworkReachability.NotReachable : " + info->ToString());
        co_return;
    }
    // A bundle that is open or lies on disk needs no download: progress jumps to 1 and the routine
    // ends.
    if (const Bundle bundle = AssetBundleHelper::GetFromCacheOrFromFile(*info)) {
        if (progressAction) progressAction(1);
        if (onSucceed) onSucceed(bundle);
        co_return;
    }
    std::string error;
    // The count is of retries, so 2 allows three attempts. Each attempt gets a new downloader,
    // because the failed one is replaced in the queue.
    for (int tries = retry + 1; tries > 0; --tries) {
        const auto downloader =
            BaseDownloader::DownloadAsync({info, Utils::GetFileFullName(info->fileName), pathOrUrl});
        if (progressAction)
            downloader->updated = [progressAction](BaseDownloader& running) { progressAction(running.progress()); };
        co_await engine::until([downloader] { return downloader->isDone(); });
        co_await engine::nextFrame();
        if (downloader->status == RequestStatus::Success) {
            if (onSucceed) onSucceed(AssetBundleHelper::GetFromCacheOrFromFile(*info));
            co_return;
        }
        // Overwritten by each attempt, so the caller hears only the last reason.
        error = downloader->error;
    }
    if (onError) onError(error);
}

// Works through the bundles one after another and stops at the first that fails for good;
// onFinished is then not called.
engine::Routine AssetBundleDownloadHelper::PreloadGivenAssetBundlesCoroutine(
    ResourcesManifest::Infos assetbundles, OnProgress loadProgressAction,
    std::function<void(std::vector<Bundle>)> onFinished, OnError reject, bool isPreload) {
    // Shared ownership, because the callbacks keep copies, and a progress handler stays on its
    // downloader after the wait for it is over.
    const auto parts = std::make_shared<std::vector<float>>(assetbundles.size());
    const auto bundles = std::make_shared<std::vector<Bundle>>();
    const auto failure = std::make_shared<std::optional<std::string>>();
    for (size_t i = 0; i < assetbundles.size(); ++i) {
        AssetBundleInfo* info = assetbundles[i];
        const auto& shouldBeCached = *AssetBundleDelegates::IsAssetBundleShouldBeCached;
        // Without a hook every bundle counts as cached. A preload closes cached bundles again
        // without unloading their assets, and so leaves them out of the result.
        const bool cached = !shouldBeCached || shouldBeCached(info->assetBundleName);
        if (!ResourcesManifest::Instance().CheckValid(*info)) {
            // The null keeps the place, so that a caller comparing the number of results with the
            // number of bundles does not take the skipped one for a failure.
            bundles->push_back(nullptr);  // of a variant that is not in force
            continue;
        }
        co_await PreloadAssetBundleCoroutine(
            info, AssetBundleManager::ResRoot() + info->fileName,
            [=](const Bundle& bundle) {
                // Left out on purpose of the result, which then comes up short and shows the
                // failure to a caller that counts.
                if (!bundle) return;
                if (isPreload && cached)
                    AssetBundleHelper::DisposeAssetBundle(bundle, false);
                else
                    bundles->push_back(bundle);
            },
            [=](float part) {
                (*parts)[i] = part;
                // The mean over all bundles: with four of them, two done and the third half way,
                // it is 2.5 / 4 = 0.625.
                float sum = 0;
                for (const float done : *parts) sum += done;
                if (loadProgressAction) loadProgressAction(sum / float(parts->size()));
            },
            [=](const std::string& error) { *failure = error; }, 2);
        if (*failure) {
            if (reject) reject(**failure);
            co_return;
        }
    }
    if (onFinished) onFinished(*bundles);
}

engine::Routine AssetBundleDownloadHelper::PreloadAssetBundleWithDependenciesCoroutine(AssetBundleInfo* info,
                                                                                       OnBundle onFinished,
                                                                                       OnError reject,
                                                                                       OnProgress progress) {
    ResourcesManifest& manifest = ResourcesManifest::Instance();
    // The variant has to be settled first, since the dependencies are looked up for the bundle
    // that will really be opened.
    info = manifest.RemapAssetBundleInfo(info);
    if (!info) {
        if (reject) reject("there is no bundle of the variant in force");
        co_return;
    }
    const ResourcesManifest::Infos deps = manifest.GetAllDependencyInfos(*info);
    if (!deps.empty()) {
        // Stays 0 when the inner routine gives up, as onFinished does not run then; the comparison
        // below therefore catches that case too.
        const auto count = std::make_shared<size_t>(0);
        const auto failure = std::make_shared<std::string>();
        co_await PreloadGivenAssetBundlesCoroutine(
            deps, progress, [count](std::vector<Bundle> bundles) { *count = bundles.size(); },
            [failure](const std::string& error) { *failure = error; }, false);
        // Of three dependencies, one skipped for its variant still gives 3 and passes; one that
        // came back null gives 2 and rejects.
        if (*count != deps.size()) {
            if (failure->empty())
                *failure = engine::concat("Download failed:\nDownloaded: ", uint64_t(*count),
                                          "\nAll: ", uint64_t(deps.size()));
            if (reject) reject(*failure);
            co_return;
        }
    }
    // The bundle itself comes last, once its dependencies are there. Progress covers only the
    // dependencies, as no progress handler is passed here.
    co_await PreloadAssetBundleCoroutine(info, AssetBundleManager::ResRoot() + info->fileName, onFinished, {}, reject,
                                         2);
}

engine::Routine AssetBundleDownloadHelper::PreloadSceneAssetBundles(std::string sceneName,
                                                                    OnProgress loadProgressAction, Callback onFinish,
                                                                    std::vector<std::string> extraDependencies) {
    ResourcesManifest& manifest = ResourcesManifest::Instance();
    SceneInfo* scene = manifest.GetSceneInfoBySceneName(sceneName);
    // Set before the dependencies are collected, so that the extra ones can be included.
    if (scene) scene->SetExtraDependencies(extraDependencies);
    AssetBundleInfo* bundle = manifest.FindAssetBundleByScene(scene);
    if (bundle && !bundle->assetBundleName.empty()) {
        ResourcesManifest::Infos all = manifest.GetAllDependencyInfos(*bundle);
        // Added at the end, so the scene's own bundle is handled after everything it depends on.
        all.push_back(bundle);
        co_await PreloadGivenAssetBundlesCoroutine(all, loadProgressAction, /*onFinished=*/{}, /*reject=*/{},
                                                   /*isPreload=*/false);
        // Also runs when a bundle failed, because no reject handler is passed above;
        // CheckIsSceneReady tells whether the scene can really be opened.
        if (onFinish) onFinish();
    }
    co_await engine::nextFrame();
}

}
