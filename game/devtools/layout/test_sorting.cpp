/*
 * Builds the meshes of a road's pieces and spreads markers over their joined length. Creation
 * first records a path, an object and a length for each piece, since the spreading needs the total
 * before it can work out its step. The markers' local positions are collected in ItemLocalPos, the
 * same form in which the test reads stored places back from the road.
 */
#include "game/devtools/layout/test_sorting.h"

namespace zr {

namespace {
constexpr int kSteps = 120;
constexpr float kPathSpacing = 0.03f;
constexpr float kMargin = 0.01f;  // keeps the first marker off the very end, and the last one safe from rounding
}

void testSorting::create() {
    for (size_t piece = 0; piece < assets.size(); ++piece) {
        RoadsLocalPos.push_back(assets[piece]->position);
        RoadsScale.push_back(assets[piece]->scale);
        RoadsObj.push_back(buildPiece(piece));
        paths.push_back(assets[piece]->GetVertexPath(*object(), kPathSpacing));
        totalLength += paths.back().length();
    }
    // Without a piece there is no path to measure, and the spreading would index an empty list.
    if (!paths.empty()) spreadMarkers();
}

void testSorting::test() {
    for (size_t piece = 0; piece < assets.size(); ++piece) buildPiece(piece);
    int index = 0;
    for (const engine::Vec3 place : road->ItemLocalPos) {
        const ObjectRef marker = engine::instantiate(obj, Levels);
        marker->setLocalPosition(place);
        marker->setLocalScale(0.2f);
        marker->setName(engine::toText(index++));
    }
}

ObjectRef testSorting::buildPiece(size_t piece) {
    const MeshDataAsset& asset = *assets[piece];
    const ObjectRef line = engine::create("Mesh_", bg.at(piece));
    line->setLocalPosition(asset.position);
    line->setLocalScale(asset.scale);
    const auto renderer = line->add<engine::MeshRenderer>();
    renderer->mesh = meshes_.emplace_back(asset.myMesh.ToVestaMesh()).get();
    renderer->materials = mat;
    renderer->setSortingLayer("PopupUI2");
    renderer->setSortingOrder(1);
    return line;
}

void testSorting::spreadMarkers() {
    const float step = totalLength / kSteps;
    engine::logInfo("split:", step);
    size_t piece = 0;
    curLength = 0;
    for (int index = 0; index <= kSteps; ++index) {
        // What is left of this piece, measured from its start, as markers run from its end. With
        // two pieces of 60 the step is 1: marker 10 lies at 50, and marker 60 reaches 0, moves on
        // and starts at 60 on the second piece.
        const auto lengthLeft = [&] { return paths[piece].length() - (step * float(index) - curLength); };
        float distance = lengthLeft();
        if (distance == paths[piece].length()) distance -= kMargin;
        const bool movesOn = distance <= 0 && piece + 1 < paths.size();
        if (movesOn) {
            curLength += paths[piece++].length();
            distance = lengthLeft();
        }
        // On the last piece a marker may fall just below 0 through rounding; within the margin it
        // is still placed.
        if (movesOn || distance > -kMargin) placeMarker(piece, distance);
        engine::logInfo("roadLength:", paths[piece].length(), "_index:", index, "_dis:", distance, "_curRoad", piece);
    }
}

void testSorting::placeMarker(size_t piece, float distance) {
    const VertexPath& path = paths[piece];
    if (distance <= -kMargin && path.length() > 0)  // a piece that is shorter than a step wraps around
        distance = std::fmod(distance, path.length()) + path.length();
    const ObjectRef marker = engine::instantiate(obj, Levels);
    marker->setPosition(path.GetPointAtDistance(distance) + RoadsObj[piece]->position());
    marker->setLocalScale(0.7f);
    ItemLocalPos.push_back(marker->localPosition());
    RoadsItemIndex.push_back(int(piece));
    // Taken after the push, so these names count from 1, while those in test count from 0.
    marker->setName(engine::toText(ItemLocalPos.size()));
}

}
