#pragma once
#include <map>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/scene/object.h"

namespace playtest {

/// What a player would find wrong on the screen as it is now: a text that does not fit its box or shows a key, a mark
/// or a missing glyph; a missing picture; a button that is off the screen, too small or covered. Under an open popup
/// only its own buttons count.
std::vector<std::string> screenFaults();

/// Finds what flashes up: a text or a picture that is replaced directly after its first frame on the screen, such as a
/// key that was not translated yet, or a number of the template.
class Flashes {
public:
    std::vector<std::string> look();  ///< after each frame

private:
    std::map<int, std::optional<std::string>> seen_;  // what shows since this frame, and what has stayed
    int64_t second_ = 0;
};

/// Whether a finger would reach any button now.
bool isAnyButtonInReach();

/// The buttons that a finger would reach now, and the middle of each.
std::vector<std::pair<engine::Ref<engine::Object>, engine::Vec2>> buttonsInReach();

}
