/*
 * Turns the row of one food into the pictures, scales and names for one level, so that gaps in the
 * row are filled once, at construction.
 */
#include "game/kitchen/foods/tray_item.h"

#include "game/config/table.h"

namespace zr {

namespace {
// "egg" becomes "egg.png" and "egg.prefab" stays as it is. An empty name gives `otherwise`
// unchanged, so that has to be a finished file name already.
std::string fileName(const std::string& name, const std::string& otherwise = "") {
    if (name.empty()) return otherwise;
    return name.find('.') == std::string::npos ? name + ".png" : name;
}

float scaleOr(float scale, float otherwise) { return scale > 0 ? scale : otherwise; }
}

// Members are set in the order in which the header declares them, whatever the order here: image
// has to stay declared before orderImage, orderImage before ccbOrderImage, and scale before the
// scales that fall back on it.
TrayItem::TrayItem(const FoodConfig& food, int level, const LevelMap& upgradeLevelMap)
    : foodId(intOf(food.id)),
      imageKey(food.getImage(level)),
      image(fileName(imageKey)),
      image2(fileName(food.getImage2(level))),
      orderImage(fileName(food.getOrderImage(level), image)),
      tutorialImage(fileName(food.getTutorialImage(level), image)),
      transitionImage(fileName(food.getTransitionImage(level), image)),
      ccbImage(fileName(food.getCCBImage(level), image)),
      ccbOrderImage(fileName(food.getCCBOrderImage(level), orderImage)),
      hungPointOrderImage(fileName(food.getHungPointOrderImage(level))),
      scale(food.scaleInTray),
      scaleInSpare(scaleOr(food.scaleInSpare, scale)),
      scaleInTheCombineDialog(scaleOr(food.scaleInTheCombineDialog, scale)),
      scaleInOrder(scaleOr(food.scaleInOrder, scale)),
      scaleInBuffer(scaleOr(food.scaleInBuffer, food.scaleInOrder)),
      offsetY(food.offsetY),
      hungPoint(food.hungPoint),
      hungPoint2(food.hungPoint2),
      cookingCCB(food.getCookingCCB(upgradeLevelMap)),
      cookingEffect(food.cookingEffect),
      orderCombineFoodPrefab(food.orderCombineFoodPrefab),
      combinePoint(food.combinePoint),
      orderPlateAreaId(food.orderPlateAreaId),
      orderPlateImage(food.orderPlateImage) {}

}
