// The foods of a generated timeline: as close to their weights as whole numbers allow, and well mixed.
#include "game/config/tables/kitchen.h"
#include "game/foundation/util/extensions.h"
#include "game/level/difficulty/time_line_man.h"
#include "game/state/util.h"

namespace zr {

namespace {
// After this many shuffles genFoods takes the last order, even if it is still too dense.
constexpr int kMostShuffles = 10;

/// A weight that the fix takes below 0 counts as 0.
FoodGroupConfigTemplate withFix(FoodGroupConfigTemplate row, const std::string& foodWeightFix) {
    // A fix such as "a,5#b,3" adds 5 to the food or group a and 3 to b. A piece that matches the
    // food's name does not also reach its group. The row is a copy, so the table keeps its
    // weights.
    for (const std::string& piece : engine::split(foodWeightFix, "#")) {
        const std::vector<std::string> parts = engine::split(piece, ",");
        if (parts.size() < 2) continue;
        if (row.name == parts[0])
            row.weight += Util::toId(parts[1]);
        else if (row.groupName == parts[0])
            row.groupWeight += Util::toId(parts[1]);
    }
    row.weight = std::max(row.weight, 0);
    row.groupWeight = std::max(row.groupWeight, 0);
    return row;
}

/// One draw among entries with a running `sum` of their weights; null when `total` is 0.
template <class Entry>
const Entry* drawBySum(const std::vector<Entry>& entries, int total) {
    // Finds the first sum above the drawn number. Weights 2, 0 and 3 have the sums 2, 2 and 5: a
    // draw of 0 or 1 takes the first entry and 2 to 4 the third, while the entry of weight 0 can
    // never be taken.
    const auto drawn = std::ranges::upper_bound(entries, Util::randomNextInt(total), {}, &Entry::sum);
    return drawn == entries.end() ? nullptr : &*drawn;
}

/// How often `group` stands in a row from `start` on, going round past the end.
int runLength(const TimeLineMan::Sequence& groups, const std::string& group, size_t start) {
    // The length stops at the size of the list, or a list of one repeated group would go round
    // forever.
    size_t length = 0;
    while (length < groups.size() && groups[(start + length) % groups.size()] == group) ++length;
    return int(length);
}
}

std::shared_ptr<FoodConfig> TimeLineMan::hasFood(const FoodPool& pool, const std::string& name) {
    const auto found = std::ranges::find(pool, name, &FoodConfig::name);
    return found == pool.end() ? nullptr : *found;
}

// Works in three passes, as each needs the finished sums of the one before: collect the available
// foods by group, add up the group weights, then work out the share of each food.
RetFoodWeights TimeLineMan::getFoodWeights(const FoodPool& availableFoods, const std::string& foodWeightFix) const {
    RetFoodWeights weights;
    for (const FoodGroupConfigTemplate* tableRow : foodGroup) {
        if (!hasFood(availableFoods, tableRow->name)) continue;
        const FoodGroupConfigTemplate row = withFix(*tableRow, foodWeightFix);
        GroupFoodMap& group = weights.groupFoodMap[row.groupName];
        group.foodWeightSum += float(row.weight);
        group.foodMap.push_back({row.id, row.name, row.weight, int(group.foodWeightSum)});
        // Rows of one group overwrite each other here, so the group weight of the last available
        // row counts.
        weights.groupWeightMap.set(row.groupName, row.groupWeight);
        weights.foodIdToGroupMap.set(row.id, row.groupName);
    }
    for (const auto& [name, weight] : weights.groupWeightMap) {
        weights.totalGroupWeight += weight;
        weights.groupRandomSumMap.push_back({name, weights.totalGroupWeight});
    }
    for (const auto& [name, group] : weights.groupFoodMap) {
        const int groupWeight = weights.groupWeightMap.get(name);
        for (const FoodMap& food : group.foodMap) {
            float& share = weights.normalFoodWeight[food.name];
            // Group share times share within the group: in a group of weight 3 out of 4, a food of
            // weight 1 out of 2 gets 0.375. The test above keeps a sum of 0 from being a divisor.
            if (groupWeight > 0 && food.weight > 0)
                share = float(groupWeight) / float(weights.totalGroupWeight) * float(food.weight) / group.foodWeightSum;
        }
    }
    return weights;
}

// Deals out slots to groups first, mixes those, and only then fills them with foods, so that
// density is judged by group. The given fteFoods stay in front and use up part of foodCount.
TimeLineMan::Sequence TimeLineMan::genFoods(const FoodPool&, const RetFoodWeights& foodWeights, int foodCount,
                                            const Sequence& fteFoods, bool, int localSize, int localThreshold,
                                            const Sequence& basicGroups) {
    const int slotCount = foodCount - int(fteFoods.size());
    if (slotCount <= 0 || foodWeights.totalGroupWeight <= 0) return fteFoods;

    Sequence slots;
    // Shares are rounded down and the loop below draws the rest by weight: weights 3 and 1 over 10
    // slots give 7 and 2, and one slot is drawn.
    for (const auto& [name, weight] : foodWeights.groupWeightMap)
        slots.insert(slots.end(), int(float(weight) / float(foodWeights.totalGroupWeight) * float(slotCount)), name);
    while (int(slots.size()) < slotCount) slots.push_back(_randomGroup(foodWeights));
    for (int shuffles = 0; shuffles < kMostShuffles; ++shuffles) {
        Extensions::shuffle(slots);
        if (getMaxLocalDensity(slots, localSize) < localThreshold &&
            getMaxLocalDensityMixed(slots, basicGroups, localSize) < localThreshold)
            break;
    }

    engine::OrderedMap<std::string, Sequence> foodsByGroup;
    // Each group gets exactly as many foods as it has slots, so the shift below does not run out.
    for (const auto& [name, group] : foodWeights.groupFoodMap)
        foodsByGroup.set(name, distributeFoodsInGroup(int(std::ranges::count(slots, name)), group));
    Sequence foods = fteFoods;
    for (const std::string& group : slots) foods.push_back(Extensions::shift(foodsByGroup[group]));
    return foods;
}

// Returns exactly groupCount food ids. Weights 2 and 1 over 5 places give 3 and 1 by rounding
// down, and the last is drawn by weight.
TimeLineMan::Sequence TimeLineMan::distributeFoodsInGroup(int groupCount, const GroupFoodMap& group) {
    Sequence foods;
    for (const FoodMap& food : group.foodMap)
        if (food.weight > 0)
            foods.insert(foods.end(), int(float(groupCount * food.weight) / group.foodWeightSum),
                         engine::toText(food.id));
    while (int(foods.size()) < groupCount) foods.push_back(_randomFoodFromList(group));
    for (int i = 0; i < 3; ++i) Extensions::shuffle(foods);
    return foods;
}

std::string TimeLineMan::_randomGroup(const RetFoodWeights& foodWeights) {
    const GroupRandomSumMap* group = drawBySum(foodWeights.groupRandomSumMap, foodWeights.totalGroupWeight);
    return group ? group->name : "";
}

std::string TimeLineMan::_randomFoodFromList(const GroupFoodMap& group) {
    const FoodMap* food = drawBySum(group.foodMap, int(group.foodWeightSum));
    return food ? engine::toText(food->id) : "";
}

int TimeLineMan::getMaxLocalDensity(const Sequence& groups, int range) {
    int densest = 0;
    // Counts how often the first group of each full window occurs in it: A, B, A, A with range 3
    // gives 2 and then 1, so 2. A list shorter than the range gives 0.
    for (auto window = groups.begin(); range > 0 && groups.end() - window >= range; ++window)
        densest = std::max(densest, int(std::count(window, window + range, *window)));
    return densest;
}

int TimeLineMan::getMaxLocalDensityMixed(const Sequence& groups, const Sequence& basicGroups, int range) {
    int densest = 0;
    for (size_t i = 0; i < basicGroups.size(); ++i) {
        const int before = runLength(basicGroups, basicGroups[i], i);
        densest = std::max(densest, before + runLength(groups, basicGroups[i], i + before));
    }
    // Runs can be longer than the range, so the result is capped to compare with the same
    // threshold as getMaxLocalDensity.
    return std::min(densest, range);
}

}
