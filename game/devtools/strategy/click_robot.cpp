/*
 * Carries out the strategy robot's decisions on the level's map: an ordinary tap goes through the
 * shared `robotTap`, while throwing food away addresses the map directly, with its own action.
 */
#include "game/devtools/strategy/click_robot.h"

#include "game/devtools/robot/robot_tap.h"
#include "game/kitchen/board/map.h"
#include "game/level/states/game_fsm.h"

namespace zr {

bool ClickRobot::triggerArea(const MapSupplyArea& area, const TaskList&, int foodId, BasicAreaComponent* area2,
                             BasicAreaComponent* area3) {
    return robotTap(*fsm->map, area.areaComponents.front(), foodId, area2, area3, robot);
}

void ClickRobot::triggerAreaForThrow(BasicAreaComponent& component) {
    fsm->map->triggerAreaComponent(&component, AreaComponentAction::THROW_FOOD, false);
}

}
