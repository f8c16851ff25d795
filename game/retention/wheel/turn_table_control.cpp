#include "game/retention/wheel/turn_table_control.h"

#include "game/state/global_config.h"
#include "game/state/progress/level_helper.h"

namespace zr {

// TODO: close it when the day's spins are used up.
bool TurnTableControl::CheckOpen() { return LevelHelper::isLevelPass(engine::toText(GlobalConfig::turnTableLevel)); }

}
