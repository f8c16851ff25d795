/*
 * Turns a list of rewards into cells: each reward gets its own copy of the template, then a scaled
 * picture and a caption. The rows are switched on but not off, and cells are added without
 * clearing earlier ones, so a second call on the same rows appends.
 */
#include "game/ui/dialogs/reward_cells.h"

#include "game/foundation/util/game_util.h"
#include "game/state/progress/island_man.h"

namespace zr {

namespace {

constexpr size_t kOneRow = 4;

bool isOneOf(int id, std::initializer_list<int> ids) { return std::ranges::find(ids, id) != ids.end(); }
bool isUnlimitedBoost(int id) { return isOneOf(id, {801, 802, 803, 813, 814}); }

void showIcon(const ObjectRef& icon, int id, size_t rewards) {
    if (isOneOf(id, {reward_id::kCoins, 204}) || (id == reward_id::kNoAds && rewards > 1))
        icon->setLocalScale(0.8f);
    else if (isOneOf(id, {202, 203, 102, 103}))
        icon->setLocalScale(icon->localScale() * 0.5f);
    if (reward_id::isCoins(id)) {
        // The picture of coins depends on the current island as well as on the id.
        const auto [path, name] = GameUtil::GetCoinReward(IslandMan::getInstance()->getCurrentIslandID(), id);
        GameUtil::SetDynImage(icon, path, name);
    } else {
        const RewardCfg look(engine::toText(id));
        GameUtil::SetDynImage(icon, look.imagePath, look.image);
    }
}

void showCount(const ObjectRef& cell, const Reward& reward) {
    const ObjectRef num = cell->findDeep("num");
    const bool lasting = isUnlimitedBoost(reward.id);
    // A count of 5 reads "X5"; for the timed rewards the count is a duration.
    num->get<engine::Text>()->setText(lasting || reward.id == reward_id::kUnlimitedEnergy
                                          ? GameUtil::CastTime(reward.count)
                                          : engine::concat("X", reward.count));
    num->setActive(reward.count != 0);
    if (lasting) cell->findDeep("infinite")->setActive(true);
}

}

void showRewardRows(const std::vector<Reward>& rewards, const ObjectRef& cell, const ObjectRef& upper,
                    const ObjectRef& lower) {
    // Four rewards stay in one row. Five give (5 + 1) / 2 = 3 above and 2 below, so an odd one
    // goes to the upper row.
    const size_t above = rewards.size() <= kOneRow ? rewards.size() : (rewards.size() + 1) / 2;
    upper->setActive(true);
    if (above < rewards.size()) lower->setActive(true);
    for (size_t i = 0; i < rewards.size(); ++i) {
        const ObjectRef copy = engine::instantiate(cell, i < above ? upper : lower);
        copy->setActive(true);
        showIcon(copy->findDeep("icon"), rewards[i].id, rewards.size());
        showCount(copy, rewards[i]);
    }
}

}
