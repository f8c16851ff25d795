#pragma once
#include "game/prelude.h"

namespace zr {

class ActivityReward;

/// The bubble that tells what is in a reward box. Its tail points down at the object that it is made under.
class BoxDescriptionController : public engine::Component {
public:
    static constexpr const char* kTemplate = "CommonActivity/Prefabs/ActivityBubble.prefab";

    ObjectRef parent;        ///< takes one item for each reward
    std::vector<int> width;  ///< of the bubble, for 1, 2, 3… rewards
    ObjectRef rect;
    Ref<engine::Text> descText;
    FIELDS_OF(engine::Component, parent, width, rect, descText)

    void Init(const ActivityReward& rewardCfg);  ///< without rewards the bubble is hidden
    void Init2(const std::string& desc);
    static void addItems(const ObjectRef& row, const ActivityReward& goods);  ///< a picture and a count for each

private:
    void popIn();
};

}
