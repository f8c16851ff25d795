#include "game/devtools/strategy/robot2_man.h"

namespace zr {

// TODO: move with the level clock, follow the orders and tap the kitchen.
void Robot2Man::start() {}
void Robot2Man::stop() {}
void Robot2Man::onLevelBegin(const std::shared_ptr<GameFSM>&) {}

}
