#pragma once
#include "game/prelude.h"
#include "game/worldmap/scenery/bezier_path.h"

namespace zr {

struct IndexCollection {
    std::vector<int> indices;  ///< three for each triangle
    FIELDS(indices)
};

/// A mesh as it is stored.
struct MyMesh {
    std::vector<engine::Vec3> vertices;
    std::vector<engine::Vec2> uvs;
    std::vector<engine::Vec3> normals;
    int subMeshCount = 0;
    std::vector<IndexCollection> triangles;  ///< of each sub-mesh
    FIELDS(vertices, uvs, normals, subMeshCount, triangles)

    std::shared_ptr<engine::Mesh> ToVestaMesh() const;
};

struct PathObstacleData {
    float pos = 0;
    bool isFlip = false;
    engine::Vec3 direction;
    std::string type;
    FIELDS(pos, isFlip, direction, type)
};

/// A piece of road: its mesh and the curve that it follows.
class MeshDataAsset : public engine::Asset {
public:
    float textureTile = 1;  ///< repetitions of the texture along the road
    MyMesh myMesh;
    engine::Vec3 position, rotation, scale{1, 1, 1};
    BezierPath bezierPath;
    std::vector<PathObstacleData> obstacles;
    FIELDS_OF(engine::Asset, textureTile, myMesh, position, rotation, scale, bezierPath, obstacles)

    VertexPath GetVertexPath(const engine::Object& transform, float space) const;  ///< in the world
};

}
