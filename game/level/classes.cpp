#include "game/game.h"

namespace zr {

void registerLevel([[maybe_unused]] engine::Registry& r) {
    // TODO: the classes of this subsystem.
}

}
