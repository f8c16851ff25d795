#include "engine/motion/animated.h"

#include "engine/scene/world.h"

namespace engine {

void advanceAnimations(float delta) {
    std::vector<std::pair<Ref<Component>, Animated*>> all;  // what a callback makes now joins with the next frame
    world().eachComponent(false, [&](Component& c) {
        if (auto* animated = componentCast<Animated>(&c)) all.emplace_back(&c, animated);
        return true;
    });
    for (const auto& [component, animated] : all)
        if (component && component->isActiveAndEnabled())
            guarded("an animation", *component, [&] { animated->advance(delta); });
}

}
