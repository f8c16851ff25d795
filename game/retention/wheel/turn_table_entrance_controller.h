#pragma once
#include "game/prelude.h"

namespace zr {

/// The HUD's button of the lucky wheel.
// TODO: let it sparkle, and mark it while a spin for a video is ready.
class TurnTableEntranceController : public engine::Component {
protected:
    void onFirstFrame() override;
};

}
