#pragma once
#include "game/foundation/singletons.h"
#include "game/prelude.h"

namespace zr {

class ResourceMan;

enum class AssetsCode { SUCCESS, ERROR, TIMEOUT, NO_INTERNET };

/// A listener to the download of one root.
struct ProgressData {
    std::function<void(AssetsCode)> onCompleted;
    std::function<void(float)> onProgress;  ///< 0 to 1
    Ref<ResourceMan> target;
};

/// The settings and the state of one root's transfer.
struct AssetsManager {
    static constexpr int MAX_FAIL_COUNT = 5;
    static constexpr float TIMEOUT = 5;  ///< seconds
    int _failCount = 0, _maxFailCount = 1;
    std::string _version;
    bool _downloading = false;
    std::function<void(AssetsCode)> _endCallback;
    bool _silent = false, _flagDownError = false;
    std::string _manifestPath;

    void setSilent(bool silent) { _silent = silent; }
};

/// The resource roots that were asked for, and who waits for them. It transfers nothing itself: a root counts as
/// downloading until `onCompleted` reports its end.
class DownloaderMan : public ZRMonoSingleton<DownloaderMan, kOutlivesSave> {
public:
    bool isDownloading(const std::string& root) const { return std::ranges::count(_downloadList, root) > 0; }
    /// The last request decides whether a root is in the background, where a failure is not announced.
    void download(const std::string& root, const Ref<ResourceMan>& target, bool silent, bool compatibleVersionCheck,
                  bool inBackground, bool compatibleCheckIgnoreWhole);
    void requestRes(const std::string& /*root*/, bool, bool, bool) {}  ///< the place for a transfer
    void onCompleted(AssetsCode code, const std::string& root);        ///< tells the newest listener first

    void addProgressListener(const std::string& root, std::function<void(AssetsCode)> onCompleted,
                             std::function<void(float)> onProgress, const Ref<ResourceMan>& target);
    void removeProgressListener(const std::string& root, const Ref<ResourceMan>& target);  ///< its first one

    // The last request, for the transfer to read
    std::string _resRootDir;
    Ref<ResourceMan> _target;
    bool _silent = false, _compatibleVersionCheck = false, _inBackground = false;

protected:
    void Initialize() override {}

private:
    std::vector<std::string> _downloadList, _backgroundResRoot;
    std::map<std::string, AssetsManager> _assetsManagerMap;
    std::map<std::string, std::vector<ProgressData>> _progressListenerMap;
};

}
