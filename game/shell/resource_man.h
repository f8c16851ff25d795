#pragma once
#include <set>

#include "game/foundation/singletons.h"
#include "game/shell/downloader_man.h"
#include "game/state/util.h"

namespace zr {

enum class LoadingStatus { NONE, START, COMPLETED, FAILED, USED };

/// Where the resources of an island and of a map lie, and how far their download is.
class ResourceMan : public ZRMonoSingleton<ResourceMan, kOutlivesSave> {
public:
    static std::string getMapRootDir(int mapId) { return engine::concat(PathConst::MAP_DIR_PREFIX, mapId); }
    static std::string getIslandRootDir(int islandId) { return engine::concat(PathConst::ISLAND_DIR_PREFIX, islandId); }
    static bool IsNeedHotUpdateCookingRes(int islandId) { return islandId > 2; }

    // Islands
    LoadingStatus getLoadingStatus(int islandId) const { return loadingIslandMap.get(islandId); }
    bool isLoadingIslandRes(int islandId) const { return getLoadingStatus(islandId) == LoadingStatus::START; }
    bool isIslandResCompleted(int islandId) const { return getLoadingStatus(islandId) == LoadingStatus::COMPLETED; }
    bool isIslandResFailed(int islandId) const { return getLoadingStatus(islandId) == LoadingStatus::FAILED; }
    bool canDownloadIslandRes(int islandId) const { return getLoadingStatus(islandId) == LoadingStatus::NONE; }
    void setIslandResUsed(int islandId) { loadingIslandMap.set(islandId, LoadingStatus::USED); }
    /// With its first map. Does nothing without a network, or when the island was asked for and has not failed.
    void downloadIslandRes(int islandId, Callback callback = {});
    void requestIsland(int islandId, bool silent, bool inBackground);

    // Maps
    bool isDownloadingMapRes(int mapId) const;
    bool canDownloadMapRes(int mapId) const { return !isDownloadingMapRes(mapId); }
    void downloadMapRes(int mapId);
    void predownloadMapRes(int mapId, int islandId);  ///< in the background; an island above 0 as well
    void requestMap(int mapId, bool silent, bool inBackground);
    int currentRequestingMapId = 0;

    // What is in memory
    void loadMapDone(int mapId) { loadedMapIds.insert(mapId); }
    void loadIslandDone(int islandId) { loadedIslandIds.insert(islandId); }
    void loadResDone(const std::string& folder) { loadedDirs.insert(folder); }
    bool isMapLoaded(int mapId) const { return loadedMapIds.contains(mapId); }
    bool isIslandLoaded(int islandId) const { return loadedIslandIds.contains(islandId); }
    bool isResLoaded(const std::string& folder) const { return loadedDirs.contains(folder); }

    // Every root is packaged with the game: none lies among downloaded files.
    bool hasDownloadedAssets(const std::string& /*root*/) const { return false; }
    bool isDownloadedMapRes(int /*mapId*/) const { return false; }
    bool hasLocalMapResource(int /*mapId*/) const { return false; }
    bool checkAndAddToSearchPaths(const std::string& /*root*/) { return false; }

protected:
    void Initialize() override {}

private:
    void listenOnce(const std::string& root, std::function<void(AssetsCode)> ended = {});

    engine::OrderedMap<int, LoadingStatus> loadingIslandMap;
    std::set<int> loadedMapIds, loadedIslandIds;
    std::set<std::string> loadedDirs;
};

}
