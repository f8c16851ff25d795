#include "game/activities/marathon/marathon_activity.h"

namespace zr {

// TODO: compare the passed levels with the first two steps.
int MarathonActivity::getCurrentStepDUNL() const { return 1; }

// TODO: count a level in which the game was closed as lost, and tell the player of a lost run.
void MarathonActivity::CheckForceQuit() {}
bool MarathonActivity::doFailNoticePopup() { return false; }

}
