#pragma once
#include "game/activities/activity_save.h"
#include "game/activities/shared/activity_reward.h"

namespace zr {

struct BeginnerActivity2ConfigTemlate;
struct CollectionactivityConfigTemlate;

struct MilestoneCfg {
    ActivityReward reward;  ///< may be empty
    int goals = 0;          ///< the total of items that reaches it
    int level = 0;          ///< its index

    void initFromJsonObj(int index, int goals, const std::string& milestoneReward);  ///< `index` counts from 1
    const ActivityReward& getReward() const { return reward; }
};

/// The row's milestones up to the first that is not filled in.
std::vector<MilestoneCfg> milestonesOf(const CollectionactivityConfigTemlate& row);
std::vector<MilestoneCfg> milestonesOf(const BeginnerActivity2ConfigTemlate& row);

/// How far the player is in one collection. Every change is saved at once.
class CollectionActivityData {
public:
    virtual ~CollectionActivityData() = default;

    std::vector<MilestoneCfg> milestones;  ///< goals ascend
    std::string instanceId;
    int itemCount = 0;
    bool noticedPinkLevel = false, isIconShow = false;
    std::vector<Flag> claimedRewards;  ///< one for each milestone; empty until restored
    std::string collectionType;

    void initFromJsonObj(std::vector<MilestoneCfg> milestones, const std::string& instanceId);
    const ActivityDataJson* getStorageData() const;
    virtual void initDataInStorage(const std::string& type);
    virtual ActivityDataJson marshal() const;
    void flush() const;
    void SetIconShow();

    int getCollectionItemCount() const { return itemCount; }
    void addCollectionItemCount(int n);
    const MilestoneCfg& getMileStoneAtIndex(int i) const { return milestones.at(size_t(i)); }
    int getMileStoneIndexWithItemCount(int count) const;  ///< the first that is not reached, or the last
    int getCurrentMileStoneIndex() const { return getMileStoneIndexWithItemCount(itemCount); }
    const MilestoneCfg& getCurrentMileStone() const { return getMileStoneAtIndex(getCurrentMileStoneIndex()); }

    bool canClaimReward(int i) const;
    bool isRewardAlreadyClaimed(int i) const { return size_t(i) < claimedRewards.size() && claimedRewards[size_t(i)]; }
    std::optional<int> firstClaimable() const;
    bool haveUnclaimedReward() const { return firstClaimable().has_value(); }
    void claimReward(int i);
    int curClaimedReward() const;
};

class CommonCollectionActivityData : public CollectionActivityData {
public:
    bool isRewardAllClaimed();  ///< also while it is not restored, which it then asks for
    bool isPinkLevelNoticed() const { return noticedPinkLevel; }
};

class BeginnerCommonCollectionActivityData : public CommonCollectionActivityData {
public:
    bool _ignorePinkLevel = false;
    int64_t unlock = 0, finish = 0;  ///< 0 before

    void initDataInStorage(const std::string& type) override;
    ActivityDataJson marshal() const override;
    int64_t getUnlockTime() const { return unlock; }
    void setUnlockTime(int64_t t);
};

}
