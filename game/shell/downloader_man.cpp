/*
 * Keeps the books on downloads, keyed by resource root: which are wanted, which run in the
 * background and who listens. A download call enters a root, and completion removes it and tells
 * its listeners.
 */
#include "game/shell/downloader_man.h"

#include "game/shell/resource_man.h"
#include "game/state/events/common_event.h"
#include "game/state/events/event_dispatcher.h"

namespace zr {

void DownloaderMan::download(const std::string& root, const Ref<ResourceMan>& target, bool silent,
                             bool compatibleVersionCheck, bool inBackground, bool /*compatibleCheckIgnoreWhole*/) {
    _resRootDir = root;
    _target = target;
    _silent = silent;
    _compatibleVersionCheck = compatibleVersionCheck;
    _inBackground = inBackground;
    // A root that is already downloading is not queued twice; its transfer just takes over the new
    // silent setting.
    if (!isDownloading(root))
        _downloadList.push_back(root);
    else if (const auto transfer = _assetsManagerMap.find(root); transfer != _assetsManagerMap.end())
        transfer->second.setSilent(silent);
    // Removed before it is added, so a root is listed once at most and a later call can bring it
    // to the foreground.
    std::erase(_backgroundResRoot, root);
    if (inBackground) _backgroundResRoot.push_back(root);
}

void DownloaderMan::onCompleted(AssetsCode code, const std::string& root) {
    std::erase(_downloadList, root);
    const bool wasInBackground = std::erase(_backgroundResRoot, root) > 0;
    // A failure in the background raises no event, but listeners still receive its code.
    if (!wasInBackground && code != AssetsCode::SUCCESS) dispatch<DOWN_LOAD_FAIL>(root);
    // The list is taken out before the calls, so a callback may add or remove listeners without
    // disturbing the loop. The last one added is called first, and each must register again for
    // another download.
    const std::vector<ProgressData> listeners = std::exchange(_progressListenerMap[root], {});
    for (auto listener = listeners.rbegin(); listener != listeners.rend(); ++listener)
        if (listener->onCompleted) listener->onCompleted(code);
}

void DownloaderMan::addProgressListener(const std::string& root, std::function<void(AssetsCode)> onCompleted,
                                        std::function<void(float)> onProgress, const Ref<ResourceMan>& target) {
    // The target is the key for removal, so a listener without one is dropped.
    if (target) _progressListenerMap[root].push_back({std::move(onCompleted), std::move(onProgress), target});
}

void DownloaderMan::removeProgressListener(const std::string& root, const Ref<ResourceMan>& target) {
    std::vector<ProgressData>& listeners = _progressListenerMap[root];
    // Removes the first match only; a target added twice needs two calls.
    const auto found = std::ranges::find(listeners, target, &ProgressData::target);
    if (found != listeners.end()) listeners.erase(found);
}

}
