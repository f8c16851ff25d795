#pragma once
#include "game/ui/hud/entrance_icon.h"

namespace zr {

/// The piggy bank's icon in the HUD.
class PiggyBankEntranceController : public EntranceIcon {
public:
    void updateTime();
    void updateGemsAnimated();  ///< the gems of the last level fly in
};

}
