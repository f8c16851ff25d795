#pragma once
#include "game/state/save/save_part.h"

namespace zr {

/// Which boosts were in use in a level: 1 chosen before it, -1 used during it.
struct LevelStatisticsData_boosts {
    int double_coins = 0, no_burn = 0, instance_cook = 0, second_chance = 0, keep_progress = 0, auto_serve = 0,
        combo_delay = 0, unlimited_super_cooker = 0, unlimited_double_profit = 0, unlimited_instance_cook = 0,
        unlimited_auto_serve = 0, unlimited_combo_delay = 0;
    FIELDS(double_coins, no_burn, instance_cook, second_chance, keep_progress, auto_serve, combo_delay,
           unlimited_super_cooker, unlimited_double_profit, unlimited_instance_cook, unlimited_auto_serve,
           unlimited_combo_delay)
};

/// How a level was lost since it was last won.
struct FailData {
    int count = 0;
    int failedType = 0;  ///< an `ELevelFailedType`; -1 when no rule ended the level
    LevelStatisticsData_boosts boostsData;
    bool isTriggerFailedType = false, hasShowed = false;
    FIELDS(count, failedType, boostsData, isTriggerFailedType, hasShowed)
};

struct ExtensionInfo {
    float levelDifficulty = 0;
    FIELDS(levelDifficulty)
};

/// What decides how hard the next level is.
class DifficultySave : public SavePart {
public:
    DictionaryEx<std::string, FailData> levelFailData;  ///< written, but each run starts without
    ExtensionInfo extensionInfo;
    int rollbackLevel23FailCount = 0;
    engine::OrderedMap<std::string, float> handSpeed;  ///< of the test robot, by level; not stored

    void setLevelDifficulty(float difficulty);
    float getLevelDifficulty() const { return extensionInfo.levelDifficulty; }
    void addRollbackLevel23FailCount();
    void resetRollbackLevel23FailCount();

    static SaveRows<DifficultySave> rows();
};

}
