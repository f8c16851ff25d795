#pragma once
#include "game/config/table.h"

namespace zr {

// Columns in brackets, "[a,b,c]", hold one entry for each upgrade level unless their comment says otherwise; a level
// past the end takes the last one.

/// Every food of every kitchen: raw, half done, finished and burnt. Ids are unique over all maps.
struct FoodConfigTemplate {
    std::string key, mapId, name;
    std::string type;   ///< letters: d burnt, f can be served and ordered, e can be ordered
    std::string level;  ///< [first,last] level id in which the food exists
    int servable = 0;
    std::string guideHintId;
    int cookingCcbUpgradeId = 0;
    std::string cookingCcb, cookingParticle, image;
    std::string price;  ///< none: priced by what it is made of
    float scaleInTray = 0, scaleInTheCombineDialog = 0, scaleInOrder = 0, scaleInBuffer = 0, offsetY = 0;
    std::string audio, orderCombineFoodPrefab, combinePoint;
    int orderPlateAreaId = 0;
    std::string orderPlateImage, orderImage, ingredients_order, ccbImage, hungPoint;
    std::string formulaId, ingredients;  ///< only for half-done foods: the formula that they are part of
    int useCombineImage = 0, maxCookCount = 0;
    std::string image2, hungPoint2, hungPointOrderImage;
    float maxScaleInTray = 0;
    std::string transitionImage;
    int noRobotPrepare = 0;
    std::string ccbOrderImage;
    int noEnterTrayAnim = 0, originalCount = 0, limit = 0;
    std::string tutorialImage;
    float scaleInSpare = 0;
    COLUMNS(key, mapId, name, type, level, servable, guideHintId, cookingCcbUpgradeId, cookingCcb, cookingParticle,
            image, price, scaleInTray, scaleInTheCombineDialog, scaleInOrder, scaleInBuffer, offsetY, audio,
            orderCombineFoodPrefab, combinePoint, orderPlateAreaId, orderPlateImage, orderImage, ingredients_order,
            ccbImage, hungPoint, formulaId, ingredients, useCombineImage, maxCookCount, image2, hungPoint2,
            hungPointOrderImage, maxScaleInTray, transitionImage, noRobotPrepare, ccbOrderImage, noEnterTrayAnim,
            originalCount, limit, tutorialImage, scaleInSpare)
};

/// What makes what.
struct FormulaConfigTemplate {
    std::string key, mapId, id;
    int output = 0, autoApply = 0;  ///< applied by itself on a tray, or only by a cooker or by hand
    std::string ingredients, priority, priceWeights;
    int output2 = 0, output3 = 0, output4 = 0;
    COLUMNS(key, mapId, id, output, autoApply, ingredients, priority, priceWeights, output2, output3, output4)
};

/// Pictures of a dish that depend on the upgrade levels of what is in it. An input id below 0 asks for nothing.
struct CombineNameConfigTemplate {
    std::string key;
    int inputLevel1 = 0, inputId1 = 0, inputLevel2 = 0, inputId2 = 0, inputLevel3 = 0, inputId3 = 0, inputLevel4 = 0,
        inputId4 = 0, outputId = 0;
    std::string outputImage, outputOrderImage;  ///< without brackets
    COLUMNS(key, inputLevel1, inputId1, inputLevel2, inputId2, inputLevel3, inputId3, inputLevel4, inputId4, outputId,
            outputImage, outputOrderImage)
};

/// Weights by which generated orders choose a group of foods, then a food.
struct FoodGroupConfigTemplate {
    std::string key, mapId, groupName;
    int groupId = 0, groupWeight = 0, id = 0;
    std::string name, description;
    int weight = 0;
    std::string kestelMergeFood;
    FIELDS(key, mapId, groupName, groupId, groupWeight, id, name, description, weight, kestelMergeFood)
};

/// A cooker. Phase 1 makes the done food, phase 2 the burnt one.
struct CookAreaConfigTemplate {
    std::string key, mapId, areaId, supplyMaterial;
    int autoStart = 0;
    std::string autoGatherCount, phaseTime1;
    int phaseFormulaId1 = 0;
    std::string phaseTime2;
    int phaseFormulaId2 = 0;
    std::string audioBegin, audioWork, audioEnd, audioBurnt, audioPutToTray, audioWorkStop, effectInstantCook;
    int actionInstantCook = 0;
    std::string gatherCount;
    int foodToDishOnly = 0, throwable = 0, recook = 0, cookType = 0;
    std::string bindDishAreas, cookTypeParam;
    int autoGatherCanCombine = 0;
    std::string name;
    COLUMNS(key, mapId, areaId, supplyMaterial, autoStart, autoGatherCount, phaseTime1, phaseFormulaId1, phaseTime2,
            phaseFormulaId2, audioBegin, audioWork, audioEnd, audioBurnt, audioPutToTray, audioWorkStop,
            effectInstantCook, actionInstantCook, gatherCount, foodToDishOnly, throwable, recook, cookType,
            bindDishAreas, cookTypeParam, autoGatherCanCombine, name)
};

/// A bin or a shelf of one ready food.
struct DishAreaConfigTemplate {
    std::string key, mapId, areaId;
    int supplyMaterial = 0;
    int limit = 0;  ///< most portions; −1 never runs out
    std::string audioClickFood, audioFoodShow;
    int originalCount = 0;
    std::string status;
    int duration = 0, combineFirst = 0;
    COLUMNS(key, mapId, areaId, supplyMaterial, limit, audioClickFood, audioFoodShow, originalCount, status, duration,
            combineFirst)
};

/// A tray, on which foods wait and combine.
struct TrayAreaConfigTemplate {
    std::string key, mapId, areaId, supplyMaterials, bindCookAreas, combineOneMaterial, destroyFoodId, destroyTime;
    int autoToCook = 0, noThrow = 0;
    COLUMNS(key, mapId, areaId, supplyMaterials, bindCookAreas, combineOneMaterial, destroyFoodId, destroyTime,
            autoToCook, noThrow)
};

/// A slot where a food can be parked.
struct SpareAreaConfigTemplate {
    std::string key, mapId, areaId, supplyMaterials;
    COLUMNS(key, mapId, areaId, supplyMaterials)
};

/// A worker who goes to the areas that cook.
struct AnimAreaConfigTemplate {
    std::string key, mapId, areaId, name, animTimes, supplyAreaIds;
    int adjustZOrder = 0, zOrderOffset = 0, instantMoveAnim = 0, halfAnim = 0;
    COLUMNS(key, mapId, areaId, name, animTimes, supplyAreaIds, adjustZOrder, zOrderOffset, instantMoveAnim, halfAnim)
};

GAME_TABLE(FoodConfigTemplateByte, FoodConfigTemplate, atLaunch(3))
GAME_TABLE(FormulaConfigTemplateByte, FormulaConfigTemplate)
GAME_TABLE(CombineNameConfigTemplateByte, CombineNameConfigTemplate)
GAME_TABLE(FoodGroupConfigTemplateByte, FoodGroupConfigTemplate)
GAME_TABLE(CookAreaConfigTemplateByte, CookAreaConfigTemplate)
GAME_TABLE(DishAreaConfigTemplateByte, DishAreaConfigTemplate)
GAME_TABLE(TrayAreaConfigTemplateByte, TrayAreaConfigTemplate)
GAME_TABLE(SpareAreaConfigTemplateByte, SpareAreaConfigTemplate)
GAME_TABLE(AnimAreaConfigTemplateByte, AnimAreaConfigTemplate)

}
