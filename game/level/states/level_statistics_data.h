#pragma once
#include "game/config/item_types.h"
#include "game/level/difficulty/difficulty_save.h"
#include "game/level/states/level_result.h"

namespace zr {

/// The offers of more time or more customers in one run.
struct ExtraCustomer {
    bool isPoped = false;
    int buyCount = 0, ad1Count = 0, ad3Count = 0;
};

struct LevelStatisticsData_data {
    std::string levelId;
    int mapId = 0, srcLevelId = 0;
    std::string levelTag = "None";
    float dynamic_difficulty = 1, levelDifficulty = 0;
    bool adjustLevelDifficulty = false;
    LevelStatisticsData_boosts boosts;
    engine::OrderedMap<BoostType, std::string> boostStatus;
    int customer_leaving_count = 0;
    int valid_action = 0;  ///< taps that did something
    bool extra_used = false;
    int valid_action_a = 0;  ///< those before the first extension
    int max_combo = 0;
    engine::OrderedMap<int, int> combo_count;  ///< by stage; stage 0 counts the breaks
    int customer_complete_count = 0;
    float average_satisfy = 0;
    int combo_interrupt_count = 0, burned_food_count = 0, throwed_food_count = 0, complete_food_count = 0;
    int64_t enter_time = 0;  ///< how often the level has been entered
    int exp = 0, combo_score = 0;
    int stars = 0;  ///< 1 won, 0 failed, -2 failed by a rule, -1 quit, 2 restarted
    int score = 0;
    bool isFirstTimeReachTheStars = false;
    ExtraCustomer extraCustomer;
    int pudding_used = 0, cupcake_used = 0;
    int dynamic_foodweight = 0;
    float dynamic_foodweight_time = 0;
};

/// How the player played one run of a level. Open until `setLevelResult`.
class LevelStatisticsData {
public:
    LevelStatisticsData_data data;
    bool ended = false;
    int satisfyCount = 0;
    float satisfySum = 0;

    LevelStatisticsData(const std::string& levelId, const std::string& mapId, int srcLevelId);

    /// Each state is 1 (in use), -1 (in use and unlimited) or 0.
    void setUsedBoosts(int double_coins, int no_burn, int instance_cook, int auto_serve, int combo_delay,
                       bool inGameUse);
    void setUsedBoost(BoostType boostType, bool isUnlimited, bool inGameUse);
    void setBoostStatus(const engine::OrderedMap<BoostType, std::string>& status);
    const LevelStatisticsData_boosts& getUsedBoosts() const { return data.boosts; }

    void incValidAction();
    void tellCombo(int combo);
    void tellComboInterrupt() { ++data.combo_interrupt_count; }
    void incFoodBurnedCount() { ++data.burned_food_count; }
    void incThrowedFoodCount() { ++data.throwed_food_count; }
    void incCustomerLeavingCount() { ++data.customer_leaving_count; }
    void incPuddingUsed() { ++data.pudding_used; }
    void incCupcakeUsed() { ++data.cupcake_used; }
    void incSecondChanceUsed() { ++data.boosts.second_chance; }
    void addFoodCompleteCount(int count) { data.complete_food_count += count; }
    void addCustomerCompleteCount(int percentage) { data.customer_complete_count += percentage; }
    void tellCustomerSatisfy(float sat);
    void tellExtraCustomerPopup() { data.extraCustomer.isPoped = true; }
    void tellExtraCustomerBought();

    void setDynamicDifficulty(float difficulty) { data.dynamic_difficulty = difficulty; }
    void setLevelDifficulty(float difficulty) { data.levelDifficulty = difficulty; }
    void setAdjustLevelDifficulty(bool isAdjusted) { data.adjustLevelDifficulty = isAdjusted; }
    void setDynamicFoodweight(int dfw, float time);
    void setLevelResult(int64_t enterTime, int stars, bool firstTimeToThisStars, const LevelResult& levelResult);
};

}
