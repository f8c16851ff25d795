/*
 * Opens the team feature once the level in `GlobalConfig::teamUnlockLevel` is passed, asking anew
 * at each call.
 */
#include "game/state/session_man.h"

#include "game/state/global_config.h"
#include "game/state/progress/level_helper.h"

namespace zr {

bool TeamMan::isUnlocked() const { return LevelHelper::isLevelPass(engine::toText(GlobalConfig::teamUnlockLevel)); }

}
