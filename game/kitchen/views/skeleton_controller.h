#pragma once
#include "game/prelude.h"

namespace zr {

class FoodMan;
class TrayItem;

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

/// Shows foods in turn and stops at the first that cannot be shown. `hang` is given each food that names a hang point
/// and returns whether the point exists; a food without one is shown by its own ingredients.
bool hangIngredients(const FoodMan& foodMan, const std::vector<std::string>& foodIds,
                     const std::function<bool(const TrayItem&)>& hang);

}
