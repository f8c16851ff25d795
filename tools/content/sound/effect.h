#pragma once
#include "engine/core/any.h"
#include "tools/content/sound/synth.h"

namespace content {

/// A sound effect from its layers, written as content/sounds/README.md tells. Another seed gives another take. Throws
/// std::runtime_error with what is wrong.
synth::Mix playEffect(const engine::Any& recipe, uint32_t seed);

}
