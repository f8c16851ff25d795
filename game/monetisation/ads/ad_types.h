#pragma once
#include "engine/data/fields.h"

namespace zr {

struct AdPlace {
    /// Where an interstitial may be shown.
    enum AdPlaceType {
        ENTER_ISLAND,
        BACKGROUND_BACK,
        BACK_TO_CHOSE_SCENE,
        DAILY_TASK_BONUS,
        FAIL_AND_RETRY,
        STAGE_REWARD,
        ACTIVITY_CHOSE_SCENE,
        NUM
    };
};

struct RewardAdPlace {
    /// Where a rewarded video may be offered.
    enum RewardAdPlaceType {
        MAIN_SCENE_REWARD = 0,
        ADS_DIALOG_REWARD = 1,
        ADS_POWER = 2,
        FailAddCustomer = 3,
        DAILY_TASK_REFRESH = 4,
        LEVEL_WIN_REWARD = 5,
        ASK_ENERGY = 6,
        LEAVE_SHOP = 9,
        DAILY_BONUS = 10,
        LEAVE_UPGRADE_REWARD = 11,
        FailAddTime = 12,
        LEVEL_BEFORE_BOOST = 13,
        KEEP_PROGRESS = 14,
        CARNIVAL_TICKET = 15,
        MYSTERY_CHEST = 16,
        TURNTABLE_PLAY = 17,
    };
};
using RewardAdPlaceType = RewardAdPlace::RewardAdPlaceType;
ENGINE_ENUM(RewardAdPlace::RewardAdPlaceType, MAIN_SCENE_REWARD, ADS_DIALOG_REWARD, ADS_POWER, FailAddCustomer,
            DAILY_TASK_REFRESH, LEVEL_WIN_REWARD, ASK_ENERGY, LEAVE_SHOP, DAILY_BONUS, LEAVE_UPGRADE_REWARD,
            FailAddTime, LEVEL_BEFORE_BOOST, KEEP_PROGRESS, CARNIVAL_TICKET, MYSTERY_CHEST, TURNTABLE_PLAY)

/// The names are those of the analytics events.
enum class EAdsType { interstitial, rewardedVideo, banner, native, showCross };
ENGINE_ENUM(EAdsType, interstitial, rewardedVideo, banner, native, showCross)

/// The kind of an interstitial, for analytics.
enum class EInterstitialType {
    None,
    Enter_Mainscene,
    Activity_LevelPass,
    Success_Enter_Mainscene,
    DailyTask,
    Cooking_Failed,
    Activity_Get_Rewards,
    Background_Game
};

/// The kind of a rewarded video. Its name is the video's lock key.
enum class ERewardVideoType {
    None,
    MainScene,
    MysteryChest,
    FreeDiamond,
    FreeCoin,
    BillWinDoubleCoin,
    GetPower,
    DailyBonus,
    DailyTaskRefreshTask,
    DailyTaskGOAD,
    CookFailedAddCustomer,
    CookFailedAddTime,
    MainSceneFixedCoin,
    UpgradeSceneFixedCoin,
    TurnTableAd
};
ENGINE_ENUM(ERewardVideoType, None, MainScene, MysteryChest, FreeDiamond, FreeCoin, BillWinDoubleCoin, GetPower,
            DailyBonus, DailyTaskRefreshTask, DailyTaskGOAD, CookFailedAddCustomer, CookFailedAddTime,
            MainSceneFixedCoin, UpgradeSceneFixedCoin, TurnTableAd)

}
