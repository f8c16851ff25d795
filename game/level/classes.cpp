#include "game/game.h"
#include "game/level/hud/trash_controller.h"

namespace zr {

void registerLevel(engine::Registry& r) {
    // The cooking page
    r.add<TrashController, engine::Component>();
}

}
