/*
 * Turns a tutorial row into a tip, setting the converted members after `fill` so that their values
 * win.
 */
#include "game/config/tutorial_config.h"

#include "game/config/tables/general.h"
#include "game/foundation/util/game_util.h"

namespace zr {

void TutorialConfig::unmarshal(const TutorialConfigTemplate& row) {
    row.fill(*this);
    id = row.key;
    const std::vector<std::string> place = bracketList(row.pos);
    // Without exactly two entries the position falls back to a default Vec2.
    pos = place.size() == 2 ? engine::Vec2(GameUtil::floatParse(place[0]), GameUtil::floatParse(place[1]))
                            : engine::Vec2();
    needFormula = row.needFormula == 1;
    autoAujustPos = row.autoAdjustPos;
}

}
