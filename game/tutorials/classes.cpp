#include "game/game.h"

namespace zr {

void registerTutorials([[maybe_unused]] engine::Registry& r) {
    // TODO: the classes of this subsystem.
}

}
