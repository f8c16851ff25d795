#include "game/game.h"

namespace zr {

void registerDevTools([[maybe_unused]] engine::Registry& r) {
    // TODO: the cheat button and its panels, the level jumps and the layout tools.
}

}
