#pragma once
#include "game/prelude.h"

namespace zr {

/// One check of the arrival chain. It dispatches `ISLAND_CHECK_NEXT` when it is done, at once when it has nothing to
/// show; the argument of that event is handed to the next step. `ISLAND_CHECK_KILL` ends the chain.
struct ArrivalStep {
    std::string name;  ///< for the log
    std::function<void(const engine::Any&)> run;
};

}
