#include "game/retention/wheel/turn_table_control.h"

#include "game/state/progress/level_helper.h"

namespace zr {

namespace {
constexpr const char* kUnlockLevel = "1081";
}

// TODO: close it when the day's spins are used up.
bool TurnTableControl::CheckOpen() { return LevelHelper::isLevelPass(kUnlockLevel); }

}
