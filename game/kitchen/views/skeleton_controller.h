#pragma once
#include "game/prelude.h"

namespace zr {

/// A food put together from pictures: each child is a hang point that shows one ingredient, so that one template serves
/// every combination.
class SkeletonController : public engine::Component {
public:
    std::vector<ObjectRef> not_hideobj_list;  ///< children that are no hang points; shown as soon as one is used

    void init();   ///< collects the hang points
    void reset();  ///< hides all children
    ObjectRef getHungPoint(const std::string& hangPoint) const { return nextBoneIndex.get(hangPoint); }
    /// Shows a picture at the hang point and returns it; null when there is no such point.
    ObjectRef useHungPoint(const std::string& hangPoint, const std::string& atlasPath, const std::string& strImage);
    FIELDS_OF(engine::Component, not_hideobj_list)

private:
    bool isInit = false;
    engine::OrderedMap<std::string, ObjectRef> nextBoneIndex;
};

}
