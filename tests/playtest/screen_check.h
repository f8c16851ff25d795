#pragma once
#include <string>
#include <utility>
#include <vector>

#include "engine/scene/object.h"

namespace playtest {

/// What a player would find wrong on the screen as it is now: a text that does not fit its box or shows a key, a mark
/// or a missing glyph; a missing picture; a button that is off the screen, too small or covered. Under an open popup
/// only its own buttons count.
std::vector<std::string> screenFaults();

/// Whether a finger would reach any button now.
bool isAnyButtonInReach();

/// The buttons that a finger would reach now, and the middle of each.
std::vector<std::pair<engine::Ref<engine::Object>, engine::Vec2>> buttonsInReach();

}
