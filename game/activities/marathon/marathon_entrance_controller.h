#pragma once
#include "game/activities/streak/streak_entrance_controller.h"

namespace engine {
class Animator;
}

namespace zr {

/// The marathon's icon on the main page. A new win flies to it from the level's slot before it is counted.
class MarathonEntranceController : public StreakEntranceController {
public:
    Ref<engine::Animator> _animator;
    void fields(engine::Fields& f) override;

    static Ref<MarathonEntranceController> find();  ///< the HUD's; null when it shows none
    static void refreshShown();

    void _onEnter() override;
    void showProgressAppearAnim();
    void increase();

protected:
    void onFirstFrame() override;
};

}
