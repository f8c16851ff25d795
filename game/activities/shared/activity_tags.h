#pragma once
#include "game/activities/activity_man.h"

namespace zr {

// A popup has room for one tag. When a level counts for several activities, none is shown.

/// The activity that a level counts for, on its begin popup. A tap opens the activity.
class ActivityTagStartController : public engine::Component {
public:
    ObjectRef root, spCommonCollectionIcon, btnIcon1, iconBg1, iconNoTextBg1;
    Ref<engine::Text> lblCanCollect;
    FIELDS_OF(engine::Component, root, spCommonCollectionIcon, lblCanCollect, btnIcon1, iconBg1, iconNoTextBg1)

    std::string _levelId;
    std::vector<activityTagInfo> tagIcons;

    void init(const std::string& levelId);

private:
    void show(const activityTagInfo& tag);
};

/// What a level brought for it, on its result popup.
class ActivityTagFinishController : public engine::Component {
public:
    ObjectRef root, spCommonCollectionIcon;
    Ref<engine::Text> lblCommonCollected;
    FIELDS_OF(engine::Component, root, spCommonCollectionIcon, lblCommonCollected)

    std::string _levelId;
    bool _isSuccess = false, delayShow = false;
    std::vector<activityTagInfo> tagInfo;

    void init(const std::string& levelId, bool isSuccess, bool delayShow);  ///< delayed: the caller calls `show`
    void _onEnter();
    void show();
};

}
