#pragma once
#include "game/config/table.h"

namespace zr {

/// Looks of customers. Those with a key above 100 never come by chance.
struct CustomerAvatarTemplate {
    std::string key, name, prefab, localPosition;
    float scale = 0;
    std::string audioHappy, audioAngry;
    COLUMNS(key, name, prefab, localPosition, scale, audioHappy, audioAngry)
};

/// The rules of patience and tips; the first row counts.
struct CustomerCommonConfigTemplate {
    std::string key, decPatienceSpeed, patienceExtraCoin, patientSteps;
    int customerWalkSpeed = 0, servingPatience = 0;
    FIELDS(key, decPatienceSpeed, patienceExtraCoin, patientSteps, customerWalkSpeed, servingPatience)
};

/// One row for each combo stage. The last `time` holds for all of them.
struct ComboConfigTemplate {
    std::string key;
    int time = 0, score = 0;
    std::string audio;
    FIELDS(key, time, score, audio)
};

// The difficulty follows the player: by hand speed (exponents of the speed ratio for each kind of level) or by tries.

struct DDACoefficientConfigTemplate {
    std::string key;
    int isTimeLimited = 0, passType = 0;
    float passValue = 0, patience = 0, customerTime = 0;
    FIELDS(key, isTimeLimited, passType, passValue, patience, customerTime)
};

struct DDACommonConfigTemplate {
    int referredMapCount = 0;
    std::string key;  // the only table whose key is not the first column
    int minHandSpeedCount = 0;
    float speedRatioLowerBound = 0;
    std::string invalidMaps;
    int defaultStandardSpeed = 0;
    float defaultRatioThreshold = 0;
    int maxCustomerTime = 0;
    std::string difficultyUpThreshold;
    int levelDifficultyMax = 0;
    std::string difficultyDownThreshold;
    int levelDifficultyMin = 0;
    float difficultyAdjustRatio = 0;
    FIELDS(referredMapCount, key, minHandSpeedCount, speedRatioLowerBound, invalidMaps, defaultStandardSpeed,
           defaultRatioThreshold, maxCustomerTime, difficultyUpThreshold, levelDifficultyMax, difficultyDownThreshold,
           levelDifficultyMin, difficultyAdjustRatio)
};

struct DDAMapConfigTemplate {
    std::string key;
    int adjustDifficulty = 0;
    std::string roundStandardTryTimes;
    float standardSpeed = 0;
    std::string referredMaps;
    float ratioThreshold = 0;
    FIELDS(key, adjustDifficulty, roundStandardTryTimes, standardSpeed, referredMaps, ratioThreshold)
};

GAME_TABLE(CustomerAvatarTemplateByte, CustomerAvatarTemplate)
GAME_TABLE(CustomerCommonConfigTemplateByte, CustomerCommonConfigTemplate)
GAME_TABLE(ComboConfigTemplateByte, ComboConfigTemplate)
GAME_TABLE(DDACoefficientConfigTemplateByte, DDACoefficientConfigTemplate)
GAME_TABLE(DDACommonConfigTemplateByte, DDACommonConfigTemplate)
GAME_TABLE(DDAMapConfigTemplateByte, DDAMapConfigTemplate)

}
