#pragma once
#include "game/foundation/singletons.h"

namespace zr {

class LevelConfig;
class LevelStatisticsData;
struct LevelResult;
enum class EAchievementType;
enum class NewDailyTaskType;

/// Where a level meets the rest of the game: writes its result into the save and tells tasks, achievements and
/// activities about it.
class LogicZRImpl : public ZRMonoSingleton<LogicZRImpl, endsWithSave(39)> {
public:
    int failCountBefore = 0;

    /// `nextLevelId`: the level that a win opens, -1 for none.
    void saveLevelResult(const std::string& mapId, const std::shared_ptr<LevelConfig>& levelConfig,
                         const LevelResult& levelResult, int nextLevelId);
    void abortGame();  ///< leaves the running level without a result
    void clear();      ///< the level is gone

    void incDropFailedCount();
    void incNewTaskProgress(NewDailyTaskType type, int delta);
    void addAchievementProgress(EAchievementType type, const engine::Any& arg1, const engine::Any& arg2, int delta);
    bool isDynamicFoodWeight() const;
    bool isNewLikeMode() const;
    void cacheFailCountBefore(const std::string& levelId);
    int getFailCountBefore() const { return failCountBefore; }

    void onInitLevelStatisticsData(const LevelStatisticsData&) {}
    void incTaskProgress(std::string_view /*type*/, int /*delta*/) {}
    void sendGameLog(const LevelStatisticsData&) {}

protected:
    void Initialize() override {}
};

}
