#pragma once
#include "game/prelude.h"

// How both robots touch the kitchen.
namespace zr {

class BasicAreaComponent;
class GameFSM;
class Map;
class Robot;

/// The level is being played. Once it is decided the board still obeys robots, so they must hold still themselves.
bool isOpenToRobots(const Ref<GameFSM>& level);

/// The best action of `component`, but never a throw; false when it had none. With a `foodId`, `area2` and `area3` are
/// offered too, and `preparer` hears of a failure. All pointers may be null.
bool robotTap(Map& board, BasicAreaComponent* component, int foodId, BasicAreaComponent* area2,
              BasicAreaComponent* area3, Robot* preparer);

}
