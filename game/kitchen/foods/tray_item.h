#pragma once
#include "game/kitchen/foods/food_config.h"

namespace zr {

/// How one food looks at the upgrade levels of the running level. A picture or scale that its row leaves out is the
/// plain one.
class TrayItem {
public:
    TrayItem(const FoodConfig& food, int level, const LevelMap& upgradeLevelMap);

    int foodId = 0;
    std::string imageKey;  ///< as the table has it; the other names end in ".png" unless they have an ending
    std::string image, image2, orderImage, tutorialImage, transitionImage, ccbImage, ccbOrderImage, hungPointOrderImage;
    float scale = 0, scaleInSpare = 0, scaleInTheCombineDialog = 0, scaleInOrder = 0, scaleInBuffer = 0, offsetY = 0;
    std::string hungPoint, hungPoint2;
    std::string cookingCCB;
    std::vector<std::string> cookingEffect;  ///< by phase
    std::string orderCombineFoodPrefab, combinePoint;
    int orderPlateAreaId = 0;
    std::vector<std::string> orderPlateImage;  ///< by the level of that area
};

}
