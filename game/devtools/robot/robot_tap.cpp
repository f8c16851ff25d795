/*
 * Lets the board choose and carry out the action among the components a robot offers, and reports
 * whether anything came of it.
 */
#include "game/devtools/robot/robot_tap.h"

#include "game/devtools/robot/robot.h"
#include "game/kitchen/board/map.h"
#include "game/level/states/game_fsm.h"
#include "game/level/states/in_game_state.h"

namespace zr {

bool isOpenToRobots(const Ref<GameFSM>& level) {
    return level && !level->disposed && level->isInState(InGameState::kName);
}

bool robotTap(Map& board, BasicAreaComponent* component, int foodId, BasicAreaComponent* area2,
              BasicAreaComponent* area3, Robot* preparer) {
    ComponentList candidates{component};
    // Without a food the two extra areas are ignored, even when they are given.
    if (foodId > 0) candidates.insert(candidates.end(), {area2, area3});
    std::erase(candidates, nullptr);
    const auto tap = board.triggerAreaComponents(candidates, {AreaComponentAction::THROW_FOOD});
    // An answer of NONE counts as a failure, just like no answer.
    const bool didSomething = tap && tap->action != AreaComponentAction::NONE;
    if (!didSomething && foodId > 0 && preparer) preparer->triggerAreaFailed(foodId);
    return didSomething;
}

}
