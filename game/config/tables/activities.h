#pragma once
#include "game/config/table.h"

namespace zr {

// Rewards of activities are pairs "id,count" joined by "#".

/// What the column `collectionTarget` counts.
enum class CommonCollectionTarget { Customer, Dish, Combo };

/// Every activity that the calendar may name, by kind and local id.
struct EventConfigTemlate {
    std::string key;
    int activityId = 0, localId = 0;
    std::string note, activityName, activityType;
    int useServerCfg = 0, hide = 0, openLevel = 0;
    std::string activityNext, compatible;
    int isHoliday = 0, duration = 0, nextCdTime = 0, resetCdTime = 0;
    FIELDS(key, activityId, localId, note, activityName, activityType, useServerCfg, hide, openLevel, activityNext,
           compatible, isHoliday, duration, nextCdTime, resetCdTime)
};

struct CollectionactivityConfigTemlate {
    std::string key;
    int activityId = 0;
    std::string activityName, activityType;
    int localId = 0;
    std::string desc;
    int playerMinLevel = 0, milestone1 = 0, milestone2 = 0, milestone3 = 0, milestone4 = 0, milestone5 = 0;
    std::string milestone1Reward, milestone2Reward, milestone3Reward, milestone4Reward, milestone5Reward;
    int collectionTarget = 0, pinkLevelInvalid = 0, isHoliday = 0;
    FIELDS(key, activityId, activityName, activityType, localId, desc, playerMinLevel, milestone1, milestone2,
           milestone3, milestone4, milestone5, milestone1Reward, milestone2Reward, milestone3Reward, milestone4Reward,
           milestone5Reward, collectionTarget, pinkLevelInvalid, isHoliday)
};

struct MarathonConfigTemplate {
    std::string key;
    int activityId = 0;
    std::string activityName, activityType;
    int openLevel = 0;
    std::string steps, reward1, reward2, reward3;
    int pinkLevelInvalid = 0;
    FIELDS(key, activityId, activityName, activityType, openLevel, steps, reward1, reward2, reward3, pinkLevelInvalid)
};

struct BoostsWinConfigTemplate {
    std::string key;
    int activityId = 0, localId = 0;
    std::string activityName, activityType;
    int openLevel = 0;
    std::string title, desc;
    int milestone1Num = 0, milestone2Num = 0, milestone3Num = 0;
    std::string milestone1BoostsId, milestone2BoostsId, milestone3BoostsId;
    int milestone1BoostsTime = 0, milestone2BoostsTime = 0, milestone3BoostsTime = 0;
    FIELDS(key, activityId, localId, activityName, activityType, openLevel, title, desc, milestone1Num, milestone2Num,
           milestone3Num, milestone1BoostsId, milestone2BoostsId, milestone3BoostsId, milestone1BoostsTime,
           milestone2BoostsTime, milestone3BoostsTime)
};

/// The collection that every new player gets, without the calendar.
struct BeginnerActivity2ConfigTemlate {
    std::string key;
    int activityId = 0, localId = 0;
    std::string activityName, activityType, activityNameKey;
    int previous = 0, openLevel = 0, noticeLevel = 0, duration = 0, collectionTarget = 0, islandId = 0, mapId = 0,
        milestone1 = 0, milestone2 = 0, milestone3 = 0;
    std::string reward1, reward2, reward3, compatible;  ///< `compatible` without brackets
    int pinkLevelInvalid = 0, boxAvatars = 0;
    FIELDS(key, activityId, localId, activityName, activityType, activityNameKey, previous, openLevel, noticeLevel,
           duration, collectionTarget, islandId, mapId, milestone1, milestone2, milestone3, reward1, reward2, reward3,
           compatible, pinkLevelInvalid, boxAvatars)
};

struct BattlePassBenefitConfigTemplate {
    std::string key;
    int itemId = 0, shopId = 0;
    std::string bonus;
    int avatarFrame = 0, energyUpperNum = 0;
    FIELDS(key, itemId, shopId, bonus, avatarFrame, energyUpperNum)
};

struct BattlepassRewardConfigTemplate {
    std::string key;
    int localId = 0, level = 0, pointToNextLevel = 0;
    std::string freeReward, freeRewardTips, passRewardTips, passReward, passRewardRes;
    FIELDS(key, localId, level, pointToNextLevel, freeReward, freeRewardTips, passRewardTips, passReward, passRewardRes)
};

struct TruckGeneralConfigTemplate {
    std::string key;
    int activityId = 0, id = 0, islandId = 0, mapId = 0, alterMapId = 0;
    std::string title, helpccb, levels, boxAvatars, reward1, reward2, reward3, reward4;
    FIELDS(key, activityId, id, islandId, mapId, alterMapId, title, helpccb, levels, boxAvatars, reward1, reward2,
           reward3, reward4)
};

GAME_TABLE(EventConfigTemlateByte, EventConfigTemlate, atLaunch(13))
GAME_TABLE(CollectionactivityConfigTemlateByte, CollectionactivityConfigTemlate)
GAME_TABLE(MarathonConfigTemplateByte, MarathonConfigTemplate)
GAME_TABLE(BoostsWinConfigTemplateByte, BoostsWinConfigTemplate)
GAME_TABLE(BeginnerActivity2ConfigTemlateByte, BeginnerActivity2ConfigTemlate)
GAME_TABLE(BattlePassBenefitConfigTemplateByte, BattlePassBenefitConfigTemplate, atLaunch(9))
GAME_TABLE(BattlepassRewardConfigTemplateByte, BattlepassRewardConfigTemplate)
GAME_TABLE(TruckGeneralConfigTemplateByte, TruckGeneralConfigTemplate)

}
