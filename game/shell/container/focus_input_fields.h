#pragma once
#include "game/prelude.h"

namespace zr {

/// Empties the input field beside it whenever the player selects that.
class FocusInputFields : public engine::Component {
public:
    void OnSelect();

protected:
    void onFirstFrame() override;
};

}
