#pragma once
#include "game/activities/activity_base.h"
#include "game/config/tables/activities.h"

namespace zr {

/// An activity that counts customers, dishes or combos over many levels.
// TODO: count in the running level, and keep the progress towards the milestones.
class Collection2Activity : public ActivityBase {
public:
    CommonCollectionTarget collectionTarget = CommonCollectionTarget::Customer;
    std::string collectionTargetBgIcon;  ///< sprite of the item, in the atlas `getIconPath`
    int itemCollectedOfThisLevel = 0;
    bool _isProgressingInLevel = false;

    bool isProgressingInLevel() const { return isOpen() && _isProgressingInLevel; }  ///< the running level counts
};

}
