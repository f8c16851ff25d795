#include "game/game.h"
#include "game/kitchen/board/map.h"
#include "game/kitchen/board/map_display.h"

namespace zr {

void registerKitchen(engine::Registry& r) {
    r.add<Map, engine::Component>();
    r.add<MapDisplay, engine::Component>();
}

}
