#pragma once
#include "game/config/rewards.h"
#include "game/foundation/singletons.h"
#include "game/monetisation/billing/shop_product.h"
#include "game/state/economy/currency_flights.h"

namespace zr {

class NewDailyTaskConfig;
struct TaskBonus2ConfigTemplate;
enum class ResourcesFromType;

/// The kinds of task bonuses that are boosts.
struct TaskRewardType {
    static BoostType getBoostType(const std::string& type);  ///< `None` for any other kind
    static bool isBoost(const std::string& type) { return getBoostType(type) != BoostType::None; }
};

/// One bonus that the daily tasks may give, with its chance.
struct TaskRewardTypeResult {
    const TaskBonus2ConfigTemplate* _config = nullptr;
    int _probability = 0, _min = 0, _max = 0;
};

/// The one place where a reward becomes balances, boosts or time. Rewards are texts ("[101,50#302,1]": 50 gems and one
/// energy), rolls of the reward table, or lists. Texts also come from servers and old saves: what cannot be read is
/// left out with a log line.
class RewardsMan : public ZRMonoSingleton<RewardsMan, endsWithSave(7)> {
public:
    using Cfg = std::shared_ptr<RewardCfg>;

    Cfg getRewardCfg(const std::string& rewardId) const;  ///< none for an unknown id
    std::vector<Reward> getRewardListByStr(const std::string& strReward) const;
    std::vector<RewardData> getRewardDataListByStr(const std::string& strReward) const;
    std::optional<Reward> getRewardByStr(const std::string& strReward) const;
    std::optional<RewardData> getRewardDataByStr(const std::string& strReward) const;
    std::vector<RewardData> parsePairs(const std::string& pairs) const;  ///< the same without brackets: "101,50#302,1"
    static void sortRewards(std::vector<Reward>& rewards);               ///< as they are shown

    // Granting. `reason` is an `ItemChangeReason`; `isTotalBM`: the caller reports the whole batch
    void AddRewardData(const Cfg& reward, int count, const std::string& reason, ResourcesFromType from,
                       const std::string& pid = "", bool isTotalBM = false);
    void AddRewardsData(const std::vector<RewardData>& rewards, const std::string& reason, ResourcesFromType from,
                        const std::string& pid = "");
    void AddRewardsData(const std::vector<Reward>& rewards, const std::string& reason, ResourcesFromType from,
                        const std::string& pid = "");

    /// Grants and lets it fly to its counter from a world position. `landed` is called exactly once, at the latest
    /// three seconds after the last start; what does not fly has landed at once.
    using Flight = CurrencyFlights::Flight;
    void addRewardWithAnimation(const Cfg& reward, int count, const std::string& reason, ResourcesFromType from,
                                Flight flight, bool isTotalBM = false);
    void addRewardsWithAnimation(const std::vector<Reward>& rewards, const std::string& reason, ResourcesFromType from,
                                 Flight flight);

    // Reports to analytics; granting does it by itself
    void addRewardBM(const Cfg& reward, int count, const std::string& reason, ResourcesFromType from,
                     const std::string& pid, bool isTotalBM);
    void addRewardBMs(const std::vector<RewardData>& rewards, const std::string& reason, const std::string& pid,
                      ResourcesFromType from);

    // Chance
    std::vector<NewReward> GetNewReward(const std::string& id) const;  ///< rolls a row of the reward table
    bool IsUnlockBoost(const std::string& id) const;  ///< false for an unlimited boost whose level is not passed yet
    std::vector<TaskRewardTypeResult> getPossibleBonusTable() const;
    BonusFromListRet refreshBonusFromList(const std::vector<TaskRewardTypeResult>& possibleBonus) const;

protected:
    void Initialize() override {}

private:
    void fly(const Cfg& reward, int count, engine::Seconds delay, const Flight& flight);
};

}
