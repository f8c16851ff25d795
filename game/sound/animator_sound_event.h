#pragma once
#include "game/prelude.h"

namespace zr {

class LevelConfig;

/// Lets the animation of the level target popup stamp its lines: its clip calls these by name.
class AnimatorSoundEvent : public engine::Component {
public:
    void init(std::shared_ptr<const LevelConfig> levelConfig) { _levelConfig = std::move(levelConfig); }
    void PlaySound();
    void PlayTypeSound();  ///< only for a level that can be failed by a rule

    void fields(engine::Fields& f) override {
        engine::Component::fields(f);
        f.message("PlaySound", &AnimatorSoundEvent::PlaySound);
        f.message("PlayTypeSound", &AnimatorSoundEvent::PlayTypeSound);
    }

private:
    std::shared_ptr<const LevelConfig> _levelConfig;
};

}
