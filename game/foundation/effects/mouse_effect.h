#pragma once
#include "game/prelude.h"

namespace engine {
class ParticleSystem;
}

namespace zr {

/// A small burst wherever the player taps on nothing. Its copies come from the pool "clickPool".
class MouseEffect : public engine::Component {
public:
    Ref<engine::Template> eff;
    void PlayClickParticle();
    FIELDS_OF(engine::Component, eff)

protected:
    void onFirstFrame() override;
};

/// Gives a burst back once its systems have stopped.
class AutoRecyclePar : public engine::Component {
protected:
    void onFirstFrame() override;
    void onFrame() override;

private:
    std::vector<Ref<engine::ParticleSystem>> particleSystems;
};

}
