#pragma once
#include "game/config/map_data_config.h"
#include "game/foundation/singletons.h"

namespace zr {

class CustomerLevelConfig;
class FoodMan;

/// What a level's tutorials need of its timeline.
struct FteFoods {
    std::vector<std::string> foods;  ///< ordered first, in this order
    int startTime = 0;
};

/// One customer of a generated timeline.
struct genTimeLineNewResult {
    std::string customerType = "takeout";
    int foodsNum = 0;
    float time = 0;  ///< seconds after the customer before
    int customerNum = 1, cTemplate = 1;
    std::vector<std::string> foods;
};

/// How often each food is ordered: groups share all orders by weight, and foods share those of their group.
struct RetFoodWeights {
    int totalGroupWeight = 0;
    engine::OrderedMap<std::string, int> groupWeightMap;
    std::vector<GroupRandomSumMap> groupRandomSumMap;
    engine::OrderedMap<std::string, GroupFoodMap> groupFoodMap;
    engine::OrderedMap<int, std::string> foodIdToGroupMap;
    engine::OrderedMap<std::string, float> normalFoodWeight;  ///< each food's share, by name
};

/// Generates the customers of a level from its numbers and its map's food weights, in the maps that want that.
class TimeLineMan : public ZRMonoSingleton<TimeLineMan, endsWithSave(40)> {
public:
    enum class WIN_TYPE { COIN, DISH, LIKE };
    enum class LEVEL_TYPE { CUSTOMER, TIME };
    using Sequence = std::vector<std::string>;  ///< of food ids, or of group names
    using FoodPool = std::vector<std::shared_ptr<FoodConfig>>;

    int forceDTL = 0;         ///< for developers; 1: every map generates its timelines
    bool isUsingDTL = false;  ///< the level that started last got a generated timeline
    std::string description;
    std::vector<const FoodGroupConfigTemplate*> foodGroup;  ///< of the map of the last generation

    TimeLineMan() { resetDescription(); }
    bool isAvailable(const std::string& mapId) const;
    bool isPriorForLevel(const LevelConfig& level) const;  ///< it plays a generated timeline
    /// Null when the map generates none, or the level's numbers allow none. `levelFoods` may be null.
    std::shared_ptr<CustomerLevelConfig> generateAndToCustomerLevel(const LevelConfig& level,
                                                                    std::shared_ptr<FoodMan> levelFoods);
    /// The foods that take the place of `basicTimeline`'s for a player who has failed that often; empty for none.
    Sequence generateAlternateFoodList(const LevelConfig& level, const std::shared_ptr<FoodMan>& levelFoods,
                                       int failCount, const CustomerLevelConfig& basicTimeline);
    Sequence getFteFoods(const LevelConfig& level) const;
    void resetDescription();
    void switchForceDTL() { forceDTL = (forceDTL + 1) % 3; }
    /// How many foods each customer orders, 1 to 3.
    static std::vector<int> genBuckets(int customerCount, int foodCount);

    // Which foods, in which order ("food_sequence.cpp")
    /// `foodWeightFix` adds to the weights of foods and groups: "Burger,5#2,-1".
    RetFoodWeights getFoodWeights(const FoodPool& availableFoods, const std::string& foodWeightFix) const;
    /// Tries to keep `localThreshold` foods of one group out of any `localSize` in a row, also where the sequence takes
    /// over from `basicGroups`. The weights alone decide which foods come.
    static Sequence genFoods(const FoodPool& availableFoods, const RetFoodWeights& foodWeights, int foodCount,
                             const Sequence& fteFoods, bool isFoodRandom, int localSize, int localThreshold,
                             const Sequence& basicGroups);
    static Sequence distributeFoodsInGroup(int groupCount, const GroupFoodMap& group);
    static int getMaxLocalDensity(const Sequence& groups, int range);
    static int getMaxLocalDensityMixed(const Sequence& groups, const Sequence& basicGroups, int range);
    static std::shared_ptr<FoodConfig> hasFood(const FoodPool& pool, const std::string& name);

protected:
    void Initialize() override {}

private:
    static constexpr int VARIANCE_TRY_COUNT = 1;  // attempts at one timeline; the last one plays

    struct Plan;
    bool loadConfigs(const LevelConfig& level, std::shared_ptr<FoodMan> levelFoods);
    FoodPool getFoodPool(const LevelConfig& level) const;
    std::optional<Plan> makePlan(const LevelConfig& level, const std::string& foodWeightFix) const;
    std::shared_ptr<CustomerLevelConfig> generateLevelTimeLine(const LevelConfig& level);
    std::vector<genTimeLineNewResult> genTimeLineNew(const LevelConfig& level, const Plan& plan, const FteFoods& fte);
    static std::string _filterWeightFix(const LevelConfig& level, int failCount);  // empty for none
    static std::string _randomGroup(const RetFoodWeights& foodWeights);
    static std::string _randomFoodFromList(const GroupFoodMap& group);

    std::shared_ptr<MapDataConfig> mapInfo;  // these two are of the last generation as well
    std::shared_ptr<FoodMan> foodMan;
};

}
