/*
 * Turns a stored piece of road into the engine's mesh and samples its curve as points in the
 * world.
 */
#include "game/worldmap/scenery/mesh_data_asset.h"

namespace zr {

std::shared_ptr<engine::Mesh> MyMesh::ToVestaMesh() const {
    auto mesh = std::make_shared<engine::Mesh>();
    mesh->vertices = vertices;
    mesh->uv = uvs;
    mesh->normals = normals;
    for (int part = 0; part < subMeshCount; ++part) mesh->parts.push_back(triangles.at(size_t(part)).indices);
    return mesh;
}

VertexPath MeshDataAsset::GetVertexPath(const engine::Object& transform, float space) const {
    // A space of zero or less becomes 0.01, since steps must have a length.
    std::vector<engine::Vec3> points = bezierPath.splitEvenly(std::max(space, 0.01f), 10);
    for (engine::Vec3& point : points) point = transform.toWorld(point);
    return VertexPath(std::move(points));
}

}
