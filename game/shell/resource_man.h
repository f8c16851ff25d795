#pragma once
#include "game/prelude.h"
#include "game/state/util.h"

namespace zr {

/// Where the resources of an island and of a map lie.
class ResourceMan {
public:
    static std::string getMapRootDir(int mapId) { return engine::concat(PathConst::MAP_DIR_PREFIX, mapId); }
    static std::string getIslandRootDir(int islandId) { return engine::concat(PathConst::ISLAND_DIR_PREFIX, islandId); }
};

}
