#pragma once
#include <memory>
#include <string>

#include "game/config/item_types.h"

namespace zr {

struct BoostsConfigTemplate;
class ShopProduct;

/// What a reward id is and how it looks. `ConfigMan::getCommonConfig()->rewardConfigMap` has one for every id.
class RewardCfg {
public:
    std::string id, name, imagePath, image, bigImage, title;
    int type = -1;  ///< a `RewardType`
    int parameter = -1;
    std::string island;  ///< the island that a grant of coins goes to; set by who grants
    int displayOrder = 0;

    RewardCfg() = default;
    explicit RewardCfg(const std::string& id);  ///< filled from the catalogue; without an id when it has no such row
    void unmarshal(const BoostsConfigTemplate& row);
};

/// A good and how many of it; seconds for goods that last a while.
class Reward {
public:
    int id = 0, count = 0;
    std::shared_ptr<RewardCfg> _rewardCfg;
    std::string image;
    float iconScale = 0;  ///< on the lucky wheel

    Reward() = default;
    Reward(int id, int count);
    std::shared_ptr<RewardCfg> getRewardCfg();
    std::string getCountDesc() const;  ///< "X20", "X1.5k", "30m", "2h"
    bool isUnlimited() const { return id == reward_id::kUnlimitedEnergy || (id >= 801 && id <= 815); }
};

/// One result of a roll of the reward table.
struct NewReward {
    std::string id;
    int count = 0;
    float weight = 0;
};

/// One weighted draw among the bonuses of the daily tasks.
struct BonusFromListRet {
    int id = 0, count = 0;
    std::string type;
    int rewardId = 0;
    std::string image;
};

struct BonusConfig {
    int id = 0, rewardId = 0;
    std::string type;
    int average = 0, difference = 0, min = 0, max = 0;
    std::string image;
    int limitId = 0, probability = 0;
};

/// The settings of one boost.
class BoostConfig {
public:
    BoostType id = BoostType::None;
    std::string descCn, name;
    int duration = 0;
    std::string unlockLevel, guideLevel;
    int oneCostDiamond = 0, costDiamond = 0, buyCount = 0;  ///< gems for one; gems for a pack and what is in it
    std::string image, imagepath, imageLocked;
    int canBuy = 0;
    std::string desc;
    int order = 0, showBag = 0, mapTag = 0, discount = 0, unlockLevel_b = 0;

    void unmarshal(const BoostsConfigTemplate& row);
    std::shared_ptr<ShopProduct> getShopProduct() const;
    /// The count that views show, which may lag behind the owned one while a reward still flies in.
    int GetUICount() const;
    void SetUICount(int count) const;
};

}
