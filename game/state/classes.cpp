/*
 * Defines a registration hook that enters nothing in the registry.
 */
#include "engine/data/registry.h"
#include "game/game.h"

namespace zr {

void registerState(engine::Registry&) {}

}
