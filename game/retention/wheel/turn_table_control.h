#pragma once
#include "game/prelude.h"

namespace zr {

/// Decides whether the lucky wheel is offered.
class TurnTableControl : public engine::Component {
public:
    static bool CheckOpen();
    static bool IsOpen() { return CheckOpen(); }
};

}
