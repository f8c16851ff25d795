#pragma once
#include <optional>

#include "game/kitchen/foods/formula_index_tree_node.h"
#include "game/kitchen/foods/tray_item.h"
#include "game/prelude.h"

namespace zr {

class Map;

/// The formulas that make one food.
struct FormulasForFood {
    int output = 0;
    std::vector<const FormulaConfig*> combineFormulas;  ///< apply by themselves
    std::vector<const FormulaConfig*> cookFormulas;
    std::vector<const FormulaConfig*> hiddenFormulas;  ///< changes by hand
    const FormulaConfig* viewFormula = nullptr;        ///< the recipe that an order shows
    const FormulaConfig* priceFormula = nullptr;       ///< prices a food without a price of its own
};

/// The foods of one level and what makes what. Built once when the level starts and only read afterwards; pointers
/// into it are good as long as it lives. A lookup that finds nothing returns null, 0 or an empty list.
class FoodMan : public engine::Tracked {
public:
    using Ids = std::vector<std::string>;

    engine::OrderedMap<int, FoodConfig> foods;
    engine::OrderedMap<std::string, FormulaConfig> formulas;
    std::vector<std::shared_ptr<CombineNameConfig>> combineNameTable;
    engine::OrderedMap<int, TrayItem> trayItems;
    LevelMap foodLevelMap;
    engine::OrderedMap<int, FormulasForFood> formulasByOutput;
    bool upgradeLevelsSpecified = false;  ///< the level fixes its own upgrade levels
    std::string lockedFoods;
    bool hasLockedFood = false;
    FormulaIndexTreeNode formulasDictionary;
    Ref<Map> _map;  ///< may be none

    void resetWithConfig(const MenuConfig& config, const LevelMap& foodLevelMap, const LevelMap& upgradeLevelMap,
                         bool upgradeLevelsSpecified, const std::string& lockedFoods, const std::string& mapId,
                         const Ref<Map>& map);

    const FoodConfig* getFoodById(int id) const { return foods.find(id); }
    const FormulaConfig* getFormulaById(const std::string& id) const { return formulas.find(id); }
    const TrayItem* getTrayItemConfig(int id) const { return trayItems.find(id); }
    const FormulasForFood* _getFormulasByOutput(int foodId) const { return formulasByOutput.find(foodId); }
    const FormulaConfig* getPriceFormulaForOutput(int foodId) const;
    int getFoodLevelById(const std::string& foodId) const;
    int getFoodPrice(int id) const { return getFoodPrice(id, foodLevelMap); }
    int getFoodPrice(int id, const LevelMap& levelMap) const;

    bool isFoodLocked(const std::string& foodId) const;
    bool isIngredientsLocked(const Ids& ingredients) const;  ///< any of them
    bool hasFoodLocked() const;
    bool isFoodScorched(int foodId) const;
    bool canServeCustomer(int foodId) const;
    bool isFoodExistsInLevel(int foodId, int levelId) const;

    const Ids& getViewFormulaForOutput(int foodId) const;
    const Ids& getCombineFormulaForOutput(int foodId) const;  ///< the first allowed order of its ingredients
    /// What comes about by itself when `newIngredient` (0: nothing) joins the held foods from `beginIdx` to `endIdx`
    /// (−1: the last one).
    int getCombineOutput(const Ids& pattern, int newIngredient, int beginIdx = 0, int endIdx = -1) const;
    int getFoodChangeOutput(const Ids& pattern) const;  ///< what a change by hand makes of the held foods
    /// All that goes into a food, in the order of making: every made food directly after its ingredients.
    Ids getMakeProcedureForFood(const std::string& output) const;
    Ids getIngredientsOrder(const std::string& mapId, const std::string& output) const;

private:
    const CombineNameConfig* getCombineFoodItem(const FoodConfig& food) const;
    void addTrayItem(FoodConfig& food, const LevelMap& upgradeLevelMap);
    void _bakeMiddleFoodFormula();
    void _clearLockedFoodFormula();
    void _bakeFormulaForOutputs();
    const FormulaIndexTreeNode* follow(const FormulaIndexTreeNode& node, int foodId) const;
    const FormulaIndexTreeNode* _getFormulaNodeByInput(const Ids& held, int newIngredient, bool includeNoAutoCombine,
                                                       int begin, int end) const;
    int priceOf(int id, const LevelMap& levelMap, std::vector<int>& path) const;
    void _extractIngredientsForFormula(const std::string& food, Ids& path, Ids& procedure) const;
};

}
