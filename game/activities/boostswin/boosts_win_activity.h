#pragma once
#include "game/activities/activity_base.h"
#include "game/state/item_types.h"

namespace zr {

/// A streak of wins that lends boosts for the first seconds of the next level.
class BoostsWinActivity : public ActivityBase {
public:
    virtual std::vector<BoostType> getCurrentStepBoosts() const;
    virtual int getCurrentStepBoostsTime() const;  ///< seconds
    void showLevelEffect(Callback callback);  ///< shows what it lends, then calls back; at once when it lends nothing
};

}
