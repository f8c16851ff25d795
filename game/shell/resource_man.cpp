/*
 * Starts downloads of islands and maps and records how far an island has come. Requests go to
 * DownloaderMan under a root directory, and the outcome comes back through a listener on that same
 * directory, which is therefore added before the request.
 */
#include "game/shell/resource_man.h"

#include "game/state/progress/rounds_man.h"

namespace zr {

// The listener removes itself after the first outcome, and skips the callback if this manager has
// gone.
void ResourceMan::listenOnce(const std::string& root, std::function<void(AssetsCode)> ended) {
    const auto onCompleted = [self = Ref(this), root, ended = std::move(ended)](AssetsCode code) {
        if (ended && self) ended(code);
        DownloaderMan::getInstance()->removeProgressListener(root, self);
    };
    DownloaderMan::getInstance()->addProgressListener(root, onCompleted, {}, this);
}

void ResourceMan::downloadIslandRes(int islandId, Callback callback) {
    // NONE and FAILED pass; START, COMPLETED and USED are turned away.
    if (!(canDownloadIslandRes(islandId) || isIslandResFailed(islandId)) || !Util::isNetworkConnected()) return;
    // Set before the request, so that a second call is refused and an immediate outcome is not
    // overwritten.
    loadingIslandMap.set(islandId, LoadingStatus::START);
    listenOnce(getIslandRootDir(islandId), [this, islandId, callback = std::move(callback)](AssetsCode code) {
        const bool isThere = code == AssetsCode::SUCCESS;
        loadingIslandMap.set(islandId, isThere ? LoadingStatus::COMPLETED : LoadingStatus::FAILED);
        if (isThere && callback) callback();
    });
    requestIsland(islandId, true, false);
    // Requested without waiting for the island; the callback reports the island alone.
    downloadMapRes(RoundsMan::getInstance()->getFirstMapId(engine::toText(islandId)));
}

void ResourceMan::requestIsland(int islandId, bool silent, bool inBackground) {
    DownloaderMan::getInstance()->download(getIslandRootDir(islandId), this, silent, false, inBackground, false);
}

bool ResourceMan::isDownloadingMapRes(int mapId) const {
    return DownloaderMan::getInstance()->isDownloading(getMapRootDir(mapId));
}

void ResourceMan::downloadMapRes(int mapId) {
    // Offline, an ERROR is reported in place of a request, so that whoever waits on this map still
    // hears an end.
    if (Util::isNetworkConnected())
        requestMap(mapId, true, false);
    else
        DownloaderMan::getInstance()->onCompleted(AssetsCode::ERROR, getMapRootDir(mapId));
}

void ResourceMan::predownloadMapRes(int mapId, int islandId) {
    if (!Util::isNetworkConnected()) return;
    if (canDownloadMapRes(mapId)) {
        listenOnce(getMapRootDir(mapId));
        requestMap(mapId, true, true);
    }
    // The island's status stays NONE here, so a later downloadIslandRes is still accepted.
    if (islandId > 0 && canDownloadIslandRes(islandId)) {
        listenOnce(getIslandRootDir(islandId));
        requestIsland(islandId, true, true);
    }
}

void ResourceMan::requestMap(int mapId, bool silent, bool inBackground) {
    currentRequestingMapId = mapId;
    DownloaderMan::getInstance()->download(getMapRootDir(mapId), this, silent, true, inBackground, false);
}

}
