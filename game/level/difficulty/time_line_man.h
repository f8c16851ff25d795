#pragma once
#include "game/foundation/singletons.h"

namespace zr {

class CustomerLevelConfig;
class FoodConfig;
class FoodMan;
class LevelConfig;
class MapDataConfig;
class MenuConfig;
struct FoodGroupConfigTemplate;
struct RetFoodWeights;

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

/// Generates the customers of a level from its numbers and its map's food weights, in the maps that want that.
class TimeLineMan : public ZRMonoSingleton<TimeLineMan> {
public:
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
    std::vector<std::string> generateAlternateFoodList(const LevelConfig& level,
                                                       const std::shared_ptr<FoodMan>& levelFoods, int failCount,
                                                       const CustomerLevelConfig& basicTimeline);
    std::vector<std::string> getFteFoods(const LevelConfig& level) const;
    void resetDescription();
    void switchForceDTL() { forceDTL = (forceDTL + 1) % 3; }

protected:
    void Initialize() override {}
};

}
