#pragma once
#include "tools/content/island/island_sheet.h"

namespace content {

/// Draws the road with each stretch's own surface, its bridges, and the jetties at its ends.
void drawRoad(const IslandPlan& plan, const std::vector<Brook>& brooks, IslandSheet& sheet);
/// Hangs a stretch's "garland" along its road, in front of all else.
void drawGarlands(const IslandPlan& plan, IslandSheet& sheet);

}
