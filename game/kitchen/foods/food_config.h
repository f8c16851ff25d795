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

/// One weighted food of a food group; `sum` is the running total within the group.
struct FoodMap {
    int id = 0;
    std::string name;
    int weight = 0, sum = 0;
};

/// The entry of an upgrade level; past the end the last one counts.
std::string entryOfLevel(const std::vector<std::string>& list, int level);

}
