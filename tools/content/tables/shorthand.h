#pragma once
#include <string_view>

#include "engine/core/any.h"

namespace content {

/// What the game reads for a column as its author wrote it: numbers for the names of enumerations, whole timelines,
/// lessons with all that they left out. Throws DataError with what was expected.
engine::Any expandShorthand(std::string_view column, const engine::Any& value);

}
