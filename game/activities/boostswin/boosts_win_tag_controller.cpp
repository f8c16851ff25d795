#include "game/activities/boostswin/boosts_win_tag_controller.h"

namespace zr {

// TODO: show the streak's bar and stages when the level belongs to it.
void BoostsWinTagController::Init(int, int) {}
void BoostsWinTagController::showEffect() {}

}
