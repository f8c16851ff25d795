#include "game/game.h"
#include "game/retention/tasks/task_progress_controller.h"
#include "game/retention/wheel/turn_table_control.h"

namespace zr {

void registerRetention(engine::Registry& r) {
    r.add<TaskProgressController, engine::Component>();
    r.add<TurnTableControl, engine::Component>();
}

}
