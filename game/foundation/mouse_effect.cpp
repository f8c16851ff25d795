/*
 * Gives both methods empty bodies, so calling either does nothing.
 */
#include "game/foundation/mouse_effect.h"

namespace zr {

void MouseEffect::onFirstFrame() {}
void MouseEffect::PlayClickParticle() {}

}
