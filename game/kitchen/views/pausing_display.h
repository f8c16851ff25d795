#pragma once
#include "game/prelude.h"

namespace engine {
class Skeleton;
}

namespace zr {

/// Kitchen art whose skeletons and sounds stand still while the level's clock is paused.
class PausingDisplay : public engine::Component {
protected:
    using Skeletons = std::vector<Ref<engine::Skeleton>>;

    void onAwake() override;
    virtual Skeletons skeletons() const = 0;
    /// The speed of a skeleton from now on, and again after each pause.
    static void setSpeed(const Ref<engine::Skeleton>& skeleton, float speed);

private:
    void onTimerPause();
    void onTimerResume();
};

}
