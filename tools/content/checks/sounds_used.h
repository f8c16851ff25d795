#pragma once
#include <map>
#include <set>
#include <string>

namespace content {

/// All sound events that the tables below `source` and the game's code beside it name, with the first place of each.
std::map<std::string, std::string> soundsUsed(const std::string& source);

/// Which of these events no code, table, template or animation names in quotes. None where there is no code beside
/// `source`.
std::set<std::string> soundsNeverNamed(const std::string& source, std::set<std::string> events);

}
