#pragma once
#include "game/prelude.h"

namespace zr {

/// Opens the cheat panel. The main page's HUD and the cooking page add it while the cheat switch is on.
class CheatButton : public engine::Component {
public:
    static constexpr const char* kName = "CheatButton";  ///< of its object

protected:
    void onFirstFrame() override;
};

}
