/*
 * Registers the motion assets and component, each with its base class.
 */
#include "engine/motion/animator.h"

namespace engine {

void registerMotion(Registry& r) {
    r.add<Clip, Asset>();
    r.add<AnimatorController, Asset>();
    r.add<Animator, Component>();
}

}
