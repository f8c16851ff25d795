#pragma once
#include "game/prelude.h"

namespace zr {

class LevelConfig;

/// Lets an animation be heard: its clip calls these by name. The first two stamp the lines of the level target popup.
class AnimatorSoundEvent : public engine::Component {
public:
    void init(std::shared_ptr<const LevelConfig> levelConfig) { _levelConfig = std::move(levelConfig); }
    void PlaySound();
    void PlayTypeSound();  ///< only for a level that can be failed by a rule
    void PlayEvent(const std::string& event);

    void fields(engine::Fields& f) override {
        engine::Component::fields(f);
        f.message("PlaySound", &AnimatorSoundEvent::PlaySound);
        f.message("PlayTypeSound", &AnimatorSoundEvent::PlayTypeSound);
        f.message("PlayEvent", &AnimatorSoundEvent::PlayEvent);
    }

private:
    std::shared_ptr<const LevelConfig> _levelConfig;
};

}
