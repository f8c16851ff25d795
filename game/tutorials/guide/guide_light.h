#pragma once
#include "game/prelude.h"

namespace zr {

/// What a guide's light has to show of its target, in the world: the whole button, bar or bubble; a tool with its
/// progress bar. Where that is another part of the screen, a rectangle named "newguide_pos" below the target says so.
/// None for a mere point.
std::optional<engine::Rect> litPartOf(const ObjectRef& target);

/// All that is seen of a kitchen tool, with its progress bar, in the world.
std::optional<engine::Rect> picturesOf(const ObjectRef& tool);

}
