/*
 * Builds the foods and formulas of one level from the menu and then answers questions about them:
 * what is locked, what a food costs, what it is made of and what held foods turn into. Building
 * filters foods by map and locks, gives half-done foods formulas of their own, and only then
 * groups the formulas by output and enters their patterns in a tree. Groups and tree refer to the
 * formulas in place, so the formulas must not change afterwards. Prices and recipes walk the
 * groups recursively, while combinations walk the tree one held food at a time.
 */
#include "game/kitchen/foods/food_man.h"

#include "engine/core/faults.h"
#include "game/config/config_man.h"
#include "game/config/map_data_config.h"
#include "game/config/table.h"

namespace zr {

using engine::toText;

namespace {
// Lookups return references, so an empty result needs an object that outlives the call.
const FoodMan::Ids kNoIds;
constexpr int kLastLevel = 99999999;

/// A row with a text in the place of a number is logged and left out, so that no later lookup can throw.
bool hasOnlyNumbers(std::string_view kind, const std::string& id, std::initializer_list<FoodMan::Ids> lists) {
    for (const FoodMan::Ids& list : lists)
        for (const std::string& entry : list)
            if (!entry.empty() && !engine::tryParseInt(entry)) {
                engine::logFault(kind, " ", id, " is left out: \"", entry, "\" is no whole number");
                return false;
            }
    return true;
}

/// The formula for the part of `whole` that a half-done food stands for; none when its ingredients are no such part.
std::optional<FormulaConfig> partOf(const FormulaConfig& whole, const FoodConfig& food) {
    // Starts as a full copy, so flags such as autoApply carry over; the id is still that of the
    // whole until the caller replaces it.
    FormulaConfig part = whole;
    part.ingredients = food.ingredients;
    part.output = intOf(food.id);
    part.priceWeights.clear();
    part.priority.clear();
    // Called by walkIngredients with the position in the whole formula. For a whole of 11, 12, 13
    // with priorities 3, 2, 1, a food of 11, 13 gets positions 0 and 2 and so priorities 3, 1. A
    // food of 13, 11 fails, because the search never goes back.
    const auto take = [&](const std::string& ingredient, int position, bool) {
        if (position < 0) {
            engine::logInfo("FoodMan._bakeMiddleFoodFormula ----> the ingredient ", ingredient, " of foods ", food.id,
                            " is not found in it's formula id!");
            return false;
        }
        const auto at = size_t(position);
        // Either list may be shorter than the ingredients; an absent weight counts as 1 in
        // priceOf.
        if (at < whole.priority.size()) part.priority.push_back(whole.priority[at]);
        if (at < whole.priceWeights.size()) part.priceWeights.push_back(whole.priceWeights[at]);
        return true;
    };
    if (!whole.walkIngredients(food.ingredients, take, true)) return std::nullopt;
    return part;
}

/// An id that comes several times is gathered at its last place.
void gatherRepeats(FoodMan::Ids& ids) {
    // The sort moves the strings about, so the keys are taken from an untouched copy. For 11, 12,
    // 11 the keys are 3, 2, 3, which gives 12, 11, 11. Side by side, repeats can all match one
    // position in walkIngredients.
    const FoodMan::Ids given = ids;
    std::ranges::stable_sort(
        ids, {}, [&](const std::string& id) { return given.rend() - std::find(given.rbegin(), given.rend(), id); });
}
}

// Building

void FoodMan::resetWithConfig(const MenuConfig& config, const LevelMap& foodLevels, const LevelMap& upgradeLevelMap,
                              bool levelsSpecified, const std::string& locked, const std::string& mapId,
                              const Ref<Map>& map) {
    // These fields come first because the lock tests and the tray items below read them. The
    // containers are filled without being emptied, so this is meant for a fresh object.
    foodLevelMap = foodLevels;
    upgradeLevelsSpecified = levelsSpecified;
    lockedFoods = locked;
    _map = map;
    hasLockedFood = hasFoodLocked();

    if (config.foods.empty()) engine::logError("FoodMan.resetWithConfig ----> fatal: no foods config!");
    for (const auto& food : config.foods) {
        if (food->mapId != mapId) continue;
        // A food falls out for its own lock or for that of a direct ingredient.
        if (hasLockedFood && (isFoodLocked(food->id) || isIngredientsLocked(food->ingredients))) continue;
        if (hasOnlyNumbers("Food", food->id, {{food->id}, food->level, food->price, food->ingredients}))
            foods.set(intOf(food->id), *food);
    }
    for (const auto& formula : config.formulas)
        if (formula->mapId == mapId &&
            hasOnlyNumbers("Formula", formula->id, {{formula->id}, formula->ingredients, formula->priceWeights}))
            formulas[formula->id].unmarshal(*formula);
    // Has to be in place before addTrayItem, which looks for its pictures here.
    combineNameTable = config.combineNameTable;
    for (auto& [id, food] : foods) addTrayItem(food, upgradeLevelMap);

    // The order matters: new formulas are added first, then those without a remaining output are
    // erased, and last come the groups and the tree, which keep references to what is left.
    _bakeMiddleFoodFormula();
    _clearLockedFoodFormula();
    _bakeFormulaForOutputs();
}

const CombineNameConfig* FoodMan::getCombineFoodItem(const FoodConfig& food) const {
    const auto fits = [&](const CombineNameConfig& row) {
        // A negative id marks an unused slot. For the others the food must have at least the level
        // that the row asks for.
        for (size_t i = 0; i < row.inputIdList.size(); ++i)
            if (row.inputIdList[i] >= 0 && getFoodLevelById(toText(row.inputIdList[i])) < row.inputLevelList[i])
                return false;
        return true;
    };
    const CombineNameConfig* last = nullptr;
    for (const auto& row : combineNameTable)
        if (toText(row->outputId) == food.id && fits(*row)) last = row.get();
    return last;
}

void FoodMan::addTrayItem(FoodConfig& food, const LevelMap& upgradeLevelMap) {
    // The pictures are replaced before the tray item is made, so that it is built from the final
    // ones.
    if (food.useCombineImage) {
        if (const CombineNameConfig* row = getCombineFoodItem(food)) {
            food.image = engine::split(row->outputImage, ",");
            food.orderImage = engine::split(row->outputOrderImage, ",");
        } else {
            engine::logFault("Food ", food.id, " keeps its own pictures: no CombineName row fits");
        }
    }
    trayItems.set(intOf(food.id), TrayItem(food, getFoodLevelById(food.id), upgradeLevelMap));
}

/// A half-done food names the formula of the whole dish; here it gets one of its own.
void FoodMan::_bakeMiddleFoodFormula() {
    int lastId = 0;
    // New ids count on from the highest one, so they cannot meet an id from the tables.
    for (const auto& [id, formula] : formulas) lastId = std::max(lastId, intOf(id));
    for (auto& [id, food] : foods) {
        const FormulaConfig* whole = getFormulaById(food.formulaId);
        // A formula whose output is this very food is already its own.
        if (!whole || whole->output == id) continue;
        const std::string newId = toText(++lastId);
        // Changes the food itself, and has to come before partOf, which searches forwards only.
        gatherRepeats(food.ingredients);
        std::optional<FormulaConfig> part = partOf(*whole, food);
        // A food that is no part of the dish is detached from the dish's formula.
        food.formulaId = part ? newId : "0";
        if (!part) continue;
        part->id = newId;
        // `whole` points into formulas and is not used after this insertion. Unmarshalling also
        // works out the patterns for the shortened ingredients.
        formulas[newId].unmarshal(*part);
    }
}

void FoodMan::_clearLockedFoodFormula() {
    if (!hasLockedFood) return;
    for (const std::string& id : formulas.keys()) {
        const FormulaConfig& formula = formulas[id];
        const std::array outputs{formula.output, formula.output2, formula.output3, formula.output4};
        // One output that is still among the foods is enough to keep a formula.
        if (std::ranges::none_of(outputs, [&](int output) { return foods.contains(output); })) formulas.erase(id);
    }
}

void FoodMan::_bakeFormulaForOutputs() {
    for (const auto& [id, formula] : formulas) {
        // Only the first output decides the group; output2 to output4 get none through this
        // formula.
        FormulasForFood& group = formulasByOutput[formula.output];
        group.output = formula.output;
        // autoApply is tested first, so a formula with both flags counts as a combination.
        if (formula.autoApply)
            group.combineFormulas.push_back(&formula);
        else if (formula.isCookFormula)
            group.cookFormulas.push_back(&formula);
        else
            group.hiddenFormulas.push_back(&formula);
        for (const Ids& pattern : formula.patterns)
            formulasDictionary.addPattern(formulasDictionary.nodes, pattern, formula, 0);
    }
    // Runs once all groups are full. Combinations go before cooking, and a food with only hidden
    // formulas keeps null for both recipe and price.
    for (auto& [output, group] : formulasByOutput) {
        const auto& shown = group.combineFormulas.empty() ? group.cookFormulas : group.combineFormulas;
        if (!shown.empty()) group.viewFormula = group.priceFormula = shown.front();
    }
}

// Foods

int FoodMan::getFoodLevelById(const std::string& foodId) const { return intOf(foodLevelMap.get(foodId)); }

bool FoodMan::isFoodLocked(const std::string& foodId) const {
    if (!lockedFoods.empty() && lockedFoods.find(foodId) != std::string::npos) return true;
    // A negative level locks a food only when the level fixes its own upgrade levels.
    return upgradeLevelsSpecified && getFoodLevelById(foodId) < 0;
}

bool FoodMan::isIngredientsLocked(const Ids& ingredients) const {
    return std::ranges::any_of(ingredients, [this](const std::string& id) { return isFoodLocked(id); });
}

// Needs foodLevelMap, lockedFoods and upgradeLevelsSpecified to be set already.
bool FoodMan::hasFoodLocked() const { return !lockedFoods.empty() || isIngredientsLocked(foodLevelMap.keys()); }

bool FoodMan::isFoodScorched(int foodId) const {
    const FoodConfig* food = getFoodById(foodId);
    return food && food->isScorched();
}

bool FoodMan::canServeCustomer(int foodId) const {
    const FoodConfig* food = getFoodById(foodId);
    return food && food->canServeCustomer();
}

bool FoodMan::isFoodExistsInLevel(int foodId, int levelId) const {
    const FoodConfig* food = getFoodById(foodId);
    if (!food) return false;
    // With fixed upgrade levels the level range is not consulted: every food that was kept exists.
    if (upgradeLevelsSpecified) return true;
    const int first = food->level.empty() ? 0 : intOf(food->level[0]);
    const int last = food->level.size() < 2 ? kLastLevel : intOf(food->level[1]);
    // Both ends belong to the range: "5", "9" covers levels 5 to 9, and "5" alone means from 5
    // onwards.
    return first <= levelId && levelId <= last;
}

// Prices

const FormulaConfig* FoodMan::getPriceFormulaForOutput(int foodId) const {
    const FormulasForFood* group = _getFormulasByOutput(foodId);
    return group ? group->priceFormula : nullptr;
}

int FoodMan::getFoodPrice(int id, const LevelMap& levelMap) const {
    std::vector<int> path;
    return priceOf(id, levelMap, path);
}

int FoodMan::priceOf(int id, const LevelMap& levelMap, std::vector<int>& path) const {
    const FoodConfig* food = getFoodById(id);
    int price = food ? food->getPrice(intOf(levelMap.get(food->id))) : 0;
    // A positive price of its own always goes before the sum of the ingredients.
    if (price > 0) return price;
    if (formulas.empty()) return 0;
    const FormulaConfig* formula = getPriceFormulaForOutput(id);
    if (!formula) return price;
    // `path` holds the foods now being priced, from the first one down. Meeting one of them again
    // would recurse without end, so it counts as 0.
    if (std::ranges::find(path, id) != path.end()) {
        engine::logFault("Food ", id, " is priced through itself");
        return 0;
    }
    path.push_back(id);
    for (size_t i = 0; i < formula->ingredients.size(); ++i) {
        // With prices 5 and 3 and the single weight 2, the sum is 2 · 5 + 1 · 3 = 13.
        const int weight = i < formula->priceWeights.size() ? intOf(formula->priceWeights[i]) : 1;
        price += weight * priceOf(intOf(formula->ingredients[i]), levelMap, path);
    }
    // Taken off again, so that a food used in two separate branches is not mistaken for a loop.
    path.pop_back();
    return price;
}

// Recipes

const FoodMan::Ids& FoodMan::getViewFormulaForOutput(int foodId) const {
    const FormulasForFood* group = _getFormulasByOutput(foodId);
    return group && group->viewFormula ? group->viewFormula->ingredients : kNoIds;
}

const FoodMan::Ids& FoodMan::getCombineFormulaForOutput(int foodId) const {
    const FormulasForFood* group = _getFormulasByOutput(foodId);
    if (!group || group->combineFormulas.empty()) return kNoIds;
    const auto& patterns = group->combineFormulas.front()->patterns;
    // The list can be empty when the priorities of the formula were rejected.
    return patterns.empty() ? kNoIds : patterns.front();
}

FoodMan::Ids FoodMan::getMakeProcedureForFood(const std::string& output) const {
    Ids path, procedure;
    _extractIngredientsForFormula(output, path, procedure);
    return procedure;
}

void FoodMan::_extractIngredientsForFormula(const std::string& food, Ids& path, Ids& procedure) const {
    const Ids& parts = getViewFormulaForOutput(intOf(food));
    // Has to precede the loop test, which would otherwise report a food whose recipe is just
    // itself.
    if (parts == Ids{food}) return;  // a machine makes it out of nothing
    if (std::ranges::find(path, food) != path.end()) return engine::logFault("Food ", food, " is made of itself");
    path.push_back(food);
    for (const std::string& part : parts) {
        // Ingredients go in before the part they make: if 30 is made of 20 and 13, and 20 of 11
        // and 12, the result is 11, 12, 20, 13. The food first asked for is not added.
        _extractIngredientsForFormula(part, path, procedure);
        procedure.push_back(part);
    }
    path.pop_back();
}

FoodMan::Ids FoodMan::getIngredientsOrder(const std::string& mapId, const std::string& output) const {
    const auto mapData = ConfigMan::getInstance()->getMapDataConfig(mapId);
    return mapData ? mapData->getIngredientsOrder(output) : Ids();
}

// What comes together

/// One step down the trie. A made food that no pattern names here stands for its ingredients.
const FormulaIndexTreeNode* FoodMan::follow(const FormulaIndexTreeNode& node, int foodId) const {
    // A direct child goes first. Otherwise the first pattern of each combination for this food is
    // tried from the same node, and the first that leads on is taken; cooking formulas are not
    // unfolded.
    if (const auto* next = node.searchNodeByFoodId(foodId)) return next;
    const FormulasForFood* group = _getFormulasByOutput(foodId);
    if (!group) return nullptr;
    for (const FormulaConfig* formula : group->combineFormulas) {
        if (formula->patterns.empty()) continue;
        if (const auto* next = node.searchNodeByIngredientsPattern(formula->patterns.front(), 0)) return next;
    }
    return nullptr;
}

const FormulaIndexTreeNode* FoodMan::_getFormulaNodeByInput(const Ids& held, int newIngredient,
                                                            bool includeNoAutoCombine, int begin, int end) const {
    const int last = int(held.size()) - 1;
    const FormulaIndexTreeNode* node = &formulasDictionary;
    // Both ends are clamped to the held foods: with four held, begin 1 and end −1 walk indices 1,
    // 2, 3. The walk stops as soon as no branch fits.
    for (int i = std::max(begin, 0); node && i <= (end < 0 ? last : std::min(end, last)); ++i)
        node = follow(*node, intOf(held[size_t(i)]));
    if (node && newIngredient > 0) node = follow(*node, newIngredient);
    // Reaching a node does not mean a formula ends there, so callers still test its formulas.
    return node && (includeNoAutoCombine || node->hasAutoCombine) ? node : nullptr;
}

int FoodMan::getCombineOutput(const Ids& pattern, int newIngredient, int beginIdx, int endIdx) const {
    // With nothing held there is no combination, even if newIngredient is given.
    if (pattern.empty()) return 0;
    if (const auto* node = _getFormulaNodeByInput(pattern, newIngredient, false, beginIdx, endIdx))
        for (const FormulaConfig* formula : {node->formula, node->formula2})
            if (formula && formula->autoApply) return formula->output;
    return 0;
}

int FoodMan::getFoodChangeOutput(const Ids& pattern) const {
    // Nodes without automatic combinations must be let through here, because the formula sought is
    // neither automatic nor for cooking.
    if (const auto* node = _getFormulaNodeByInput(pattern, /*newIngredient=*/0, /*includeNoAutoCombine=*/true,
                                                  /*begin=*/0, /*end=*/-1))
        for (const FormulaConfig* formula : {node->formula, node->formula2})
            if (formula && !formula->autoApply && !formula->isCookFormula) return formula->output;
    return 0;
}

}
