#pragma once
#include "engine/draw/skeleton.h"
#include "game/prelude.h"

namespace zr {

/// The chest of the daily tasks, and the reward that rises from it.
class NewTaskRewardController : public engine::Component {
public:
    void refresh();
    void rattle();
    void open();

    Ref<engine::Skeleton> sp;
    ObjectRef spReward;
    ObjectRef ndClaimed;  ///< stands in the chest's place until the next deal
    Ref<engine::Text> lbRewardCount;
    FIELDS_OF(engine::Component, sp, spReward, ndClaimed, lbRewardCount)

private:
    void rest();
    engine::Tween rising_;
};

}
