#pragma once
#include "game/config/rewards.h"
#include "game/prelude.h"

namespace zr {

/// Lays rewards out as copies of `cell`, which has the children "icon", "num" and "infinite": up to four in the upper
/// row, more in both.
void showRewardRows(const std::vector<Reward>& rewards, const ObjectRef& cell, const ObjectRef& upper,
                    const ObjectRef& lower);

}
