/*
 * Indexes child objects by name as hang points and shows pictures on them, while hangIngredients
 * walks a recipe to find which foods to hang. Call reset before useHungPoint: its first run fills
 * the index, and later runs clear the last food from view.
 */
#include "game/kitchen/views/skeleton_controller.h"

#include "game/foundation/util/game_util.h"
#include "game/kitchen/foods/food_man.h"
#include "game/kitchen/views/kitchen_art.h"
#include "game/state/util.h"

namespace zr {

namespace {

constexpr int kDeepestRecipe = 16;  // what a machine makes of nothing lists itself as its ingredient

bool hangAll(const FoodMan& foodMan, const FoodMan::Ids& foodIds, const std::function<bool(const TrayItem&)>& hang,
             int depth) {
    // At the limit the food counts as one that cannot be shown; without it a recipe that contains
    // itself would recurse without end.
    return depth < kDeepestRecipe && std::ranges::all_of(foodIds, [&](const std::string& id) {
               const TrayItem* item = foodMan.getTrayItemConfig(Util::toId(id));
               if (!item) return false;
               if (!item->hungPoint.empty()) {
                   if (item->image.empty() && item->hungPointOrderImage.empty()) return false;
                   // When the callback refuses, the search goes on to the food's ingredients, so a
                   // missing point for a whole dish can still be met by points for its parts.
                   if (hang(*item)) return true;
               }
               const FoodMan::Ids& parts = foodMan.getViewFormulaForOutput(item->foodId);
               return !parts.empty() && hangAll(foodMan, parts, hang, depth + 1);
           });
}

}

void SkeletonController::init() {
    for (const ObjectRef& child : object()->children())
        if (std::ranges::find(not_hideobj_list, child) == not_hideobj_list.end()) nextBoneIndex[child->name()] = child;
    const engine::Vec3 place = object()->localPosition();
    object()->setLocalPosition({place.x, place.y, -0.01f});
}

void SkeletonController::reset() {
    if (!std::exchange(isInit, true)) init();
    for (const ObjectRef& child : object()->children()) child->setActive(false);
}

ObjectRef SkeletonController::useHungPoint(const std::string& hangPoint, const std::string& atlasPath,
                                           const std::string& strImage) {
    const ObjectRef point = getHungPoint(hangPoint);
    // Leaves before anything is switched on, so an unknown point does not bring up the fixed
    // children.
    if (!point) return nullptr;
    for (const ObjectRef& fixed : not_hideobj_list)
        if (fixed) fixed->setActive(true);
    point->setActive(true);
    GameUtil::SetDynImage(point, atlasPath, KitchenArt::spriteName(strImage), true, false);
    return point;
}

bool hangIngredients(const FoodMan& foodMan, const std::vector<std::string>& foodIds,
                     const std::function<bool(const TrayItem&)>& hang) {
    return hangAll(foodMan, foodIds, hang, 0);
}

}
