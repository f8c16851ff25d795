#include "game/activities/shared/activity_tags.h"

namespace zr {

// TODO: an icon for each activity that counts the level.
void ActivityTagStartController::init(const std::string&) {}
void ActivityTagFinishController::init(const std::string&, bool, bool) {}

}
