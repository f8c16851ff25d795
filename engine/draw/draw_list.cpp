#include "engine/draw/draw_list.h"
namespace engine {
void drawWorld(Painter&) {}
}
