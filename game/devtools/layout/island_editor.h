#pragma once
#include "game/prelude.h"

namespace zr {

class IslandItem;
class RoadMeshData;

/// Put beside an `IslandItem` to preview its slots while the island is laid out. A designer calls its operations by
/// hand; the game never does.
class IsLandEditor : public engine::Component {
public:
    void GenerateLevels();  ///< a numbered face on each slot, in place of those made before
    void DeleteAllLevel();
    void Setstart();      ///< shows `starCount` stars on them
    void SetPositioin();  ///< moves the slots of the second island to the places of `asset`

    ObjectRef levels;  ///< parent of the slots
    Ref<engine::Template> levelTemplate;
    std::vector<ObjectRef> views;
    int starCount = 0;
    Ref<RoadMeshData> asset;
    Ref<IslandItem> _islandItem;
    void fields(engine::Fields& f) override;
};

}
