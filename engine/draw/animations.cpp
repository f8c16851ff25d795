/*
 * Gives `advanceAnimations` an empty body: calling it has no effect.
 */
#include "engine/draw/renderer.h"
namespace engine {
void advanceAnimations(float) {}
}
