#pragma once
#include <string>

#include "tools/content/island/island_plan.h"

namespace content {

std::string islandTemplatePath(int island);
/// The text of the template from which the main page builds the island: strips, figures, markets, slots and rounds.
std::string islandTemplate(const IslandPlan& plan);

}
