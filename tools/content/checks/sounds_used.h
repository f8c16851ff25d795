#pragma once
#include <map>
#include <set>
#include <string>

namespace content {

struct Build;

/// All sound events that the tables and the game's code beside them name, with the first place of each.
std::map<std::string, std::string> soundsUsed(Build& build);

/// Which of these events no code, table, template or animation names in quotes. None where there is no code beside
/// `source`.
std::set<std::string> soundsNeverNamed(const std::string& source, std::set<std::string> events);

}
