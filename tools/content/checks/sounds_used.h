#pragma once
#include <map>
#include <string>

namespace content {

/// All sound events that the tables below `source` and the game's code beside it name, with the first place of each.
std::map<std::string, std::string> soundsUsed(const std::string& source);

}
