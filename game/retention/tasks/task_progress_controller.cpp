#include "game/retention/tasks/task_progress_controller.h"

namespace zr {

// TODO: a bubble for every slot whose progress the player has not seen yet.
bool TaskProgressController::showAllTask(int& count) {
    count = 0;
    return false;
}

}
