#pragma once
#include "game/worldmap/island/road_mesh_data.h"
#include "game/worldmap/scenery/mesh_data_asset.h"

namespace zr {

/// Shows where level slots would fall on a road of several pieces: builds their meshes and spreads 121 markers evenly
/// over the whole, following each piece from its end back to its start.
class testSorting : public engine::Component {
public:
    void create();
    void test();  ///< the pieces, with markers at the places that `road` has stored
    void save() {}

    Ref<RoadMeshData> road;
    std::vector<Ref<MeshDataAsset>> assets;  ///< one for each piece
    std::vector<Ref<engine::Material>> mat;
    std::vector<ObjectRef> bg;  ///< the parent of each piece
    ObjectRef obj, Levels;      ///< a marker to copy, and the parent of the copies
    FIELDS_OF(engine::Component, road, assets, mat, bg, obj, Levels)

    // What `create` records
    std::vector<int> RoadsItemIndex;  ///< the piece of each marker
    std::vector<engine::Vec3> RoadsLocalPos, RoadsScale;
    std::vector<ObjectRef> RoadsObj;
    std::vector<engine::Vec3> ItemLocalPos;
    float totalLength = 0, curLength = 0;
    std::vector<VertexPath> paths;

protected:
    void onFirstFrame() override { create(); }

private:
    ObjectRef buildPiece(size_t piece);
    void spreadMarkers();
    void placeMarker(size_t piece, float distance);

    std::vector<std::shared_ptr<engine::Mesh>> meshes_;  // the renderers only refer to them
};

}
