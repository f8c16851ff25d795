#pragma once
#include "game/prelude.h"

namespace zr {

/// Decides whether the lucky wheel is offered.
class TurnTableControl : public engine::Component {
public:
    bool CheckOpen() const;
    bool IsOpen() const { return CheckOpen(); }
};

}
