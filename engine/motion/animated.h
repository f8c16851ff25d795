#pragma once

namespace engine {

/// Mixed into a component that moves by itself in the animation step of a frame: animators, skeletons, particles.
class Animated {
public:
    virtual ~Animated() = default;
    virtual void advance(float delta) = 0;  ///< by scaled seconds, only while active
};

void advanceAnimations(float delta);  ///< all of them, in the order of their awake; done by the frame

}
