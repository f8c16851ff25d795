#include "engine/data/registry.h"
#include "engine/engine.h"

namespace engine {

void registerDrawing(Registry&) {}

}
