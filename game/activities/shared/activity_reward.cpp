/*
 * Turns a reward text into id and count pairs through the shared parser.
 */
#include "game/activities/shared/activity_reward.h"

#include "game/state/economy/rewards_man.h"
#include "game/state/util.h"

namespace zr {

void ActivityReward::unmarshal(const std::string& rewardStr) {
    for (const RewardData& data : RewardsMan::getInstance()->parsePairs(rewardStr))
        rewards.emplace_back(Util::toId(data.config->id), data.count);
}

}
