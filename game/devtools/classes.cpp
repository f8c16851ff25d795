#include "game/game.h"

namespace zr {

void registerDevTools([[maybe_unused]] engine::Registry& r) {
    // TODO: the classes of this subsystem.
}

}
