#include "game/devtools/autoplay/autoplay_levels_man.h"

namespace zr {

// TODO: answer the pages' and popups' announcements, level by level, until the range is played.
void AutoplayLevelsMan::start(int, int, int, int) {}
void AutoplayLevelsMan::stop() {}
void AutoplayLevelsMan::updateLevelInfo(int, int) {}

}
