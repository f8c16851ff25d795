#include "game/activities/shared/box_description_controller.h"

namespace zr {

// TODO: the rewards in a row, or a text.
void BoxDescriptionController::Init(const ActivityReward&) {}
void BoxDescriptionController::Init2(const std::string&) {}

}
