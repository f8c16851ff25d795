#include "game/activities/collection/collection_activity_data.h"

#include "game/activities/activity_man.h"
#include "game/activities/collection/common_collection_activity.h"
#include "game/state/save/storage_man.h"

namespace zr {

void MilestoneCfg::initFromJsonObj(int index, int goal, const std::string& milestoneReward) {
    goals = goal;
    level = index - 1;
    reward.unmarshal(milestoneReward);
}

std::vector<MilestoneCfg> milestonesOf(const CollectionactivityConfigTemlate& row) {
    const std::pair<int, std::string> columns[] = {{row.milestone1, row.milestone1Reward},
                                                   {row.milestone2, row.milestone2Reward},
                                                   {row.milestone3, row.milestone3Reward},
                                                   {row.milestone4, row.milestone4Reward},
                                                   {row.milestone5, row.milestone5Reward}};
    std::vector<MilestoneCfg> milestones;
    for (int index = 0; const auto& [goal, reward] : columns) {
        if (goal <= 0) break;
        milestones.emplace_back().initFromJsonObj(++index, goal, reward);
    }
    return milestones;
}

std::vector<MilestoneCfg> milestonesOf(const BeginnerActivity2ConfigTemlate& row) {
    const std::pair<int, std::string> columns[] = {
        {row.milestone1, row.reward1}, {row.milestone2, row.reward2}, {row.milestone3, row.reward3}};
    std::vector<MilestoneCfg> milestones;
    for (int index = 0; const auto& [goal, reward] : columns) {
        if (goal <= 0 || reward.empty()) break;
        milestones.emplace_back().initFromJsonObj(++index, goal, reward);
    }
    return milestones;
}

// Saving

void CollectionActivityData::initFromJsonObj(std::vector<MilestoneCfg> steps, const std::string& instance) {
    milestones = std::move(steps);
    instanceId = instance;
}

const ActivityDataJson* CollectionActivityData::getStorageData() const {
    return storage().findActivityRecord(instanceId);
}

void CollectionActivityData::initDataInStorage(const std::string& type) {
    const ActivityDataJson record = getStorageData() ? *getStorageData() : ActivityDataJson();
    collectionType = record.collectionType.empty() ? type : record.collectionType;
    itemCount = record.itemCount;
    isIconShow = record.isIconShow;
    noticedPinkLevel = record.pink;
    claimedRewards = record.claimedRewards;
    claimedRewards.resize(milestones.size());
}

ActivityDataJson CollectionActivityData::marshal() const {
    ActivityDataJson record;
    record.type = collectionType;
    record.itemCount = itemCount;
    record.claimedRewards = claimedRewards;
    record.pink = noticedPinkLevel;
    record.isIconShow = isIconShow;
    return record;
}

void CollectionActivityData::flush() const { storage().setActivityData(instanceId, marshal()); }

void CollectionActivityData::SetIconShow() {
    isIconShow = true;
    flush();
}

// Items and rewards

void CollectionActivityData::addCollectionItemCount(int n) {
    itemCount += n;
    flush();
}

int CollectionActivityData::getMileStoneIndexWithItemCount(int count) const {
    int index = 0;
    while (index + 1 < int(milestones.size()) && getMileStoneAtIndex(index).goals <= count) ++index;
    return index;
}

bool CollectionActivityData::canClaimReward(int i) const {
    return size_t(i) < claimedRewards.size() && !isRewardAlreadyClaimed(i) && itemCount >= getMileStoneAtIndex(i).goals;
}

std::optional<int> CollectionActivityData::firstClaimable() const {
    for (int i = 0; i < int(claimedRewards.size()); ++i)
        if (canClaimReward(i)) return i;
    return std::nullopt;
}

void CollectionActivityData::claimReward(int i) {
    claimedRewards.at(size_t(i)) = true;
    flush();
}

int CollectionActivityData::curClaimedReward() const {
    return int(std::ranges::count_if(claimedRewards, [](bool is) { return is; }));
}

bool CommonCollectionActivityData::isRewardAllClaimed() {
    if (!claimedRewards.empty()) return curClaimedReward() == int(claimedRewards.size());
    if (const auto activity = CommonCollectionActivity::find()) activity->onStorageDataReady();
    return true;
}

// New players

void BeginnerCommonCollectionActivityData::initDataInStorage(const std::string& type) {
    CommonCollectionActivityData::initDataInStorage(type);
    const ActivityDataJson* record = getStorageData();
    unlock = record ? record->unlock : 0;
    finish = record ? record->finish : 0;
    _ignorePinkLevel = record && record->_ignorePinkLevel;
}

ActivityDataJson BeginnerCommonCollectionActivityData::marshal() const {
    ActivityDataJson record = CommonCollectionActivityData::marshal();
    record.unlock = unlock;
    record.finish = finish;
    record._ignorePinkLevel = _ignorePinkLevel;
    return record;
}

void BeginnerCommonCollectionActivityData::setUnlockTime(int64_t t) {
    unlock = t;
    flush();
}

}
