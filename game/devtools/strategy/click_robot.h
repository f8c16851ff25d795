#pragma once
#include "game/devtools/robot/robot_actions.h"

namespace zr {

class GameFSM;

/// The strategy robot's finger.
class ClickRobot {
public:
    void init(const Ref<GameFSM>& level) { fsm = level; }
    /// Taps the area's first component, and never throws food away; false when the tap did nothing.
    bool triggerArea(const MapSupplyArea& area, const TaskList& taskContainer = {}, int foodId = 0,
                     BasicAreaComponent* area2 = nullptr, BasicAreaComponent* area3 = nullptr);
    void triggerAreaForThrow(BasicAreaComponent& component);

    Ref<GameFSM> fsm;
    Robot* robot = nullptr;  ///< a first robot that hears of failed taps for a `foodId`
};

}
