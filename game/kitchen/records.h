#pragma once
#include <algorithm>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/ordered_map.h"

// What the design tables say about a kitchen, as plain typed records. The map data builds them once per map and shares
// them with the kitchen, which only reads them.
namespace zr {

struct FoodConfigTemplate;
struct FormulaConfigTemplate;
struct CombineNameConfigTemplate;
struct TrayAreaConfigTemplate;
struct DishAreaConfigTemplate;
struct CookAreaConfigTemplate;
struct AnimAreaConfigTemplate;
struct SpareAreaConfigTemplate;
struct MapSupplyConfigTemplate;

/// Upgrade levels by the id of what has them; ids and levels as decimal text.
using LevelMap = engine::OrderedMap<std::string, std::string>;

/// One food. Its lists hold one entry for each upgrade level; a level past the end takes the last one.
class FoodConfig {
public:
    std::string id, mapId;
    std::vector<std::string> level;  ///< first and last level id in which the food exists
    std::string name = "foods", type;
    std::vector<std::string> image, image2, transitionImage, tutorialImage, ccbImage, orderImage, ccbOrderImage,
        hungPointOrderImage, price;
    std::vector<std::string> ingredients, ingredients_order;
    std::string formulaId;
    int cookingCcbUpgradeId = 0;
    std::vector<std::string> cookingCCB, cookingEffect;
    int orderPlateAreaId = 0;
    std::vector<std::string> orderPlateImage;
    float scaleInTray = 0, scaleInSpare = 0, scaleInTheCombineDialog = 0, scaleInOrder = 0, scaleInBuffer = 0,
          offsetY = 0;
    int maxCookCount = 1;
    bool useCombineImage = false;
    std::string audio, hungPoint, hungPoint2, orderCombineFoodPrefab, combinePoint, guideHintId;
    int noRobotPrepare = 0;
    float recognizeDelay = 0, recognizeRate = 1;
    bool servable = false, noEnterTrayAnim = false;
    float maxScaleInTray = 0;
    int originalCount = 0, limit = 0;

    void unmarshal(const FoodConfigTemplate& row);
    std::string getImage(int level) const;
    std::string getImage2(int level) const;
    std::string getCCBImage(int level) const;
    std::string getOrderImage(int level) const;
    std::string getTransitionImage(int level) const;
    std::string getTutorialImage(int level) const;
    std::string getCCBOrderImage(int level) const;
    std::string getHungPointOrderImage(int level) const;
    int getPrice(int level) const;
    std::string getCookingCCB(const LevelMap& upgradeLevelMap) const;  ///< levels by upgrade id
    bool isScorched() const { return type.find('d') != std::string::npos; }
    bool canServeCustomer() const { return type.find('f') != std::string::npos; }
    std::shared_ptr<FoodConfig> Clone() const { return std::make_shared<FoodConfig>(*this); }
};

/// What makes what. `patterns` lists every order in which the ingredients may come together.
class FormulaConfig {
public:
    std::string id, mapId;
    std::vector<std::string> ingredients, priceWeights;
    int output = 0, output2 = 0, output3 = 0, output4 = 0;
    bool autoApply = false, isCookFormula = false;
    std::vector<std::string> priority;
    std::vector<std::vector<std::string>> patterns;

    void unmarshal(const FormulaConfigTemplate& row);
    void unmarshal(const FormulaConfig& other);  ///< a copy whose patterns are worked out anew

    /// Finds each given ingredient, searching on from where the last one was found, and hands its position and the
    /// value so far to `step`. The first one that is missing gets position −1 and ends the walk.
    template <class Value, class Step>
    Value walkIngredients(const std::vector<std::string>& given, Step step, Value value) const {
        auto from = ingredients.begin();
        for (const std::string& ingredient : given) {
            const auto found = std::find(from, ingredients.end(), ingredient);
            if (found == ingredients.end()) return step(ingredient, -1, value);
            value = step(ingredient, int(found - ingredients.begin()), value);
            from = found;
        }
        return value;
    }

private:
    void bakePatterns();
};

/// Pictures of a dish by the upgrade levels of up to four foods in it.
class CombineNameConfig {
public:
    int inputLevel1 = 0, inputId1 = 0, inputLevel2 = 0, inputId2 = 0, inputLevel3 = 0, inputId3 = 0, inputLevel4 = 0,
        inputId4 = 0, outputId = 0;
    std::string outputImage, outputOrderImage;  ///< names joined by ","
    std::vector<int> inputLevelList, inputIdList;

    void unmarshal(const CombineNameConfigTemplate& row);
};

/// All that a kitchen can make.
class MenuConfig {
public:
    std::vector<std::shared_ptr<FoodConfig>> foods;
    std::vector<std::shared_ptr<FormulaConfig>> formulas;
    std::vector<std::shared_ptr<CombineNameConfig>> combineNameTable;
};

enum class AreaComponentType { NONE = 0, COOK = 1, DISH = 2, TRAY = 3, ANIM = 4, SPARE = 5 };
enum class CookSubType { NORMAL = 0, CLEAN = 1, STIR = 2 };

/// One component of a kitchen area.
class BasicAreaConfig {
public:
    virtual ~BasicAreaConfig() = default;
    int cookType = 0;  ///< a `CookSubType`, of cookers only
    int areaId = 0;
    std::string mapId;
    AreaComponentType type = AreaComponentType::NONE;
};

/// One timed phase of a cooker.
class Phase {
public:
    int id = 0;
    std::vector<std::string> time;  ///< seconds for each upgrade level
    int formulaId = 0;              ///< −1: makes nothing
    float accelerateMultiple = 1;

    void unmarshal(int id, const std::string& phaseTime, int phaseFormulaId);
    float getPhaseTime(int level) const;  ///< −1 without a time
    void setAccelerateMultiple(float multiple) { accelerateMultiple = multiple; }
};

class CookComponentConfig : public BasicAreaConfig {
public:
    int supplyMaterial = 0;
    std::string name;
    bool autoStart = false;
    std::string autoGatherCount, gatherCount, cookTypeParam;  ///< a number, or one in brackets for each area level
    std::vector<Phase> phases;  ///< none: closed; one; or cooking, burning and an end that never comes
    std::string audioBegin, audioWork, audioEnd, audioBurnt, effectInstantCook;
    int actionInstantCook = 0;
    bool throwable = false, foodToDishOnly = false, ignoreCombineFirst = false, autoGatherCanCombine = false;
    std::string audioPutToTray, audioWorkStop;
    std::vector<std::string> bindDishAreas, bindTrayAreas;
    int recook = 0;

    void unmarshal(const CookAreaConfigTemplate& row);
    int getAutoGatherCount(int level) const;
    int getGatherCount(int level) const;
    int getCookTypeParam(int level) const;
};

class DishComponentConfig : public BasicAreaConfig {
public:
    std::string name;
    int supplyMaterial = 0, limit = 1, originalCount = 1;
    std::string status;
    int duration = 0, combineFirst = 0;
    std::string audioClickFood, audioFoodShow;

    void unmarshal(const DishAreaConfigTemplate& row);
};

class TrayComponentConfig : public BasicAreaConfig {
public:
    std::string name;
    std::vector<std::string> supplyMaterials, bindCookAreas;
    int autoToCook = 0;
    std::vector<std::string> destroyFoodId, destroyTime;
    int noThrow = 0;
    std::string combineOneMaterial;

    void unmarshal(const TrayAreaConfigTemplate& row);
    int getDestroyTime(int level) const;  ///< 0: the food keeps
};

class SpareComponentConfig : public BasicAreaConfig {
public:
    std::string name;
    std::vector<std::string> supplyMaterials;

    void unmarshal(const SpareAreaConfigTemplate& row);
};

class AnimComponentConfig : public BasicAreaConfig {
public:
    std::string name;
    std::vector<std::string> animTimes, supplyAreaIds;
    bool instantMoveAnim = false, adjustZOrder = false;
    int zOrderOffset = 0;
    bool halfAnim = false;

    void unmarshal(const AnimAreaConfigTemplate& row);
    float getAnimTime(int stage) const;
};

/// One area of the board and the art that shows it.
class MapSupplyConfig {
public:
    std::string mapId;
    int areaId = -1;
    std::string areaName, ccbName;
    int zorder = 0;

    void unmarshal(const MapSupplyConfigTemplate& row);
};

/// One weighted food of a food group; `sum` is the running total within the group.
struct FoodMap {
    int id = 0;
    std::string name;
    int weight = 0, sum = 0;
};

}
