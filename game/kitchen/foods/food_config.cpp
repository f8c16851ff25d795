/*
 * Turns rows of the design tables into the records that the kitchen reads, and answers which entry
 * of a list belongs to an upgrade level. Each record is first filled from its row; what the row
 * cannot give directly is then derived from the filled fields, so the filling has to come first.
 * For a formula the derived part is the list of all orders in which its ingredients may be put
 * together, which FoodMan later feeds into its lookup tree.
 */
#include "game/kitchen/foods/food_config.h"

#include "game/config/tables/kitchen.h"
#include "game/config/tables/world_rows.h"
#include "game/foundation/util/game_util.h"

namespace zr {

std::string entryOfLevel(const std::vector<std::string>& list, int level) {
    if (list.empty() || level < 0) return "";
    // With three entries, level 1 takes index 1 and level 5 takes index 2. The test for an empty
    // list has to come first, because size() - 1 would wrap around there.
    return list[std::min(size_t(level), list.size() - 1)];
}

void FoodConfig::unmarshal(const FoodConfigTemplate& row) {
    row.fill(*this);
    id = row.key;
    cookingCCB = bracketList(row.cookingCcb);
    cookingEffect = bracketList(row.cookingParticle);
    // Replaces the filled value, so that a row with 0 or less still allows one.
    maxCookCount = std::max(row.maxCookCount, 1);
    recognizeDelay = 0.5f;
    recognizeRate = 0.8f;
}

std::string FoodConfig::getImage(int level) const { return entryOfLevel(image, level); }
std::string FoodConfig::getImage2(int level) const { return entryOfLevel(image2, level); }
std::string FoodConfig::getCCBImage(int level) const { return entryOfLevel(ccbImage, level); }
std::string FoodConfig::getOrderImage(int level) const { return entryOfLevel(orderImage, level); }
std::string FoodConfig::getTransitionImage(int level) const { return entryOfLevel(transitionImage, level); }
std::string FoodConfig::getTutorialImage(int level) const { return entryOfLevel(tutorialImage, level); }
std::string FoodConfig::getCCBOrderImage(int level) const { return entryOfLevel(ccbOrderImage, level); }
std::string FoodConfig::getHungPointOrderImage(int level) const { return entryOfLevel(hungPointOrderImage, level); }
int FoodConfig::getPrice(int level) const { return intOf(entryOfLevel(price, level)); }

std::string FoodConfig::getCookingCCB(const LevelMap& upgradeLevelMap) const {
    // The level is that of cookingCcbUpgradeId and not of the food itself; an id of 0 or less
    // means there is no such upgrade.
    if (cookingCcbUpgradeId <= 0) return "";
    return entryOfLevel(cookingCCB, intOf(upgradeLevelMap.get(engine::toText(cookingCcbUpgradeId))));
}

void FormulaConfig::unmarshal(const FormulaConfigTemplate& row) {
    row.fill(*this);
    isCookFormula = false;
    bakePatterns();
}

void FormulaConfig::unmarshal(const FormulaConfig& other) {
    *this = other;
    // Needed when the ingredients or priorities of `other` were changed after its own patterns
    // were made, as FoodMan does for half-done foods.
    bakePatterns();
}

void FormulaConfig::bakePatterns() {
    patterns.clear();
    // No priorities at all means free order. Too few leave the patterns empty, so the formula
    // never enters the lookup tree.
    if (!priority.empty() && priority.size() < ingredients.size())
        return engine::logError("Formula ", id, " has fewer priorities than ingredients");

    // What must be there before an ingredient: the nearest earlier one of higher priority with the run of its equals.
    std::unordered_map<std::string, std::vector<std::string>> before;
    // With ingredients A, B, C and priorities 3, 3, 1, only C gets an entry: B is the nearest
    // higher one and A its equal, so C needs both.
    for (size_t i = 0; i < ingredients.size() && !priority.empty(); ++i) {
        for (size_t j = i; j-- > 0;) {
            if (intOf(priority[j]) <= intOf(priority[i])) continue;
            std::vector<std::string> needed;
            for (size_t k = j + 1; k-- > 0 && priority[k] == priority[j];) needed.push_back(ingredients[k]);
            before[ingredients[i]] = std::move(needed);
            break;
        }
    }

    // The empty order is the seed that the first ingredient extends; without it nothing would
    // grow.
    patterns.push_back({});
    for (const std::string& added : ingredients) {  // each one is put into every place that it may take
        std::vector<std::vector<std::string>> longer;
        const bool isFirst = &added == &ingredients.front();  // it stands free, also when it comes once more later on
        const auto needed = isFirst ? before.end() : before.find(added);
        for (const std::vector<std::string>& order : patterns) {
            size_t from = 0;
            bool complete = true;
            for (const std::string& other : needed == before.end() ? std::vector<std::string>() : needed->second) {
                // Searched from the back, so `from` ends just behind the last needed one: in the
                // order B, A both are needed by C, A gives 2 and C can only go to the end.
                const auto last = std::find(order.rbegin(), order.rend(), other);
                complete &= last != order.rend();
                from = std::max(from, size_t(order.rend() - last));
            }
            if (!complete) {
                engine::logError("Formula Config no propose, maybe wrong priority Order");
                continue;
            }
            // Place order.size() is the end. Three different ingredients without priorities give
            // 1, 2 and then 6 orders.
            for (size_t place = from; place <= order.size(); ++place) {
                longer.push_back(order);
                longer.back().insert(longer.back().begin() + ptrdiff_t(place), added);
            }
        }
        patterns = std::move(longer);
    }
}

void CombineNameConfig::unmarshal(const CombineNameConfigTemplate& row) {
    row.fill(*this);
    // Both lists must keep the same sequence, since the level at an index belongs to the id at
    // that index.
    inputLevelList = {inputLevel1, inputLevel2, inputLevel3, inputLevel4};
    inputIdList = {inputId1, inputId2, inputId3, inputId4};
}

}
