#include "engine/data/registry.h"
#include "game/game.h"

namespace zr {

void registerUi(engine::Registry&) {}

}
