#pragma once
#include "game/ui/hud/entrance_icon.h"

namespace zr {

/// An activity's icon on the main page, with the time that is left. A derived icon calls `Init` with its kind in its
/// first frame, after the base has bound the tap.
class ActivityEntranceController : public EntranceIcon {
public:
    int _activityId = 0;

    virtual void Init(int activityId);
    virtual void _onEnter() { update_time(); }
    virtual void update_time();  ///< the HUD calls it once a second
    void refresh() override;     ///< only shows or hides it
    void onClick() override;
};

}
