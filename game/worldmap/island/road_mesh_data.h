#pragma once
#include "game/prelude.h"

namespace zr {

/// Where the level slots stand along an island's road.
class RoadMeshData : public engine::Asset {
public:
    std::vector<int> RoadsItemIndex;
    std::vector<engine::Vec3> ItemLocalPos;
    FIELDS_OF(engine::Asset, RoadsItemIndex, ItemLocalPos)
};

}
