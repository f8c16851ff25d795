/*
 * Turns a level's numbers into a random list of customers with arrival gaps and orders. Both ways
 * in, a whole timeline and a replacement food list, first load the map and its foods into members,
 * then have the numbers checked into a plan, and draw from that plan. Planning reads those
 * members, so loading must come before it. A refused plan logs its cause and ends in null or an
 * empty list.
 */
#include "game/level/difficulty/time_line_man.h"

#include "game/config/config_man.h"
#include "game/foundation/util/extensions.h"
#include "game/kitchen/foods/food_man.h"
#include "game/level/difficulty/player_man.h"
#include "game/state/progress/level_helper.h"
#include "game/state/util.h"
#include "game/tutorials/level/fte_man.h"

namespace zr {

/// The numbers of one generation, checked.
struct TimeLineMan::Plan {
    int customerCount = 0, foodCount = 0;
    FoodPool pool;
    RetFoodWeights weights;
    int localThreshold = 0, localSize = 0;
};

namespace {
constexpr int kMostFoodsPerCustomer = 3, kDefaultLocalThreshold = 5;

std::nullopt_t refuse(const LevelConfig& level, const char* cause) {
    engine::logError("TimelineMan cannot generate dynamic timeline-> ", cause, " ", level.levelId);
    return std::nullopt;
}

// A group with a positive weight can be drawn, so its foods need some weight too, or the draw
// within the group would have nothing to choose from. Such a group must also have an entry in
// groupFoodMap.
bool canDrawFoods(const RetFoodWeights& weights) {
    const auto isEmptyDraw = [&](const auto& group) {
        return group.value > 0 && weights.groupFoodMap.find(group.key)->foodWeightSum <= 0;
    };
    return weights.totalGroupWeight > 0 && std::ranges::none_of(weights.groupWeightMap, isEmptyDraw);
}
}

// A forceDTL of 1 overrides the map; 0 and 2 both leave the choice to its config. A map without a
// config is logged and counts as unavailable unless forced.
bool TimeLineMan::isAvailable(const std::string& mapId) const {
    const auto map = ConfigMan::getInstance()->getMapDataConfig(mapId);
    if (map && map->commonConfig) return map->commonConfig->dynamicTimeLine || forceDTL == 1;
    engine::logInfo("TimelineMan no proper commonConfig (dynamic timeline) for map: ", mapId);
    return forceDTL == 1;
}

bool TimeLineMan::isPriorForLevel(const LevelConfig& level) const {
    return isAvailable(level.mapId) && (!level.isPartlyReferenceLevel() || isAvailable(level.originMapId));
}

void TimeLineMan::resetDescription() {
    isUsingDTL = false;
    description = "动态生成关闭，使用原版TimeLine";
}

TimeLineMan::Sequence TimeLineMan::getFteFoods(const LevelConfig& level) const {
    return FTEMan::getInstance()->getFoodsByLevel(level);
}

std::shared_ptr<CustomerLevelConfig> TimeLineMan::generateAndToCustomerLevel(const LevelConfig& level,
                                                                             std::shared_ptr<FoodMan> levelFoods) {
    // Reset first, so that the early return below does not leave the state of the level before.
    resetDescription();
    if (!isAvailable(level.mapId)) return nullptr;
    const auto timeline = loadConfigs(level, std::move(levelFoods)) ? generateLevelTimeLine(level) : nullptr;
    isUsingDTL = timeline != nullptr;
    if (!timeline) {
        description = "动态生成失败，使用原版TimeLine";
        engine::logError("动态Timeline生成失败，使用原版TimeLine");
    }
    return timeline;
}

// Replaces the members that getFoodPool and makePlan read. A FoodMan passed in is used as it is;
// without one, a new one is set up from the map's menu and the level's upgrades. False means that
// the map has no config.
bool TimeLineMan::loadConfigs(const LevelConfig& level, std::shared_ptr<FoodMan> levelFoods) {
    mapInfo = ConfigMan::getInstance()->getMapDataConfig(level.mapId);
    if (!mapInfo) return false;
    foodGroup = mapInfo->foodGroup;
    foodMan = std::move(levelFoods);
    if (foodMan) return true;
    foodMan = std::make_shared<FoodMan>();
    const MenuConfig menu{mapInfo->foodConfigs, mapInfo->formulaConfigs, mapInfo->combineNameTable};
    foodMan->resetWithConfig(menu, mapInfo->getFoodLevelMap(level.upgradeLevelMap), level.upgradeLevelMap,
                             !level.upgradeLevelMap.empty(), level.lockedFoods, level.mapId, nullptr);
    return true;
}

// A level that is played again offers the menu of the newest level passed.
TimeLineMan::FoodPool TimeLineMan::getFoodPool(const LevelConfig& level) const {
    // A level that refers to another counts under that level's number. Own level 12 with newest
    // level 30 gives the menu of level 30; own level 40 keeps that of 40.
    const int ownId = level.refLevelId > 0 ? level.refLevelId : Util::toId(level.levelId);
    const int menuLevel = std::max(ownId, MapHelper::getNewestLevel(Util::toId(level.mapId), true));
    return Extensions::filter(mapInfo->foodConfigs, [&](const std::shared_ptr<FoodConfig>& food) {
        const bool isOrderable = food->type.find_first_of("ef") != std::string::npos;
        return isOrderable && foodMan->isFoodExistsInLevel(Util::toId(food->id), menuLevel);
    });
}

// Logs the first cause that rules generation out. Spawn times are left to generateLevelTimeLine,
// since a replacement food list needs none.
std::optional<TimeLineMan::Plan> TimeLineMan::makePlan(const LevelConfig& level,
                                                       const std::string& foodWeightFix) const {
    Plan plan{.customerCount = PlayerMan::getInstance()->getCustomerCountOfDynamicTimeline(level)};
    if (plan.customerCount <= 0) return refuse(level, "no customer count");
    if (level.density() <= 0) return refuse(level, "no density");
    // genBuckets gives a customer one to three foods, so the average must lie in that range;
    // outside it, bucket sizes would turn negative.
    if (level.density() < 1 || level.density() > kMostFoodsPerCustomer) return refuse(level, "error density");
    // Halves go to the even neighbour: 15 customers at 1.5 foods make 22.5, so 22.
    plan.foodCount = int(engine::roundHalfEven(float(plan.customerCount) * level.density()));
    plan.pool = getFoodPool(level);
    plan.weights = getFoodWeights(plan.pool, foodWeightFix);
    if (!canDrawFoods(plan.weights)) return refuse(level, "no foods");
    // With neither value set both become 5, which aims against five foods of one group in a row.
    plan.localThreshold = level.localThreshold > 0 ? level.localThreshold : kDefaultLocalThreshold;
    plan.localSize = level.localSize > 0 ? level.localSize : plan.localThreshold;
    return plan;
}

std::shared_ptr<CustomerLevelConfig> TimeLineMan::generateLevelTimeLine(const LevelConfig& level) {
    std::optional<Plan> plan = makePlan(level, level.foodWeightFix);
    if (plan && (level.minSpawn <= 0 || level.maxSpawn <= 0)) plan = refuse(level, "error spawn");
    if (!plan) return nullptr;

    const FteFoods fte{getFteFoods(level), FTEMan::getInstance()->getTimeLineStartTime(level)};
    std::vector<genTimeLineNewResult> entries;
    for (int attempt = 0; attempt < VARIANCE_TRY_COUNT; ++attempt) entries = genTimeLineNew(level, *plan, fte);
    auto timeline = std::make_shared<CustomerLevelConfig>();
    for (const genTimeLineNewResult& entry : entries)
        timeline->customerList.emplace_back(std::make_shared<CustomerConfig>())->_timeLineConfig = {
            entry.time, Extensions::ListString2Int(entry.foods)};
    return timeline;
}

std::vector<genTimeLineNewResult> TimeLineMan::genTimeLineNew(const LevelConfig& level, const Plan& plan,
                                                              const FteFoods& fte) {
    description = engine::concat("使用动态生成TimeLine，客人：", plan.customerCount, " 食物：", plan.foodCount);
    // The buckets add up to foodCount, so the cuts below need a sequence of that many foods.
    const std::vector<int> buckets = genBuckets(plan.customerCount, plan.foodCount);
    const Sequence foods =
        genFoods(plan.pool, plan.weights, plan.foodCount, fte.foods, false, plan.localSize, plan.localThreshold, {});

    std::vector<genTimeLineNewResult> entries;
    auto next = foods.begin();
    for (const int count : buckets) {
        entries.push_back({.foodsNum = count,
                           .time = Util::randomNextNumberInRange(level.minSpawn, level.maxSpawn),
                           .foods = Sequence(next, next + count)});
        next += count;
    }
    // A start time of 1 or more gives a gap of 1. The list has a first entry because makePlan
    // refuses zero customers.
    if (fte.startTime >= 1) entries.front().time = 1;  // the tutorial waits for its first customer
    return entries;
}

// Draws how many customers order one food; the two sums then decide how many order two and three.
std::vector<int> TimeLineMan::genBuckets(int customerCount, int foodCount) {
    // The lower bound keeps the threes from going negative, the upper bound the twos. For 10
    // customers and 18 foods the range is 2 to 6 ones; 4 ones leave 30 - 18 - 8 = 4 twos and 4 +
    // 18 - 20 = 2 threes, and 4 + 8 + 6 = 18.
    const int fewestOnes = std::max(0, 2 * customerCount - foodCount);
    const int mostOnes = (3 * customerCount - foodCount) / 2;
    const int ones = fewestOnes + int(engine::random().fraction() * (mostOnes - fewestOnes));
    std::vector<int> buckets(ones, 1);
    buckets.insert(buckets.end(), 3 * customerCount - foodCount - 2 * ones, 2);
    buckets.insert(buckets.end(), ones + foodCount - 2 * customerCount, 3);
    return Extensions::shuffle(buckets);
}

// Another mix of foods for a player who keeps failing

TimeLineMan::Sequence TimeLineMan::generateAlternateFoodList(const LevelConfig& level,
                                                             const std::shared_ptr<FoodMan>& levelFoods, int failCount,
                                                             const CustomerLevelConfig& basicTimeline) {
    const std::string weightFix = _filterWeightFix(level, failCount);
    // Unlike a full generation, this needs a FoodMan from the caller. loadConfigs stands last, so
    // a level without a fix leaves the members as they were.
    if (!isAvailable(level.mapId) || !levelFoods || weightFix.empty() || !loadConfigs(level, levelFoods)) return {};
    const std::optional<Plan> plan = makePlan(level, weightFix);
    if (!plan) return {};

    // The groups already planned let genFoods avoid clusters where its list takes over. Foods
    // without a group are skipped.
    Sequence basicGroups;
    for (const auto& entry : basicTimeline.customerList)
        for (const int foodId : entry->_timeLineConfig.foods)
            if (const std::string* group = plan->weights.foodIdToGroupMap.find(foodId)) basicGroups.push_back(*group);
    return genFoods(plan->pool, plan->weights, plan->foodCount, {}, false, plan->localSize, plan->localThreshold,
                    basicGroups);
}

// Below the last step a fail count must match a step exactly; from the last step on, the last fix
// stays. With steps 3, 5, 8 and fixes A, B, C, three fails give A, four none, five B, and eight or
// more C.
std::string TimeLineMan::_filterWeightFix(const LevelConfig& level, int failCount) {
    const std::vector<int> tries = Extensions::ListString2Int(level.dynamicFoodweightTryTimes);
    const std::vector<std::string>& fixes = level.dynamicFoodweightWeights;
    if (tries.empty() || fixes.empty()) return "";
    if (failCount >= tries.back()) return fixes.back();
    const size_t index = std::ranges::find(tries, failCount) - tries.begin();
    return index < std::min(tries.size(), fixes.size()) ? fixes[index] : "";
}

}
