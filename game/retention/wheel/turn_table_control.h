#pragma once
#include "game/prelude.h"

namespace zr {

/// Decides whether the lucky wheel is offered.
class TurnTableControl : public engine::Component {
public:
    static bool CheckOpen();  ///< a spin of some kind is left today
    static bool IsOpen() { return CheckOpen(); }
    static bool IsAdReady();  ///< a video for a spin can be watched now
};

}
