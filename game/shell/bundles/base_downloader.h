#pragma once
#include <deque>

#include "engine/net/request.h"
#include "game/prelude.h"
#include "game/shell/bundles/resources_manifest.h"

namespace zr {

enum class RequestStatus { Wait, Progressing, Success, Failed };

struct RequestInfo {
    AssetBundleInfo* assetBundleInfo = nullptr;
    std::string savePath, url;
};

/// A download in the queue of bundles, of which four run at once. Routines can wait for it.
class BaseDownloader {
public:
    using Ptr = std::shared_ptr<BaseDownloader>;
    static constexpr size_t MaxDownloads = 4;

    virtual ~BaseDownloader() = default;
    std::function<void(BaseDownloader&)> updated;  ///< once a frame while it runs
    engine::Handlers<BaseDownloader&> completed;   ///< once, also after a failure
    RequestStatus status = RequestStatus::Wait;
    std::string error;
    RequestInfo info;
    int64_t downloadedBytes = 0;

    float progress() const;
    bool isDone() const { return status == RequestStatus::Success || status == RequestStatus::Failed; }
    virtual bool keepWaiting() const { return !isDone(); }
    virtual void Start() {}
    virtual void Complete();  ///< tells `completed`, once
    virtual void UpdateProgress() {}

    /// The downloader of this address: the one that is on its way, or a new one.
    static Ptr DownloadAsync(const RequestInfo& info, engine::Handler<BaseDownloader&> completed = {});
    static void UpdateAll();
    static int64_t TotalDownloadedBytes();
    static int64_t TotalBandwidth();  ///< bytes of the last second

private:
    struct Queue {
        std::deque<Ptr> Prepared;
        std::vector<Ptr> Progressing;
        engine::OrderedMap<std::string, Ptr> Cache;  // since the queue was idle, by address
        double lastSampleTime = 0;
        int64_t lastTotalDownloadedBytes = 0, TotalBandwidth = 0;
    };
    static inline engine::Static<std::shared_ptr<Queue>> queue{[] { return std::make_shared<Queue>(); }};
};

/// Streams to the local bundle folder, and goes on with what an earlier try left there when the server lets it.
class HttpWebRequestDownloader : public BaseDownloader {
public:
    void Start() override;
    void UpdateProgress() override;

private:
    struct Transfer;
    void finish();
    std::shared_ptr<Transfer> transfer_;
    engine::WebRequest _request;
};

/// Takes the whole bundle into memory and opens it.
class VestaWebRequestDownloader : public BaseDownloader {
public:
    void Start() override;
    void UpdateProgress() override;

private:
    struct Body;
    void open(std::string_view bytes);
    std::shared_ptr<Body> body_;
};

/// Fetches bundles that cannot be opened from the local folder.
class AssetBundleDownloadHelper {
public:
    using Bundle = Ref<class AssetBundle>;
    using OnBundle = std::function<void(const Bundle&)>;  ///< none: it came but cannot be opened
    using OnError = std::function<void(const std::string&)>;
    using OnProgress = std::function<void(float)>;

    static engine::Routine PreloadAssetBundleCoroutine(AssetBundleInfo* info, std::string pathOrUrl, OnBundle onSucceed,
                                                       OnProgress progressAction, OnError onError, int retry);
    static engine::Routine PreloadGivenAssetBundlesCoroutine(ResourcesManifest::Infos assetbundles,
                                                             OnProgress loadProgressAction,
                                                             std::function<void(std::vector<Bundle>)> onFinished,
                                                             OnError reject, bool isPreload);
    static engine::Routine PreloadAssetBundleWithDependenciesCoroutine(AssetBundleInfo* info, OnBundle onFinished,
                                                                       OnError reject, OnProgress progress = {});
    static engine::Routine PreloadSceneAssetBundles(std::string sceneName, OnProgress loadProgressAction,
                                                    Callback onFinish, std::vector<std::string> extraDependencies);
};

}
