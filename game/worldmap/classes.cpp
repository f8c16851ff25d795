#include "game/game.h"
#include "game/worldmap/island/road_mesh_data.h"

namespace zr {

void registerWorldMap([[maybe_unused]] engine::Registry& r) {
    r.add<RoadMeshData, engine::Asset>();
    // TODO: the classes of this subsystem.
}

}
