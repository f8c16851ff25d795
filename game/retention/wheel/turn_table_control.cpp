#include "game/retention/wheel/turn_table_control.h"

namespace zr {

// TODO: open once its level is passed, while spins are left today.
bool TurnTableControl::CheckOpen() const { return false; }

}
