#pragma once
#include "game/tutorials/guide/guide_layout.h"

namespace zr {

/// What a tip should not cover on the cooking page, in the world: the orders first, then the areas of the board, the
/// guests and the top bar. Who still walks in counts at the spot where he will wait. Empty on other pages, and once the
/// level is being decided: nobody looks at them any more.
std::vector<Sight> kitchenSights();

}
