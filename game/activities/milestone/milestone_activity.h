#pragma once
#include "game/activities/activity_base.h"

namespace zr {

/// An activity on a map of its own, whose levels are divided into milestones.
class MilestoneActivity : public ActivityBase {
public:
    // TODO: the levels of its milestones.
    std::vector<std::shared_ptr<LevelConfig>> getTotalLevelList() const { return {}; }
};

}
