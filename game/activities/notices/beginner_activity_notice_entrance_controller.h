#pragma once
#include "game/ui/hud/entrance_icon.h"

namespace zr {

/// The icon of a beginner activity that opens soon. Its template has a child "nd10" with a label "_label_time10" for
/// kind 10, and so on.
class BeginnerActivityNoticeEntranceController : public EntranceIcon {
public:
    ObjectRef ndRed;  ///< until the first tap; may be absent
    FIELDS_OF(EntranceIcon, ndRed)

    void init();
    void UpdateTime();
    void setActivityVisible(int activityId);
    void refresh() override { UpdateTime(); }
    void onClick() override;

protected:
    void onAwake() override;

private:
    std::vector<ObjectRef> activityNodes;
    std::vector<int> activityList;  // the kinds that were still locked when the icon was made
    int _activityId = 0;
};

}
