#pragma once
#include "game/config/table.h"

namespace zr {

/// Everything that can be granted or sold, keyed by its reward id: boosts, currencies, energy, time-limited goods.
struct BoostsConfigTemplate {
    std::string key, descCn, name, desc;
    int type = 0;  ///< a `RewardType`
    int duration = 0;
    std::string unlockLevel, guideLevel;
    int buy1CostDiamond = 0, buyCount = 0, costDiamond = 0;
    std::string imagePath, image, imageLocked, bigImage;
    int canBuy = 0, order = 0, displayOrder = 0, showBag = 0, mapTag = 0, discount = 0, parameter = 0;
    std::string title;
    COLUMNS(key, descCn, name, desc, type, duration, unlockLevel, guideLevel, buy1CostDiamond, buyCount, costDiamond,
            imagePath, image, imageLocked, bigImage, canBuy, order, displayOrder, showBag, mapTag, discount, parameter,
            title)
};

/// A roll of rewards: one by weight (1), all (2), all with a random count (3), one by weight with a random count (4).
struct RewardConfigTemplate {
    std::string key;
    int rewardtype = 0;
    std::string parameter;  ///< entries joined by ";", their parts by ","
    FIELDS(key, rewardtype, parameter)
};

struct RewardMapConfigTemplate {
    std::string key, image;
    FIELDS(key, image)
};

/// Places that offer a rewarded video. `firstreward` and `reward` are keys of the reward table.
struct RewardAdConfigTemplate {
    std::string key, placeId, desc;
    int showInterval = 0, condition = 0, limitPerDay = 0, limitPerDayLow = 0, limitPerDayPaid = 0;
    std::string limitPerDayCoeffect, firstreward, reward;
    int canReclaim = 0, activity = 0, idfaLimit = 0;
    COLUMNS(key, placeId, desc, showInterval, condition, limitPerDay, limitPerDayLow, limitPerDayPaid,
            limitPerDayCoeffect, firstreward, reward, canReclaim, activity, idfaLimit)
};

GAME_TABLE(BoostsConfigTemplateByte, BoostsConfigTemplate, atLaunch(7))
GAME_TABLE(RewardConfigTemplateByte, RewardConfigTemplate)
GAME_TABLE(RewardMapConfigTemplateByte, RewardMapConfigTemplate)
GAME_TABLE(RewardAdConfigTemplateByte, RewardAdConfigTemplate)

}
