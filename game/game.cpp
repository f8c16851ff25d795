#include "game/game.h"

namespace zr {

void registerGame(engine::Registry& registry) {
    registerFoundation(registry);
    registerConfig(registry);
    registerState(registry);
    registerServices(registry);
    registerShell(registry);
    registerUi(registry);
    registerSound(registry);
}

}
