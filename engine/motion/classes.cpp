#include "engine/motion/animator.h"

namespace engine {

void registerMotion(Registry& r) {
    r.add<Clip, Asset>("Clip");
    r.add<AnimatorController, Asset>("AnimatorController");
    r.add<Animator, Component>("Animator");
}

}
