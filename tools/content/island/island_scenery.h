#pragma once
#include <functional>
#include <string>
#include <vector>

#include "tools/content/island/island_patch.h"

namespace content {

/// A drawing at its place on the island.
struct Placed {
    std::string drawing;
    engine::Vec2 foot;
    engine::Rect box;
    bool isFlat = false;  ///< lies on the ground, below the road
    bool isMirrored = false;

    /// `box`: of the drawing, around its foot.
    static Placed at(const std::string& drawing, const engine::Rect& box, engine::Vec2 foot, float scale = 1);
};

/// A brook from a pond to the south coast.
struct Brook {
    engine::Vec2 pond;
    float bridge = 0;  ///< distance along the road
    Line course;
};

struct Scenery {
    std::vector<Brook> brooks;
    std::vector<Patch> patches;
    std::vector<Placed> things;  ///< from the back to the front
};

/// The rectangle of a drawing around its foot.
using BoxOfDrawing = std::function<engine::Rect(const std::string& drawing)>;

/// Puts what the description names at its place, and fills the land that is left with woods and plants, always in the
/// same way. Nothing that it strews covers the road, a building or a boost's stand.
Scenery arrangeScenery(const IslandPlan& plan, const BoxOfDrawing& boxOf);

}
