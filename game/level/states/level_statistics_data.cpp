/*
 * Gathers the statistics of one level run in a single `data` record that other code can read.
 * Boost marks go in through a table that ties a boost to its pair of fields, while the counters
 * and averages grow with each event told during the run. `setLevelResult` comes at the end, adds
 * score and stars and sets `ended`.
 */
#include "game/level/states/level_statistics_data.h"

#include "game/state/util.h"

namespace zr {

namespace {
using Boosts = LevelStatisticsData_boosts;

/// Where the use of a boost is noted: in one field when it was owned, in the other when it was unlimited.
struct BoostFields {
    BoostType boost;
    int Boosts::*plain, Boosts::*unlimited;
};
// The row order must match the argument order of `setUsedBoosts`, which pairs states with rows by
// index. `setUsedBoost` searches by type instead.
constexpr BoostFields kBoostFields[] = {
    {BoostType::DOUBLE_PROFIT, &Boosts::double_coins, &Boosts::unlimited_double_profit},
    {BoostType::SUPER_COOK, &Boosts::no_burn, &Boosts::unlimited_super_cooker},
    {BoostType::INSTANT_COOK, &Boosts::instance_cook, &Boosts::unlimited_instance_cook},
    {BoostType::AUTO_SERVE, &Boosts::auto_serve, &Boosts::unlimited_auto_serve},
    {BoostType::COMBO_DELAY, &Boosts::combo_delay, &Boosts::unlimited_combo_delay}};

// The sign tells when the boost was used: -1 during the run, 1 otherwise.
int useMark(bool inGameUse) { return inGameUse ? -1 : 1; }
}

LevelStatisticsData::LevelStatisticsData(const std::string& levelId, const std::string& mapId, int srcLevelId)
    : data{.levelId = levelId, .mapId = Util::toId(mapId), .srcLevelId = srcLevelId} {}

void LevelStatisticsData::setUsedBoosts(int double_coins, int no_burn, int instance_cook, int auto_serve,
                                        int combo_delay, bool inGameUse) {
    const int states[] = {double_coins, no_burn, instance_cook, auto_serve, combo_delay};
    for (size_t i = 0; i < std::size(states); ++i) {
        // Both fields are rewritten, so earlier marks are lost. State -1 with `inGameUse` false
        // gives plain 0 and unlimited 1.
        data.boosts.*kBoostFields[i].plain = states[i] == 1 ? useMark(inGameUse) : 0;
        data.boosts.*kBoostFields[i].unlimited = states[i] == -1 ? useMark(inGameUse) : 0;
    }
}

// Changes one field of the matching boost and leaves its other marks; a type without a row changes
// nothing.
void LevelStatisticsData::setUsedBoost(BoostType boostType, bool isUnlimited, bool inGameUse) {
    for (const BoostFields& fields : kBoostFields)
        if (fields.boost == boostType)
            data.boosts.*(isUnlimited ? fields.unlimited : fields.plain) = useMark(inGameUse);
}

void LevelStatisticsData::setBoostStatus(const engine::OrderedMap<BoostType, std::string>& status) {
    for (const auto& [boost, mark] : status) data.boostStatus.set(boost, mark);
}

void LevelStatisticsData::incValidAction() {
    ++data.valid_action;
    // Stops growing once `tellExtraCustomerBought` has set `extra_used`.
    if (!data.extra_used) ++data.valid_action_a;
}

void LevelStatisticsData::tellCombo(int combo) {
    // Stage 0, a break, is counted below but cannot raise the maximum, which starts at 0.
    data.max_combo = std::max(data.max_combo, combo);
    ++data.combo_count[combo];
}

void LevelStatisticsData::tellCustomerSatisfy(float sat) {
    // Counted before the division, so the divisor is at least 1. Ratings of 0.5 and 1.0 give 1.5 /
    // 2 = 0.75.
    ++satisfyCount;
    satisfySum += sat;
    data.average_satisfy = satisfySum / float(satisfyCount);
}

void LevelStatisticsData::tellExtraCustomerBought() {
    data.extra_used = true;
    ++data.extraCustomer.buyCount;
}

void LevelStatisticsData::setDynamicFoodweight(int dfw, float time) {
    data.dynamic_foodweight = dfw;
    data.dynamic_foodweight_time = time;
}

void LevelStatisticsData::setLevelResult(int64_t enterTime, int stars, bool firstTimeToThisStars,
                                         const LevelResult& levelResult) {
    data.enter_time = enterTime;
    data.exp = 0;
    data.score = levelResult.totalScore;
    data.combo_score = levelResult.comboScore;
    data.isFirstTimeReachTheStars = firstTimeToThisStars;
    data.stars = stars;
    ended = true;
}

}
