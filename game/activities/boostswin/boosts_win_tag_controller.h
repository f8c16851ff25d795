#pragma once
#include "game/prelude.h"

namespace zr {

/// The streak's progress on a level's popup.
class BoostsWinTagController : public engine::Component {
public:
    void Init(int levelId, int uiType);  ///< 1 before the level, 2 after a win, 3 after a loss
    void showEffect();                   ///< the step that the win added
};

}
