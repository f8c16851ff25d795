#include "game/tutorials/level/smart_man.h"

namespace zr {

void SmartMan::reset() {
    _work = false;
    currentActionArea = 0;
}

// TODO: end a shown hint, and tell the tutorial runner of it.
void SmartMan::checkInvalidate() {}
void SmartMan::onClickArea() {}

}
