#include "game/game.h"

namespace zr {

void registerActivities([[maybe_unused]] engine::Registry& r) {
    // TODO: the classes of this subsystem.
}

}
