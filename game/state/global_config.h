#pragma once
#include "game/foundation/singletons.h"

namespace zr {

/// The fixed numbers of the game, and one switch.
class GlobalConfig : public ZRMonoSingleton<GlobalConfig, endsWithSave(16)> {
public:
    // Where everything starts
    static constexpr int firstIslandId = 1;
    static constexpr int firstMapID = 5;
    static constexpr int firstUnlockLevelId = 5011;
    static constexpr int secondIslandFirstLevelId = 3011;

    // Levels that open features
    /// The target panel introduces the boosts until it is passed.
    static constexpr int levelTargetAnimUnlockLevel = 5031;
    static constexpr int taskUnlockLevel = 1091;
    static constexpr int teamUnlockLevel = 1251;
    static constexpr int achievementUnlockLevel = 5051;
    static constexpr int dailyBonusOpenLevel = 5121;
    static constexpr int rateUsOpenLevel = 5061;
    static constexpr int piggyBankLevel = 1151;
    static constexpr int dropModeLevel = 5091;
    static constexpr int turnTableLevel = 1081;
    static constexpr int notificationLevel = 5031;  ///< after it, the phone asks whether the game may notify
    static constexpr int freeCoinsLevel = 5061;     ///< the market offers a video as it closes
    static constexpr int beginnerGiftLevel = 5051, limitedPackLevel = 5151;
    int getTaskUnlockLevel() const { return taskUnlockLevel; }

    // Playing a level
    static constexpr int costEnergyPerLevel = 1;
    static constexpr float autoServeInterval = 400, autoServeFoodDelay = 400;  ///< milliseconds
    static constexpr float burnEffectPercent = 70;  ///< progress at which a cooker starts to warn
    /// Seconds before the end in which customers come to the takeout spots.
    static constexpr int customerWalkLimitTime = 8;
    static constexpr int puddingDuration = 10;        ///< seconds for which a pudding keeps the guests patient
    static constexpr int gameCookingTutorialCd = 5;   ///< least seconds between two food hints
    static constexpr int postLevelBoostCeiling = 20;  ///< extensions of one kind in one level
    static constexpr bool levelHardDisplay = true;
    int guideFlag = 1;  ///< tutorials on; the automatic play sets 0

    // Offers and rewards
    static constexpr bool isRoundRewardBoxMode = true;
    static constexpr int beginnerPiggyBankId = 4;
    static constexpr int localPiggyBankTime = 0;
    static constexpr int failVideoDeltaInterval = 0;
    static constexpr int dailyBonusGroup = 1;
    static constexpr double rateUsRejectCd = 604800;  ///< seconds of peace after "no"
    static constexpr int noAdsPopupCycleCd = 7;       ///< adverts between two offers to remove them

    // Starting stock and thresholds
    static constexpr int initAddCustomerBoost = 1, initAddTimeBoost = 1, initDiamondFoodSingleBoost = 1,
                         initDiamondFoodWholeBoost = 1, initSecondChanceBoost = 1;
    static constexpr int initDoubleProfitBoost = 0, initInstantCookBoost = 0, initSuperCookBoost = 0,
                         initAutoServeBoost = 0, initComboBoost = 0;
    static constexpr int boostAfterLvOpenLevel = 7011, showMainRewardVideoLevel = 5011;
    static constexpr const char* adGetBoostList = "6,1,1#12,2,1#18,1,2#24,2,2#30,3,2";
    static constexpr int gameSilenceGuideTime[] = {6, 10};

protected:
    void Initialize() override {}
};

}
