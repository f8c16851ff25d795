#pragma once
#include <string>
#include <string_view>

#include "engine/core/any.h"

namespace engine {

/// XML property lists: arrays, dictionaries, strings, numbers and bools as a tree. What is none of this throws
/// DataError.
Any parsePropertyList(std::string_view xml);
std::string writePropertyList(const Any& tree);

}
