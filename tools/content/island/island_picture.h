#pragma once
#include <string>
#include <vector>

#include "tools/content/art/art_studio.h"
#include "tools/content/island/island_plan.h"

namespace content {

constexpr int kStripsOfPanel = 8;  ///< painted as one picture: starting the renderer costs more than a strip

/// Draws sea, land, road and scenery, and returns the island's picture panel by panel, ready to be painted.
/// `drawings`: pictures by name, beside those of the folder "island".
std::vector<Picture> drawIsland(const IslandPlan& plan, const engine::Any& drawings, Studio& studio,
                                const std::string& place);

}
