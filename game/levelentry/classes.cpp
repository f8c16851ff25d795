#include "game/game.h"

namespace zr {

void registerLevelEntry([[maybe_unused]] engine::Registry& r) {
    // TODO: the classes of this subsystem.
}

}
